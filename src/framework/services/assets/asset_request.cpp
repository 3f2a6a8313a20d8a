/*
 * Ties a loading function to the handle that the requester holds. Load runs the function, and
 * Complete or Fail passes the outcome first to the subscribers of OnCompleted and then to the
 * handle.
 */
#include "framework/services/assets/asset_request.h"

namespace Ostrel::Vantic::Assets {

AssetRequest::AssetRequest(std::shared_ptr<Core::IOstrelLogger> logger, Assets::AssetInfo info,
                           Platform::GameObject* parent, Options options)
    : AssetInfo(std::move(info)),
      Handle(std::make_shared<AssetHandle>(std::move(logger), AssetInfo, parent)),
      IsCachedLocally(options.IsCachedLocally),
      Priority(options.Priority),
      _loading(std::move(options.Loading)),
      _executeBeforeBundleLoad(std::move(options.ExecuteBeforeBundleLoad)) {}

// Copies the loading function first, because the request may be destroyed during the call.
void AssetRequest::Load(std::shared_ptr<AssetRequest> request) {
  const Loading loading = request->_loading;
  loading(std::move(request));
}

void AssetRequest::Complete(const std::shared_ptr<IAssetResource>& resource) {
  // Comes before SetResource, whose handlers may take the asset or release the resource. The
  // caches thus see the resource while it still holds its asset.
  OnCompleted(*this, resource);
  Handle->SetResource(resource, Source);
}

void AssetRequest::Fail() {
  Complete(EmptyResource::Instance());
}

void AssetRequest::ChangeAssetToLoad(const Assets::AssetInfo& info) {
  Handle->ChangeAssetToLoad(info);
  // The handle refuses a file with another id. Copying its info back keeps both in agreement in
  // either case.
  AssetInfo = Handle->Info();
}

Platform::Routine AssetRequest::WaitBeforeBundleLoad() const {
  return _executeBeforeBundleLoad ? _executeBeforeBundleLoad() : Platform::Routine();
}

}  // namespace Ostrel::Vantic::Assets
