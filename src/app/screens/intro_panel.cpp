#include <string>
#include <vector>

#include "app/contract/opening_configs.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/callback.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/looks/animator_callback_helper.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

// Plays the opening story as one animation. If the screen is opened again, the animation doesn't
// start again.
class IntroPanel : public PanelOf<IntroPanelConfig, IntroPanelTutorialConfig> {
 public:
  IntroPanel() : PanelOf({.AllowBackAction = false}) {}

  void SkipIntro();

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(IntroPanelConfig& config) override;
  void Setup(IntroPanelTutorialConfig& config) override;

 private:
  void Play(Base::Callback<void()> onFinished);
  void OnIntroFinished();

  Platform::Handle<Ui::AnimatorCallbackHelper> _animatorCallbackHelper;
  std::string _triggerName = "Play";

  // Set at run time, not by layouts.
  bool _isAnimationRunning = false;
  bool _hasAnimationEnded = false;
  Base::Callback<void()> _onFinished;
};

// Shows the texts of the intro at their times. This component belongs to the animator's object.
class IntroPanelTextController : public SceneObject {
 public:
  struct IntroTextEntry {
    std::string TranslationTag;
    std::string DefaultText;
    float StartTime = 0;  // in seconds from the beginning of the clip
    float Duration = 0;

    void Describe(Platform::Fields& fields);
  };

  // Called by the animation.
  void ShowTextEntry(int32_t index);
  void HideTextEntry(int32_t index);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  Platform::Routine AddTextEvents();
  void AddTextEvent(const std::string& clip, float time, size_t index, std::string operation);

  Platform::Handle<Ui::TextSetter> _textLabel;
  Platform::Handle<Ui::MultiSwitch> _textVisibleSwitch;
  std::vector<IntroTextEntry> _textEntries;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  int32_t _currentTextIndex = -1;
};

const Platform::Registered<IntroPanel, IntroPanelTextController> registered;

}  // namespace

void IntroPanel::Setup(IntroPanelConfig& config) {
  Play([this, callback = config.Callback] {
    Close();
    callback();
  });
}

void IntroPanel::Setup(IntroPanelTutorialConfig& config) {
  Play([callback = config.Callback] {
    if (IsTutorialActive(Services())) callback();
  });
}

void IntroPanel::Play(Base::Callback<void()> onFinished) {
  _onFinished = std::move(onFinished);
  if (_hasAnimationEnded) return _onFinished();
  if (std::exchange(_isAnimationRunning, true)) return;
  _animatorCallbackHelper->SetTrigger(_triggerName, {this, &IntroPanel::OnIntroFinished});
}

void IntroPanel::OnIntroFinished() {
  _hasAnimationEnded = true;
  _isAnimationRunning = false;
  // Calls a copy, because the callback may open the screen again and so replace `_onFinished`.
  const auto onFinished = _onFinished;
  onFinished();
}

// Jumps to the end of the animation, which then reports that it has ended.
void IntroPanel::SkipIntro() {
  const auto& animator = _animatorCallbackHelper->Animator();
  const auto current = animator ? animator->CurrentClip() : Platform::Animator::ClipState();
  if (current) animator->Play(current.Clip->Name, 1);
}

void IntroPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_animatorCallbackHelper, _triggerName));
  fields.Press("SkipIntro", &IntroPanel::SkipIntro);
}

void IntroPanelTextController::CustomStart() {
  SceneObject::CustomStart();
  StartRoutine(AddTextEvents());
}

Platform::Routine IntroPanelTextController::AddTextEvents() {
  if (!_animator || _textEntries.empty()) co_return;
  while (!_animator->CurrentClip())
    co_await Platform::NextFrame();
  // If the animator is just changing to another clip, the texts belong to that clip.
  const auto next = _animator->NextClip();
  const std::string clip = (next ? next : _animator->CurrentClip()).Clip->Name;
  for (size_t i = 0; i < _textEntries.size(); ++i) {
    const IntroTextEntry& entry = _textEntries[i];
    if (i == 0 && entry.StartTime == 0) {
      ShowTextEntry(0);
    } else {
      AddTextEvent(clip, entry.StartTime, i, "ShowTextEntry");
    }
    AddTextEvent(clip, entry.StartTime + entry.Duration, i, "HideTextEntry");
  }
}

void IntroPanelTextController::AddTextEvent(const std::string& clip, float time, size_t index,
                                            std::string operation) {
  const auto& clips = _animator->Table().Clips;
  const auto found = std::ranges::find(clips, clip, &Platform::AnimationClip::Name);
  if (found == clips.end() || time < 0 || time > found->Duration) return;
  _animator->AddEvent(clip, {.Time = time,
                             .Operation = std::move(operation),
                             .Argument = std::to_string(index),
                             .Target = this});
}

void IntroPanelTextController::ShowTextEntry(int32_t index) {
  if (!_textLabel || !_textVisibleSwitch || _textEntries.empty()) return;
  if (index < 0 || index >= std::ssize(_textEntries)) {
    _currentTextIndex = -1;
    return;
  }
  _currentTextIndex = index;
  _textLabel->Setup(_textEntries[index].TranslationTag, _textEntries[index].DefaultText);
  _textLabel->SetTextNoParams();
  _textVisibleSwitch->SetState(true);
}

// A late call doesn't hide a newer text.
void IntroPanelTextController::HideTextEntry(int32_t index) {
  if (!_textVisibleSwitch) return;
  if (index >= _currentTextIndex) _textVisibleSwitch->SetState(false);
  _currentTextIndex = -1;
}

void IntroPanelTextController::IntroTextEntry::Describe(Platform::Fields& fields) {
  fields(FIELDS(TranslationTag, DefaultText, StartTime, Duration));
}

void IntroPanelTextController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_textLabel, _textVisibleSwitch));
  fields.Optional(FIELDS(_textEntries));
  fields.SameObject(FIELDS(_animator));
  fields.Call("ShowTextEntry", &IntroPanelTextController::ShowTextEntry);
  fields.Call("HideTextEntry", &IntroPanelTextController::HideTextEntry);
}

}  // namespace Brannick::App
