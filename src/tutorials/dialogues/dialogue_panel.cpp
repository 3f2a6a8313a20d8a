/*
 * Plays a DialogueTree on a panel over the main screen. Setup clears the panel, hides the main
 * screen and, after an optional fade, starts with the chapter title or the first line. From then
 * on OnClick and OnChoiceSelected move the tree forward, and ShowDialogue draws whatever line is
 * current, until the tree is finished and Close brings the main screen back and reports the end.
 * The stage decides what a tap means, so each step has to set it.
 */
#include <optional>

#include "app/contract/audio.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/local_data_manager.h"
#include "model/levels/chapters.h"
#include "model/texts/localization.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/math/vector.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "tutorials/dialogues/dialogue_displays.h"
#include "tutorials/dialogues/dialogue_manager.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick {
namespace {

// The title of a chapter.
class ChapterGraphic : public SceneObject {
 public:
  using Finished = Base::Callback<void()>;

  void Setup(const Model::Chapter& chapter);
  void Show(Finished onAnimationEnd);
  void Hide(Finished onAnimationEnd);
  void KillAnimations();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Ui::PlayAudio> _sound;
  // {0} is the first letter of the name, {1} is the rest.
  std::string _chapterNameFormat = "<size=150%>{0}</size>{1}";
  float _fadeInTime = 0.8F;
  // Added to the resting place to get the start: a title laid out at y = 100 begins at 40 and
  // moves to 100.
  Platform::Vector2 _fadeInPositionOffset = {0, -60};
  Platform::Curve _fadeInEase = Platform::Curve::Linear();
  float _fadeOutTime = 0.5F;
  // Added to the resting place to get the end: the same title leaves from 100 to 160.
  Platform::Vector2 _fadeOutPositionOffset = {0, 60};
  Platform::Curve _fadeOutEase = Platform::Curve::Linear();

  // Set at run time, not by layouts.
  Platform::Vector2 _place;
  Platform::Tween _fade;
  Platform::Tween _movement;
};

// Shows a story dialogue line by line. The first tap completes a line, the second one shows the
// next line. A question waits for its answer.
class DialoguePanel : public PanelOf<DialoguePanelConfig> {
 public:
  DialoguePanel() : PanelOf({.IsFullScreen = false, .AllowBackAction = false}) {}

  void OnClick();
  void OnSkipAllDialogue();
  using PanelBehaviour::Close;
  void Close() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(DialoguePanelConfig& config) override;

 private:
  // Taps count only in Chapter and Lines. ChapterMoves covers both the arrival and the departure
  // of the title.
  enum class Stage : uint8_t { Nothing, ChapterMoves, Chapter, Lines };

  IMainScreenAnimation* MainScreenAnimation() const;
  void ShowChapter();
  void ShowDialogue();
  void AskForAnswer();
  void OnChoiceSelected(int index);
  void OnGoToNextDialogue();

  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<DialogueLineDisplay> _line;
  Platform::Handle<DialogueChoicesDisplay> _choices;
  Platform::Handle<ChapterGraphic> _chapterGraphic;
  Platform::Handle<Platform::GameObject> _tapAnywhere;
  float _fadeInDuration = 2;

  // Set at run time, not by layouts.
  std::shared_ptr<DialogueTree> _tree;
  Stage _stage = Stage::Nothing;
  // The speaker of the latest line, used to notice a change. No value stands for the narrator, and
  // also for the time before the first line.
  std::optional<Character> _speaker;
  bool _rightSide = false;
  Platform::Tween _fadeIn;
};

const Platform::Registered<ChapterGraphic, DialoguePanel> registered;

}  // namespace

void ChapterGraphic::CustomAwake() {
  SceneObject::CustomAwake();
  // Has to be read before an animation moves the title, because Show and Hide compute their
  // positions from it.
  _place = Object().Get<Platform::RectTransform>()->AnchoredPosition();
}

void ChapterGraphic::Setup(const Model::Chapter& chapter) {
  Object().SetActive(true);
  const std::string name = Services().Localization()->Translate(chapter.Data().TranslatedText());
  // Without a name there is no first letter to split off, and the sound isn't played either.
  if (name.empty()) return _name->SetText("");
  std::string_view rest = name;
  Base::TakeCodePoint(rest);
  // Cuts by code point, not by byte, so an accented letter stays whole. For "Élan" in UTF-8, name
  // has 5 bytes and rest has 3, so first gets the 2 bytes of "É".
  const std::string first = name.substr(0, name.size() - rest.size());
  const Base::FormatArgument parts[] = {first, rest};
  _name->SetText(Base::TryFormat(_chapterNameFormat, parts).text);
  _sound->Play();
}

