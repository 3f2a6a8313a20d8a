#include "services/audio/sound_bank_file_loader.h"

#include "base/format.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/storage/file_storage.h"

namespace Brannick {

void SoundBankFileLoader::Load(Request request) {
  if (request->Handle->IsReleased()) return _services.Fail(std::move(request));
  request->Handle->StartLoading();
  const std::string path = request->FullPath;
  _services.LoadData(
      std::move(request), *this, [&] { return _services.FileStorage->LoadFile(path); },
      "cannot load sound file data");
}

void SoundBankFileLoader::Load(Request request, std::vector<uint8_t> data) {
  auto complete = [services = _services, audio = _audio, request = std::move(request),
                   data = std::move(data)] {
    const bool isLoaded = audio && audio->LoadBank(data, request->AssetInfo);
    if (!isLoaded || request->Handle->IsReleased()) return request->Fail();
    services.Logger->Info(Base::Format("loading sound bank: {0}", request->AssetInfo.ToString()));
    request->Complete(std::make_shared<AssetResourceSoundBank>(request->AssetInfo.FileName));
  };
  _services.Dispatcher->TryExecuteOnMainThreadAsync(
      [services = _services, complete = std::move(complete)] { services.AfterDelay(complete); });
}

}  // namespace Brannick
