#pragma once

#include <cstdint>

#include "app/contract/panel_behaviour.h"
#include "base/enum_names.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"

namespace Brannick::Ui {

class PlayAudio;

// Lets a popup grow and fade in when it opens, and shrink and fade out before it closes.
class PopupTweener : public ExtendedBehaviour, public IPopupTweener {
 public:
  using Action = Base::Callback<void()>;
  enum class AnimationTrigger : int32_t { OnEnable, Custom };
  friend constexpr auto EnumNames(AnimationTrigger) {
    using enum AnimationTrigger;
    return std::to_array<Base::EnumEntry>({{OnEnable, "OnEnable"}, {Custom, "Custom"}});
  }

  // Does nothing unless the trigger is `Custom`.
  void Open(Action onOpened = {});
  bool IsClosing() const override { return _isClosing; }
  // Ignores further calls until the popup has closed. Its buttons can't be pressed any more.
  void Close(Action onClosed) override;
  void Reopen() override;
  void SetPivot(Platform::Vector2 pivot) const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Grow(Action onOpened);
  void Animate(const Platform::Vector3& end, const Platform::Curve& ease,
               const Platform::Handle<PlayAudio>& sound, Action onEnd);

  Platform::Handle<PanelBehaviour> _panel;
  Platform::Handle<Platform::Transform> _animatedTransform;
  Platform::Vector3 _startScale{0, 0, 0};
  float _duration = 0.2F;
  Platform::Curve _openEase =
      Platform::Curve(std::vector<Platform::CurveKey>{{0, 0}, {0.7F, 1.06F}, {1, 1}});
  Platform::Curve _closeEase = Platform::Curve::Linear();
  AnimationTrigger _trigger = AnimationTrigger::OnEnable;
  Platform::Handle<PlayAudio> _openSound;
  Platform::Handle<PlayAudio> _closeSound;

  // Set at run time, not by layouts.
  Platform::Vector3 _endScale{1, 1, 1};
  Platform::Tween _tween;
  Platform::Tween _fade;
  bool _isClosing = false;
  bool _hasShrunk = false;  // whether `Close` has been called since the popup last grew
};

}  // namespace Brannick::Ui