void ChapterGraphic::KillAnimations() {
  _fade.Kill();
  _movement.Kill();
}

void ChapterGraphic::Show(Finished onAnimationEnd) {
  // An older fade or movement would otherwise go on changing the same alpha and position.
  KillAnimations();
  auto& rect = *Object().Get<Platform::RectTransform>();
  rect.SetAnchoredPosition(_place + _fadeInPositionOffset);
  _canvasGroup->SetAlpha(0);
  _movement = Platform::Tweens::AnchoredPosition(rect, _place, _fadeInTime)
                  .SetEase(_fadeInEase)
                  .SetUnscaled();
  // The end is reported by the fade alone. It takes as long as the movement, so one callback is
  // enough.
  _fade = Platform::Tweens::Alpha(*_canvasGroup, 1, _fadeInTime)
              .SetUnscaled()
              .OnComplete(std::move(onAnimationEnd));
}

void ChapterGraphic::Hide(Finished onAnimationEnd) {
  KillAnimations();
  auto& rect = *Object().Get<Platform::RectTransform>();
  // No start position is set here, so the title leaves from where it is now.
  _movement =
      Platform::Tweens::AnchoredPosition(rect, _place + _fadeOutPositionOffset, _fadeOutTime)
          .SetEase(_fadeOutEase)
          .SetUnscaled();
  _fade = Platform::Tweens::Alpha(*_canvasGroup, 0, _fadeOutTime)
              .SetUnscaled()
              .OnComplete(std::move(onAnimationEnd));
}

void ChapterGraphic::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_name, _sound, _chapterNameFormat, _fadeInTime, _fadeInPositionOffset, _fadeInEase,
                _fadeOutTime, _fadeOutPositionOffset, _fadeOutEase));
}

// Returns null if the main screen isn't visible or its behaviour is of another type. Callers must
// check.
IMainScreenAnimation* DialoguePanel::MainScreenAnimation() const {
  const auto panel = Services().PanelsManager()->GetVisiblePanelByType(PanelType::MainScreen);
  const auto* const screen =
      panel ? dynamic_cast<const IMainScreen*>(panel->PanelBehaviour()) : nullptr;
  return screen ? screen->ScreenAnimation() : nullptr;
}

void DialoguePanel::Setup(DialoguePanelConfig& config) {
  // Killed first, or a fade still running from an earlier opening would overwrite the alpha set
  // below.
  _fadeIn.Kill();
  _canvasGroup->SetAlpha(1);
  _canvasGroup->SetInteractable(true);
  _line->Clear();
  _choices->Hide();
  _chapterGraphic->Object().SetActive(false);
  _tapAnywhere->SetActive(false);
  _stage = Stage::Nothing;
  _speaker.reset();
  _rightSide = false;
  // Everything above is reset before the tree is checked, so with a missing tree the panel stays
  // empty and ignores taps.
  _tree = config.DialogueTree;
  if (!_tree) {
    GLog::Error("Wrong panel config in dialogue panel");
    return;
  }
  // The same tree may have been played before, so it goes back to its root.
  _tree->Reset();
  // A tree with a chapter starts no music here, even if it names a file.
  if (!_tree->Chapter() && _tree->MusicFile() != 0) {
    Services().AudioManager()->PlayMusic(_tree->MusicFile(), this);
  }
  if (auto* const animation = MainScreenAnimation())
    animation->Hide(config.ShowTransitionAnimation);
  // Runs at once without a transition, else when the fade ends. It makes the panel interactable
  // again after the Freeze below.
  const auto begin = [this] {
    _canvasGroup->SetInteractable(true);
    _tree->Chapter() ? ShowChapter() : ShowDialogue();
  };
  if (!config.ShowTransitionAnimation) return begin();
  _canvasGroup->Freeze();
  _canvasGroup->SetAlpha(0);
  _fadeIn = Platform::Tweens::Alpha(*_canvasGroup, 1, _fadeInDuration)
                .SetUnscaled()
                .OnComplete({this, begin});
}

