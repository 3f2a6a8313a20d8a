#pragma once

#include <string>
#include <vector>

#include "app/contract/opening_configs.h"
#include "app/contract/panel_behaviour.h"
#include "base/callback.h"

namespace Platform {
class Animator;
}
namespace Brannick::Ui {
class AnimatorCallbackHelper;
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::App {

// Tells the story before the game, once, as one animation.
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

  // At run time.
  bool _isAnimationRunning = false;
  bool _hasAnimationEnded = false;
  Base::Callback<void()> _onFinished;
};

// Shows the words to the pictures, each in its time. Stands beside the animator.
class IntroPanelTextController : public SceneObject {
 public:
  struct IntroTextEntry {
    std::string TranslationTag;
    std::string DefaultText;
    float StartTime = 0;  // in seconds of the clip
    float Duration = 0;

    void Describe(Platform::Fields& fields);
  };

  // The animation calls them.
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

  // At run time.
  int32_t _currentTextIndex = -1;
};

}  // namespace Brannick::App
