#pragma once

#include "base/weak.h"
#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_resource.h"
#include "framework/services/assets/asset_services.h"
#include "services/audio/fmod_audio_manager.h"

namespace Brannick {

// Represents a sound bank. The bank stays loaded even after this object has been released.
class AssetResourceSoundBank final : public Ostrel::Vantic::Assets::IAssetResource {
 public:
  explicit AssetResourceSoundBank(std::string fileName) : FileName(std::move(fileName)) {}
  const std::string FileName;
};

// Passes downloaded sounds to the audio manager, on the main thread.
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