void DialoguePanel::ShowChapter() {
  _stage = Stage::ChapterMoves;
  _chapterGraphic->Setup(*_tree->Chapter());
  _chapterGraphic->Show({this, [this] {
                           _stage = Stage::Chapter;
                           _tapAnywhere->SetActive(true);
                         }});
}

void DialoguePanel::ShowDialogue() {
  const auto& entry = _tree->Current();
  // A tree without a root has no current line, so the panel closes right away.
  if (!entry) return Close();
  _stage = Stage::Lines;
  // The side flips at each change of speaker, the narrator included. For A, A, B, narrator, B the
  // value goes true, true, false, true, false. A narrator in the first line equals the empty
  // _speaker and flips nothing.
  if (entry->Character != _speaker) {
    _speaker = entry->Character;
    _rightSide = !_rightSide;
  }
  _choices->Hide();
  const bool isQuestion = entry->Type() == DialogueEntryType::Choice;
  _tapAnywhere->SetActive(!isQuestion);
  // The answers are laid out before the line starts, still invisible, so the question doesn't move
  // when they appear.
  if (isQuestion) _choices->Init(entry, {this, &DialoguePanel::OnChoiceSelected});
  // The callback comes when all letters are visible, also after a tap has sped them up, and only
  // then are the answers revealed.
  _line->Init(*entry, _rightSide, {this, [this, isQuestion] {
                                     if (isQuestion) AskForAnswer();
                                   }});
}

void DialoguePanel::AskForAnswer() {
  _choices->Reveal();
}

void DialoguePanel::OnChoiceSelected(int index) {
  // The answer must be stored first, because the tree refuses to leave a question without one. An
  // index out of range, even a negative one, stores nothing, and the question stays.
  _tree->Current()->SelectChoice(index, *Services().LocalData());
  OnGoToNextDialogue();
}

void DialoguePanel::OnClick() {
  if (_stage == Stage::Chapter) {
    // Set before the title leaves, so that a second tap can't start Hide again and show the first
    // line twice.
    _stage = Stage::ChapterMoves;
    _tapAnywhere->SetActive(false);
    return _chapterGraphic->Hide({this, [this] {
                                    _chapterGraphic->Object().SetActive(false);
                                    ShowDialogue();
                                  }});
  }
  if (_stage != Stage::Lines) return;
  // While letters are still appearing, a tap only speeds them up. On a question, a tap after that
  // changes nothing, as GoToNextEntry returns false until an answer is chosen.
  if (!_line->Animation().IsFinished()) return _line->Animation().SpeedUpText();
  OnGoToNextDialogue();
}

void DialoguePanel::OnGoToNextDialogue() {
  const bool hasMoved = _tree->GoToNextEntry();
  // Checked before hasMoved, which is true at the end as well; ShowDialogue would then show the
  // last line again.
  if (_tree->IsFinished()) return Close();
  if (hasMoved) ShowDialogue();
}

void DialoguePanel::OnSkipAllDialogue() {
  Close();
}

// Also the way out for skipping and for an empty tree, so the finished callback runs in those
// cases too.
void DialoguePanel::Close() {
  _fadeIn.Kill();
  _chapterGraphic->KillAnimations();
  _line->Hide();
  _choices->Hide();
  _stage = Stage::Nothing;
  // A copy, taken before the panel closes, because the flags and the callback are still needed
  // afterwards.
  const DialoguePanelConfig config = OpenedWith();
  PanelBehaviour::Close();
  auto* const animation = MainScreenAnimation();
  if (animation && config.ShowScreenAnimationOnFinished) {
    // The lambda holds its own copy of the callback and not the panel, which is already closed
    // when the animation ends.
    const auto finished = config.OnDialogueFinishedCallback;
    animation->Show(config.ShowTransitionAnimation, [finished] {
      if (finished) finished();
    });
  } else if (config.OnDialogueFinishedCallback) {
    config.OnDialogueFinishedCallback();
  }
}

void DialoguePanel::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_line, _choices, _chapterGraphic, _tapAnywhere, _fadeInDuration));
  fields.Press("OnClick", &DialoguePanel::OnClick);
  fields.Press("OnSkipAllDialogue", &DialoguePanel::OnSkipAllDialogue);
}

}  // namespace Brannick
