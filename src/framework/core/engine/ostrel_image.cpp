/*
 * Shows a sprite from an asynchronously loaded file, with an optional fade-in. LoadAssetAsync
 * drops the previous handle, resets the colour and subscribes SetupLoadedSprite to the new handle.
 * That callback sets the sprite, ends the loading state and starts the fade, which OnUpdate then
 * advances. `_asset` identifies the current request throughout, and SetSprite abandons it in
 * favour of a given sprite.
 */
#include "framework/core/engine/ostrel_image.h"

#include <utility>

#include "framework/core/engine/game_object_extensions.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<OstrelImage, SingleColorOstrelImage> registered;

}  // namespace

// Releases the file here, because OnDestroyed isn't called for an image that never woke up.
OstrelImage::~OstrelImage() {
  Platform::Log::Guard([&] { ReleaseHandle(); });
}

void OstrelImage::Describe(Platform::Fields& fields) {
  Image::Describe(fields);
  fields(FIELDS(_fadeIn, _fadeInDurationSec, _isUnscaled, _defaultAlpha));
  fields.Optional(FIELDS(_loading));
}

void OstrelImage::LoadAssetAsync(Assets::AssetsLoader& assetsLoader, uint64_t id) {
  if (_asset && _asset->Info().ID == id) return;
  GameObjectExtensions::ChangeActive(_loading, true);
  ReleaseAssets();
  _isLoading = true;
  _asset = assetsLoader.LoadAssetAsync(id);
  if (!_asset) return;
  const auto asset = _asset;  // keeps the handle alive if OnCompleted resets _asset
  asset->OnUpdated({this, &OstrelImage::SetupLoadedSprite});
  asset->OnCompleted({this, &OstrelImage::SetupLoadedSprite});
}

// Must not skip the release: a handle that stays subscribed could later replace `sprite` with its
// own.
void OstrelImage::SetSprite(std::shared_ptr<Platform::Sprite> sprite) {
  ReleaseHandle();
  // With fade-in, ReleaseAssets has set the alpha to 0 for the load. Without restoring it here,
  // the new sprite would stay invisible.
  if (_isLoading) {
    EndLoading();
    StopFadeInAnimation();
  }
  Image::SetSprite(std::move(sprite));
}

void OstrelImage::SetupLoadedSprite(Assets::AssetHandle& handle) {
  // Ignores a handle that has been replaced or released in the meantime.
  if (&handle != _asset.get()) return;
  const bool isValid =
      Platform::Log::Guard([&] { Image::SetSprite(handle.GetAsset<Platform::Sprite>()); }, this);
  EndLoading();
  // Also clears `_asset`, so that a later LoadAssetAsync with the same id tries again instead of
  // returning early.
  if (!isValid) return ReleaseAssets();
  if (Sprite() && _fadeIn) StartFadeInAnimation();
}

void OstrelImage::ReleaseAssets() {
  ReleaseHandle();
  _isAnimating = false;
  // A fading image starts fully transparent, so the sprite can't flash at full alpha before the
  // fade begins.
  SetColor({1, 1, 1, _fadeIn ? 0 : _defaultAlpha});
}

// Clears `_asset` before it touches the handle, so a repeated or nested call finds null and the
// handle is released once. Unsubscribing comes before Release, so that the release can't lead back
// into SetupLoadedSprite.
void OstrelImage::ReleaseHandle() {
  const auto asset = std::exchange(_asset, nullptr);
  if (!asset) return;
  asset->Unsubscribe({this, &OstrelImage::SetupLoadedSprite});
  asset->Release();
}

void OstrelImage::EndLoading() {
  _isLoading = false;
  GameObjectExtensions::ChangeActive(_loading, false);
}

void OstrelImage::StartFadeInAnimation() {
  SetAlpha(0);
  _animatingTime = 0;
  _isAnimating = true;
}

void OstrelImage::StopFadeInAnimation() {
  SetAlpha(_defaultAlpha);
  _isAnimating = false;
}

void OstrelImage::Draw(Platform::Drawing& drawing) const {
  if (Sprite()) Image::Draw(drawing);
}

void OstrelImage::OnUpdate() {
  if (!_isAnimating) return;
  const Platform::FrameTime& time = Platform::Runtime::Current().Time();
  _animatingTime += _isUnscaled ? time.UnscaledDeltaTime : time.DeltaTime;
  // Comes before the division, so a duration of 0 ends the fade at once. It also sets the exact
  // final alpha, however far the last frame overshoots.
  if (_animatingTime >= _fadeInDurationSec) return StopFadeInAnimation();
  // With a duration of 0.3 and a default alpha of 1, the alpha is 0.5 after 0.15 seconds.
  SetAlpha(Platform::Lerp(0, _defaultAlpha, _animatingTime / _fadeInDurationSec));
}

}  // namespace Ostrel::Vantic
