/*
 * Turns PNG data into sprites. The `Load` without data passes a read function and this loader to
 * `LoadData`; the `Load` with data decodes the picture and leaves the creation of the sprite to
 * the main thread. A picture that can't be decoded still completes its request, whereas empty data
 * fails it.
 */
#include "framework/services/assets/png_file_loader.h"

#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/downloaded_memory.h"
#include "framework/services/assets/sprites.h"

namespace Ostrel::Vantic::Assets {
namespace {

Platform::Bitmap MakeInvisible() {
  // 2 * 2 pixels of 4 bytes make 16 bytes, all zero, so each pixel is fully transparent.
  return {2, 2, std::vector<uint8_t>(2 * 2 * 4)};
}

}  // namespace

void PngFileLoader::Load(std::shared_ptr<AssetRequest> request) {
  if (request->Handle->IsReleased()) return _services.Fail(std::move(request));
  request->Handle->StartLoading();
  // Copied because the request is moved away in the same call that uses the path.
  const std::string path = request->FullPath;
  _services.LoadData(
      std::move(request), *this, [&] { return _services.FileStorage->LoadFile(path); },
      "cannot load file: " + path);
}

// Decodes the picture on the calling thread.
void PngFileLoader::Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) {
  if (data.empty()) {
    _services.Logger->Error("data is not byte[] : " + request->AssetInfo.ToString());
    return _services.Fail(std::move(request));
  }
  auto image = DecodeDownloadedPng(data);
  // An empty result can also mean that the limit for unpacked files is reached, not only that the
  // file is bad.
  if (!image) {
    _services.Logger->Error("the file can't be shown as a picture: " +
                            request->AssetInfo.ToString());
    _services.DeleteIfDamaged(*request);
  }
  const auto shown =
      std::make_shared<Platform::Bitmap>(image ? *std::move(image) : MakeInvisible());
  // The lambda owns the request, so that the last reference to it is released on the main thread.
  auto complete = [request = std::move(request), shown] {
    // Takes the pixels out of the shared bitmap, so this lambda can make the sprite only once.
    auto sprite = MakeSprite(std::move(*shown), request->AssetInfo.FileName);
    request->Complete(std::make_shared<AssetResourceSprite>(std::move(sprite)));
  };
  _services.Dispatcher->TryExecuteOnMainThreadAsync(
      [services = _services, complete = std::move(complete)] { services.AfterDelay(complete); });
}

}  // namespace Ostrel::Vantic::Assets
