#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "tutorials/dialogues/dialogue_tree.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class CanvasGroup;
class Label;
class RectTransform;
class SkeletonGraphic;
}  // namespace Platform

namespace Brannick {

// Makes a line of the dialogue grow and fade in, and then shows its text letter by letter.
class DialogueAnimation : public SceneObject {
 public:
  using Finished = Base::Callback<void()>;

  // `onFinished` is called when all letters are visible, even if the player has sped them up.
  void Run(Finished onFinished);
  bool IsFinished() const { return !_textTween.IsPlaying(); }
  void SpeedUpText();
  void KillAnimations();

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::RectTransform> _animatedRect;
  Platform::Handle<Platform::Label> _dialogueText;
  float _animationDuration = 1;
  float _dialogueAnimationVelocity = 30;  // letters a second

  // Set at run time, not by layouts.
  Platform::Tween _mainTween;
  Platform::Tween _textTween;
  Platform::Tween _canvasTween;
};

// The figure on one side of the screen. While the other side speaks, the last speaker stays
// visible, smaller and darker.
class DialogueFigure : public SceneObject {
 public:
  void Show(const Character& character);
  void SetSpeaking(bool isSpeaking);
  void Clear();
  bool IsShown() const { return _character.has_value(); }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::SkeletonGraphic> _skeleton;
  std::string _animationName = "idle";

  // Set at run time, not by layouts.
  std::optional<Character> _character;
};

// A line of the dialogue, with the speaker's name and figure on his side.
class DialogueLineDisplay : public SceneObject {
 public:
  // Hides the line and both figures.
  void Clear();
  void Init(const DialogueEntry& line, bool rightSide, DialogueAnimation::Finished onShown);
  DialogueAnimation& Animation() const { return *_animation; }
  void Hide();

  void Describe(Platform::Fields& fields) override;

 private:
  // Hides both figures if the speaker has none, such as a narrator.
  void ShowSpeaker(const std::optional<Character>& speaker, bool rightSide);
  void ClearFigures();
  void StopVoice();

  Platform::Handle<Platform::Label> _text;
  Platform::Handle<Platform::Label> _leftName;
  Platform::Handle<Platform::Label> _rightName;
  Platform::Handle<DialogueFigure> _leftFigure;
  Platform::Handle<DialogueFigure> _rightFigure;
  Platform::Handle<DialogueAnimation> _animation;
  std::string _highlightTextFormat = "<color=#8A3FD1>{0}</color>";

  // Set at run time, not by layouts.
  uint64_t _voiceOver = 0;
};

class DialogueChoicesDisplay;

// The button for one answer.
class DialogueSingleChoiceDisplay : public Ui::TemplateSpawnerConfigurableItem {
 public:
  static constexpr char START_CHOICE_MARK = 'A';

  void OnItemSpawned(const Ui::OnSpawnedMessageParams& parameters) override;
  void OnClick();

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _text;
  Platform::Handle<Platform::Label> _mark;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  Platform::Handle<DialogueChoicesDisplay> _parentDisplay;

  // Set at run time, not by layouts.
  int _index = 0;
};

// The answers to a question.
class DialogueChoicesDisplay : public SceneObject {
 public:
  using Selected = Base::Callback<void(int)>;

  // The answers take up their space but are invisible at first, so that the question above them
  // doesn't move.
  void Init(std::shared_ptr<DialogueEntry> entry, Selected onSelected);
  void Reveal();
  void SetChoiceSelected(int index);
  void Hide();

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ui::TemplateSpawnerHelper> _answers;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  float _fadeAnimationDuration = 0.7F;

  // Set at run time, not by layouts.
  Platform::Tween _fade;
  Selected _onSelected;
};

}  // namespace Brannick
