#include "ui/toolkit/popups/popup_tweener.h"

#include "platform/animation/tweens.h"
#include "platform/audio/audio.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PopupTweener> registered;
const Platform::DefaultClass<IPopupTweener, PopupTweener> defaultMovement;

}  // namespace

void PopupTweener::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  // If the layout doesn't set these fields, the popup's window is animated.
  if (!_panel) _panel = Object().Get<PanelBehaviour>();
  const Platform::GameObject* const window = Object().FindChild("Window");
  if (!_animatedTransform && window) _animatedTransform = &window->Transform();
  _endScale = Transform().LocalScale();
  if (_panel) _panel->SetupTweener(*this, *this);
}

void PopupTweener::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  if (_trigger == AnimationTrigger::OnEnable) Grow({});
}

void PopupTweener::Open(Action onOpened) {
  if (_trigger == AnimationTrigger::Custom) Grow(std::move(onOpened));
}

void PopupTweener::Grow(Action onOpened) {
  if (!_animatedTransform) return onOpened();
  _isClosing = false;
  auto& group = Object().GetOrAdd<Platform::CanvasGroup>();
  group.SetInteractable(true);
  if (!std::exchange(_hasShrunk, false)) group.SetAlpha(0);
  _animatedTransform->SetLocalScale(_startScale);
  Animate(_endScale, _openEase, _openSound, std::move(onOpened));
}

void PopupTweener::Close(Action onClosed) {
  if (!_animatedTransform) return onClosed();
  if (std::exchange(_isClosing, true)) return;
  _hasShrunk = true;
  Object().GetOrAdd<Platform::CanvasGroup>().Freeze();
  Animate({0, 0, 0}, _closeEase, _closeSound, {this, [this, onClosed] {
                                                 _isClosing = false;
                                                 onClosed();
                                               }});
}

void PopupTweener::Reopen() {
  if (_hasShrunk) Grow({});
}

// Scales the window and fades the whole popup, including the shade over the screen behind it.
void PopupTweener::Animate(const Platform::Vector3& end, const Platform::Curve& ease,
                           const Platform::Handle<PlayAudio>& sound, Action onEnd) {
  _tween.Kill();
  _fade.Kill();
  auto& group = Object().GetOrAdd<Platform::CanvasGroup>();
  const float endAlpha = _isClosing ? 0 : 1;
  _fade = Platform::Tweens::Alpha(group, endAlpha, _duration).SetOwner(*this).SetUnscaled();
  // Sets the start value of the fade now. Otherwise the fade would read it at its first step, and
  // by then a reused popup has been made fully opaque.
  _fade.ChangeValues(group.Alpha(), endAlpha);
  const Platform::Theme& theme = Platform::Theme::Current();
  const std::string& usual = _isClosing ? theme.PopupCloseSound : theme.PopupOpenSound;
  _tween =
      Platform::Tweens::Scale(*_animatedTransform, end, _duration)
          .SetOwner(*this)
          .SetUnscaled()  // popups also open while a battle is paused
          .SetEase(ease)
          .OnStart(
              {this, [sound, usual] { sound ? sound->Play() : Platform::PlayUnattended(usual); }})
          .OnComplete(std::move(onEnd));
}

void PopupTweener::SetPivot(Platform::Vector2 pivot) const {
  auto* const transform = _animatedTransform ? _animatedTransform.Get() : &Transform();
  if (auto* const rectangle = dynamic_cast<Platform::RectTransform*>(transform)) {
    rectangle->SetPivot(pivot);
  }
}

void PopupTweener::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Above(FIELDS(_panel));
  fields.SameObject(FIELDS(_animatedTransform));
  fields.Optional(FIELDS(_openSound, _closeSound));
  fields(FIELDS(_startScale, _duration, _openEase, _closeEase, _trigger));
}

}  // namespace Brannick::Ui
