/*
 * Declares the panel that plays a DialogueTree and the chapter title that can come before it. A
 * DialoguePanelConfig enters through Setup, taps and answers arrive through OnClick and
 * OnChoiceSelected, and Close ends the dialogue. The panel keeps the tree, the stage and the side
 * of the latest speaker between these calls, while the displays it holds by handle do the drawing.
 */
#pragma once

#include <optional>

#include "app/contract/panel_behaviour.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"
#include "tutorials/dialogues/dialogue_manager.h"

namespace Platform {
class CanvasGroup;
class Label;
}  // namespace Platform

namespace Brannick {

namespace Ui {
class PlayAudio;
}

// Names are enough for the handles below. Code that calls these displays needs
// dialogue_displays.h.
class DialogueChoicesDisplay;
class DialogueLineDisplay;
class IMainScreenAnimation;

// The title of a chapter.
class ChapterGraphic : public SceneObject {
 public:
  using Finished = Base::Callback<void()>;

  void Setup(const Model::Chapter& chapter);
  void Show(Finished onAnimationEnd);
  void Hide(Finished onAnimationEnd);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void KillAnimations();

  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Ui::PlayAudio> _sound;
  // Its first letter and the others.
  std::string _chapterNameFormat = "<size=150%>{0}</size>{1}";
  float _fadeInTime = 0.8F;
  // Relative to _place, as is the offset for fading out, so the title can be moved in the layout
  // without changing either.
  Platform::Vector2 _fadeInPositionOffset = {0, -60};
  Platform::Curve _fadeInEase = Platform::Curve::Smooth();
  float _fadeOutTime = 0.5F;
  Platform::Vector2 _fadeOutPositionOffset = {0, 60};
  Platform::Curve _fadeOutEase = Platform::Curve::Smooth();

  // At run time.
  Platform::Vector2 _place;
  Platform::Tween _fade;
  Platform::Tween _movement;
};

// A story dialogue, line by line. The first tap completes a line, the next one goes on, and a
// question waits for its answer.
class DialoguePanel : public PanelOf<DialoguePanelConfig> {
 public:
  DialoguePanel() : PanelOf({.IsFullScreen = false}) {}

  void OnClick();
  void OnSkipAllDialogue();
  using PanelBehaviour::Close;
  void Close() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(DialoguePanelConfig& config) override;

 private:
  // What a tap means at the moment. ChapterMoves is separate from Chapter so that taps can be
  // ignored while the title is animated.
  enum class Stage : uint8_t { Nothing, ChapterMoves, Chapter, Lines };

  // May be null, when there is no main screen to animate.
  IMainScreenAnimation* MainScreenAnimation() const;
  void ShowChapter();
  void ShowDialogue();
  void AskForAnswer();
  void OnChoiceSelected(int index);
  void OnGoToNextDialogue();
  Platform::Routine CloseSoon();

  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<DialogueLineDisplay> _line;
  Platform::Handle<DialogueChoicesDisplay> _choices;
  Platform::Handle<ChapterGraphic> _chapterGraphic;
  Platform::Handle<Platform::GameObject> _tapAnywhere;
  float _fadeInDuration = 2;

  // At run time.
  std::shared_ptr<DialogueTree> _tree;
  Stage _stage = Stage::Nothing;
  // Compared with the speaker of the next line; a difference makes _rightSide flip.
  std::optional<Character> _speaker;
  bool _rightSide = false;
  Platform::Tween _fadeIn;
};

}  // namespace Brannick
