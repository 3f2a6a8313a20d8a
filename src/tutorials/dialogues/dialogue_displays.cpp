/*
 * Shows a dialogue in the scene: a line of text with its speaker, and the answers the player can
 * choose from. For a line, the display formats the text, picks the speaker, starts the voice and
 * then lets the animation type the text out and report its end. Two figures stand left and right;
 * the speaker is bright and full-sized, the other smaller and darker. The answers are spawned
 * invisible by Init, appear with Reveal, and report a click through their parent, which passes on
 * one choice per Init. The tweens started here run on unscaled time, so they go on while the
 * game's time is paused.
 */
#include "tutorials/dialogues/dialogue_displays.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/translations.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_template.h"
#include "model/texts/client_strings.h"
#include "platform/animation/tweens.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"

namespace Brannick {
namespace {

const Platform::Registered<DialogueAnimation, DialogueFigure, DialogueLineDisplay,
                           DialogueSingleChoiceDisplay, DialogueChoicesDisplay>
    registered;

constexpr float kListenerScale = 0.85F;
// The time in which a figure fades in, or becomes the speaker or the listener.
constexpr float kSecondsToTurn = 0.2F;
constexpr Platform::Color kListenerColor{0.5F, 0.5F, 0.6F, 1};

// The label's parent is switched as well, so no empty name plate remains when there is no name.
void ShowName(Platform::Label& label, const std::string& name) {
  label.SetText(name);
  label.Object().Parent()->SetActive(!name.empty());
}

// Returns the name of a character that the player has chosen. If he is a hero, returns the name in
// the current language, because the stored name may be in another one. Names of other characters
// are returned as they are.
std::string PresentNameOf(const Character& chosen) {
  Data::DataRoot& data = *SceneObject::Services().DataRoot();
  for (const auto& [id, hero] : data.HeroesTemplates().Data()) {
    // Heroes can share a body file, so the file alone doesn't identify one. The stored name must
    // also be a text of that hero's name; otherwise the search goes on.
    if (hero->Data().BodyFile() != chosen.FileId) continue;
    const auto name = data.ClientStringsCache().GetOrDefault(hero->Data().TranslatedName());
    if (name && Tables::IsTextOf(name->Data(), chosen.Name)) return hero->Name();
  }
  return chosen.Name;
}

// Applies the format to bold text, on each line from the first <b> to the last </b>.
std::string Highlighted(const std::string& text, const std::string& format) {
  constexpr std::string_view begin = "<b>";
  constexpr std::string_view end = "</b>";
  std::string result;
  size_t done = 0;
  // With the format "[{0}]", "a <b>x</b> b" has its tag at 2, its content from 5 to 6, and
  // continues at 10, which gives "a [x] b". Two bold parts on one line are formatted once,
  // together with the text and the inner tags between them.
  for (;;) {
    const size_t from = text.find(begin, done);
    if (from == text.npos) return result + text.substr(done);
    const size_t first = from + begin.size();
    const size_t lineEnd = std::min(text.find('\n', first), text.size());
    const size_t to = text.rfind(end, lineEnd);
    // Without a closing tag behind the opening one, or with nothing between them, the rest of the
    // line is copied unchanged. Continuing at the line's end keeps the loop moving forward.
    if (to == text.npos || to <= first) {
      result += text.substr(done, lineEnd - done);
      done = lineEnd;
      continue;
    }
    result += text.substr(done, from - done);
    const Base::FormatArgument marked[] = {text.substr(first, to - first)};
    result += Base::TryFormat(format, marked).text;
    done = to + end.size();
  }
}

}  // namespace

// Expects the text to be set already, since the duration and the final count are read from the
// label here. 60 letters at a velocity of 30 take 2 seconds.
void DialogueAnimation::Run(Finished onFinished) {
  KillAnimations();
  const float textDuration =
      static_cast<float>(_dialogueText->LetterCount()) / _dialogueAnimationVelocity;
  _dialogueText->SetVisibleCharacters(0);
  _textTween = Platform::Tweens::VisibleCharacters(
                   *_dialogueText, static_cast<int>(_dialogueText->CharacterCount()), textDuration)
                   .SetEase(Platform::Ease::Linear)
                   .SetUnscaled()
                   .SetDelay(_animationDuration)
                   .OnComplete(std::move(onFinished));
  _canvasGroup->SetAlpha(0);
  _animatedRect->SetLocalScale({0, 0, 1});
  _mainTween = Platform::Tweens::Scale(*_animatedRect, 1, _animationDuration).SetUnscaled();
  _canvasTween = Platform::Tweens::Alpha(*_canvasGroup, 1, _animationDuration).SetUnscaled();
}

void DialogueAnimation::SpeedUpText() {
  _textTween.Complete();
}

void DialogueAnimation::KillAnimations() {
  _mainTween.Kill();
  _canvasTween.Kill();
  _textTween.Kill();
}

void DialogueAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_animatedRect, _dialogueText, _animationDuration, _dialogueAnimationVelocity));
}

