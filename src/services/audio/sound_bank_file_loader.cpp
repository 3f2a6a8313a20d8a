/*
 * Turns sound bank files into banks that the audio manager can play. The first Load prepares the
 * reading of the file and hands it to LoadData together with this loader. The second takes the
 * bytes to the main thread, gives them to the audio manager and then completes or fails the
 * request.
 */
#include "services/audio/sound_bank_file_loader.h"

#include <stdexcept>

#include "base/format.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/storage/file_storage.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Assets::AssetRequest;
using Ostrel::Vantic::Assets::AssetServices;

// A missing audio manager, a rejected bank and an exception all give false, so the caller has one
// failure case to handle.
bool LoadBank(const AssetServices& services, FMODAudioManager* audio, const AssetRequest& request,
              const std::vector<uint8_t>& data) {
  const std::string about = request.AssetInfo.ToString();
  try {
    if (!audio || !audio->LoadBank(data, request.AssetInfo)) return false;
    services.Logger->Info(Base::Format("loading sound bank: {0}", about));
    return true;
  } catch (const std::exception& error) {
    services.Logger->Warning("exception loading sound bank", {about, error.what()});
    return false;
  }
}

}  // namespace

void SoundBankFileLoader::Load(Request request) {
  if (request->Handle->IsReleased()) return _services.Fail(std::move(request));
  request->Handle->StartLoading();
  // Copied now, because the request is moved away below.
  const std::string path = request->FullPath;
  const auto read = [&] {
    auto data = _services.FileStorage->LoadFile(path);
    if (data.empty()) throw std::runtime_error("the file is empty: " + path);
    return data;
  };
  _services.LoadData(std::move(request), *this, read, "cannot load sound file data");
}

void SoundBankFileLoader::Load(Request request, std::vector<uint8_t> data) {
  // The job holds its own copies of the services and the audio handle, so it doesn't use this
  // loader when it runs. The handle is resolved only then and may give null.
  _services.Dispatcher->TryExecuteOnMainThreadAsync(
      [services = _services, audio = _audio, request = std::move(request), data = std::move(data)] {
        const bool isLoaded = LoadBank(services, audio.Get(), *request, data);
        if (!isLoaded) services.DeleteIfDamaged(*request);
        services.AfterDelay([request, isLoaded] {
          // The handle is checked again, as it may have been released during the delay. The
          // request then fails although the bank stays registered.
          if (!isLoaded || request->Handle->IsReleased()) return request->Fail();
          request->Complete(std::make_shared<AssetResourceSoundBank>(request->AssetInfo.FileName));
        });
      });
}

}  // namespace Brannick
