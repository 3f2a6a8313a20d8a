#pragma once

#include "base/weak.h"
#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_resource.h"
#include "framework/services/assets/asset_services.h"
#include "services/audio/fmod_audio_manager.h"

namespace Brannick {

// Stands for a bank, which stays loaded whoever releases it.
class AssetResourceSoundBank final : public Ostrel::Vantic::Assets::IAssetResource {
 public:
  explicit AssetResourceSoundBank(std::string fileName) : FileName(std::move(fileName)) {}
  const std::string FileName;
};

// Hands downloaded sounds to the audio manager, on the main thread.
class SoundBankFileLoader final : public Ostrel::Vantic::Assets::IAssetFileLoader {
 public:
  using Request = std::shared_ptr<Ostrel::Vantic::Assets::AssetRequest>;

  SoundBankFileLoader(const Ostrel::Vantic::Assets::AssetServices& services,
                      FMODAudioManager* audio)
      : _services(services.WithTag("SOUND_LOADER")), _audio(audio) {}

  void Load(Request request) override;
  void Load(Request request, std::vector<uint8_t> data) override;

 private:
  const Ostrel::Vantic::Assets::AssetServices _services;
  const Platform::Handle<FMODAudioManager> _audio;
};

}  // namespace Brannick