void DialogueFigure::Show(const Character& character) {
  // A character who speaks several lines in a row keeps his running animation instead of being
  // loaded again.
  if (_character == character) return;
  Clear();
  _character = character;
  Services().SkeletonDataAssetCache()->LoadAndGetSkeletonAnimation(
      character.FileId,
      {this, [this, character](const std::shared_ptr<Platform::SkeletonData>& data) {
         // The data may arrive after the figure was cleared or given to someone else, and is then
         // dropped. If the same character was requested twice, the first answer activates the
         // skeleton and the second is ignored.
         if (!data || _character != character || _skeleton->Object().IsActive()) return;
         _skeleton->SetData(data);
         _skeleton->SetAnimation(_animationName, true);
         _skeleton->Object().SetActive(true);
         // SetSpeaking may have darkened the figure while it was loading, so the fade ends at the
         // colour found here rather than at white.
         const Platform::Color full = _skeleton->Color();
         _skeleton->SetColor({full.R, full.G, full.B, 0});
         Platform::Tweens::Color(*_skeleton, full, kSecondsToTurn).SetUnscaled();
       }});
}

void DialogueFigure::SetSpeaking(bool isSpeaking) {
  const float scale = isSpeaking ? 1 : kListenerScale;
  const Platform::Color color = isSpeaking ? Platform::Color{1, 1, 1, 1} : kListenerColor;
  // Running tweens would compete with the new ones for scale and colour. Killing a fade-in halfway
  // is harmless, since both target colours are opaque.
  Platform::Tween::KillAllOf(Transform());
  Platform::Tween::KillAllOf(*_skeleton);
  if (_skeleton->Object().IsActive()) {
    Platform::Tweens::Scale(Transform(), scale, kSecondsToTurn).SetUnscaled();
    Platform::Tweens::Color(*_skeleton, color, kSecondsToTurn).SetUnscaled();
  } else {
    // Nothing is visible yet, so the values are set at once and the figure later appears with
    // them.
    Transform().SetLocalScale({scale, scale, 1});
    _skeleton->SetColor(color);
  }
}

void DialogueFigure::Clear() {
  _character.reset();
  Platform::Tween::KillAllOf(*_skeleton);
  // not darkened, because the next character appears as the speaker
  _skeleton->SetColor({1, 1, 1, 1});
  _skeleton->Object().SetActive(false);
}

void DialogueFigure::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_skeleton, _animationName));
}

void DialogueLineDisplay::Clear() {
  Hide();
  ClearFigures();
}

void DialogueLineDisplay::ClearFigures() {
  _leftFigure->Clear();
  _rightFigure->Clear();
}

void DialogueLineDisplay::Init(const DialogueEntry& line, bool rightSide,
                               DialogueAnimation::Finished onShown) {
  StopVoice();
  Object().SetActive(true);
  // Must come before Run, which counts the letters of this text.
  _text->SetText("<color=#1B1630>" + Highlighted(line.Text, _highlightTextFormat) + "</color>");
  // A character the player chose earlier replaces the one in the line. Without such a choice, the
  // line's own character speaks.
  auto chosen = DialogueChoiceOverrideTrigger::Find(*Services().LocalData(), line.OverrideTrigger);
  if (chosen) chosen->Name = PresentNameOf(*chosen);
  ShowSpeaker(chosen ? chosen : line.Character, rightSide);
  _voiceOver = line.TextVO;
  if (_voiceOver != 0) Services().AudioManager()->PlaySound(_voiceOver, this);
  _animation->Run(std::move(onShown));
}

