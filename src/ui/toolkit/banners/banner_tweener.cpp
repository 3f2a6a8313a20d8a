#include "ui/toolkit/banners/banner_tweener.h"

#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BannerTweener> registered;

}  // namespace

bool BannerTweener::HasBanner() const {
  if (_animatedTransform) return true;
  GLog::Warning("Animated transform was not attached to BannerTweener");
  return false;
}

void BannerTweener::ShowBanner(Action onShown) {
  if (!HasBanner()) return;
  const Platform::Vector2 rest =
      _startPos ? _startPos->AnchoredPosition() : _animatedTransform->AnchoredPosition();
  _animatedTransform->SetAnchoredPosition(rest + Platform::Vector2{0, _slideDistance});
  _animatedTransform->Object().SetActive(true);
  _slide.Kill();
  _slide = Platform::Tweens::AnchoredPosition(*_animatedTransform, rest, _slideDuration)
               .SetEase(_moveEaseOpen)
               .SetUnscaled()
               .OnComplete(std::move(onShown));
}

void BannerTweener::HideBanner(Action onHidden) {
  if (!HasBanner()) return;
  _slide.Kill();
  _slide =
      Platform::Tweens::AnchoredPosition(*_animatedTransform, {0, _slideDistance}, _slideDuration)
          .SetRelative()
          .SetDelay(_hideDelay)
          .SetEase(_moveEaseClose)
          .SetUnscaled()
          .OnComplete({this, [this, onHidden = std::move(onHidden)] {
                         _animatedTransform->Object().SetActive(false);
                         onHidden();
                       }});
}

void BannerTweener::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_startPos, _animatedTransform));
  fields(FIELDS(_slideDuration, _hideDelay, _slideDistance, _moveEaseOpen, _moveEaseClose));
}

}  // namespace Brannick::Ui