// A speaker without an image counts as unseen: both names and both figures disappear. Otherwise
// the figure on the other side stays as the listener.
void DialogueLineDisplay::ShowSpeaker(const std::optional<Character>& speaker, bool rightSide) {
  const bool isSeen = speaker && speaker->HasImage();
  ShowName(*_leftName, isSeen && !rightSide ? speaker->Name : "");
  ShowName(*_rightName, isSeen && rightSide ? speaker->Name : "");
  _leftFigure->SetSpeaking(isSeen && !rightSide);
  // The state is set before Show, because Show resets the colour to white when the character
  // changes.
  _rightFigure->SetSpeaking(isSeen && rightSide);
  if (!isSeen) return ClearFigures();
  (rightSide ? _rightFigure : _leftFigure)->Show(*speaker);
}

void DialogueLineDisplay::StopVoice() {
  // Resetting the id first makes a second call do nothing; 0 means that no voice was started.
  const uint64_t voice = std::exchange(_voiceOver, 0);
  if (voice != 0) Services().AudioManager()->StopSound(voice, this);
}

// Leaves the figures as they are, so that they needn't be loaded again for the next line. Clear
// removes them too.
void DialogueLineDisplay::Hide() {
  _animation->KillAnimations();
  StopVoice();
  Object().SetActive(false);
}

void DialogueLineDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_text, _leftName, _rightName, _leftFigure, _rightFigure, _animation,
                _highlightTextFormat));
}

void DialogueSingleChoiceDisplay::OnItemSpawned(const Ui::OnSpawnedMessageParams& parameters) {
  _index = parameters.ItemIndex;
  const auto entry = parameters.CustomParameter.As<DialogueEntry>();
  // The spawner hands the whole entry to each item, which picks its own choice by index. An index
  // outside the list throws.
  const DialogueChoice& choice = entry->Choices.at(_index);
  _text->SetText(choice.Text);
  // The marks are consecutive characters: if the first were 'A', index 2 would get 'C'.
  _mark->SetText(std::string(1, static_cast<char>(START_CHOICE_MARK + _index)));
  _image->Object().SetActive(choice.ImageId != 0);
  Ui::ShowFile(*_image, choice.ImageId);
}

void DialogueSingleChoiceDisplay::OnClick() {
  _parentDisplay->SetChoiceSelected(_index);
}

void DialogueSingleChoiceDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_text, _mark, _image));
  fields.Above(FIELDS(_parentDisplay));
  fields.Press("OnClick", &DialogueSingleChoiceDisplay::OnClick);
}

void DialogueChoicesDisplay::Init(std::shared_ptr<DialogueEntry> entry, Selected onSelected) {
  _onSelected = std::move(onSelected);
  Object().SetActive(true);
  // The count is read before the entry is moved away, and the entry is stored before Spawn,
  // because the spawned items read it.
  const auto count = static_cast<int>(entry->Choices.size());
  _answers->Config().CustomOnSpawnMessageParameter = std::move(entry);
  _answers->Spawn(count);
  // A fade left from the previous question would make the new answers visible too early.
  _fade.Kill();
  _canvasGroup->SetAlpha(0);
  _canvasGroup->SetBlocksRayCasts(false);
}

void DialogueChoicesDisplay::Reveal() {
  // Answers accept clicks from the start of the fade, not from its end.
  _canvasGroup->SetBlocksRayCasts(true);
  _fade = Platform::Tweens::Alpha(*_canvasGroup, 1, _fadeAnimationDuration).SetUnscaled();
}

void DialogueChoicesDisplay::SetChoiceSelected(int index) {
  // Taking the callback out first means that a second click finds none. It also lets the callback
  // call Init or Hide, which replace this field.
  if (const Selected selected = std::exchange(_onSelected, {})) selected(index);
}

void DialogueChoicesDisplay::Hide() {
  // A click that still arrives after hiding then has no effect.
  _onSelected = {};
  Object().SetActive(false);
}

void DialogueChoicesDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SpawnerOf<DialogueSingleChoiceDisplay>(FIELDS(_answers));
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_fadeAnimationDuration));
}

}  // namespace Brannick
