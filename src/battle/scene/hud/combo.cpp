/*
 * Shows the steps of a combo one at a time, even if the commands for them arrive faster than they
 * can be read. ChangeCombo shows a step at once when nothing is running, and otherwise queues it
 * for Schedule, which takes out one step after each pause. Both go through Display, which ends the
 * previous step before it starts Show for the next. Sounds are requested ahead in Init, and the
 * part reports that it is loading until the requested files are done.
 */
#include <algorithm>
#include <deque>
#include <set>

#include "app/contract/audio.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_settings.h"
#include "data/root/data_root.h"
#include "framework/services/assets/asset_handle.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas_group.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::BattleScene {
namespace {

// Shows the steps of a combo one after another: the combo number, and how much it strengthens
// attacks.
class VanticComboMultiplier : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  bool IsLoadingAssets() const override { return !_assetsToLoad.empty(); }
  void Describe(Platform::Fields& fields) override;

 private:
  struct Step {
    int32_t ComboNumber = 0;
    double Value = 0;
  };
  void PreloadSounds();
  bool ChangeCombo(const Battle::CommandChangeComboMultiplier& command);
  Platform::Routine Schedule();
  void Display(const Step& step);
  Platform::Routine Show(Step step);
  void PlaySound(int32_t comboNumber) const;

  Platform::Handle<Ui::TextSetter> _textComboNumber;
  Platform::Handle<Ui::TextSetter> _textComboAttackIncreaseValue;
  Platform::Handle<Platform::CanvasGroup> _root;
  float _waitTime = 2;
  // At 0 nothing is queued: each new step replaces the one on display at once.
  float _timeBetweenCombos = 0.7F;
  float _largestStep = 8;  // higher combos are shown in the same size

  // Set at run time, not by layouts.
  Platform::RoutineHandle _showCoroutine;
  Platform::RoutineHandle _scheduleCoroutine;
  // The highest command id handled so far.
  uint64_t _commandId = 0;
  std::deque<Step> _comboQueue;
  std::set<uint64_t> _assetsToLoad;
};

const Platform::Registered<VanticComboMultiplier> registered;

// At most two decimals, and no zeros at the end.
std::string ShortNumber(double value) {
  std::string text = Base::FixedText(value, 2);
  // The decimal point stops the search, so zeros before it survive: "1.50" becomes "1.5", and
  // "100.00" becomes "100." and then "100".
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

}  // namespace

void VanticComboMultiplier::Init(BattleScene::VanticGameController& controller) {
  ReturnToPool();
  // Without the reset, commands of the next battle would be ignored until their ids passed the
  // last one seen here.
  _commandId = 0;
  controller.VanticCommandsManager().Listen(this, &VanticComboMultiplier::ChangeCombo);
  PreloadSounds();
}

void VanticComboMultiplier::ReturnToPool() {
  StopRoutines();
  _comboQueue.clear();
  _root->Object().SetActive(false);
}

void VanticComboMultiplier::PreloadSounds() {
  for (const auto& [number, settings] : Services().DataRoot()->BattleCombosCache().Data()) {
    const uint64_t file = settings->Data().SoundId();
    // A file id of 0 means that the combo has no sound.
    const auto handle = file == 0 ? nullptr : Services().AudioManager()->PreloadSound(file, this);
    if (!handle) continue;
    // The id is entered before the callback is set. If the callback ran at once, it would
    // otherwise find nothing to erase, and IsLoadingAssets would stay true.
    _assetsToLoad.insert(file);
    handle->OnCompleted({this, [this, file](auto& loaded) {
                           _assetsToLoad.erase(file);
                           loaded.Release();
                         }});
  }
}

bool VanticComboMultiplier::ChangeCombo(const Battle::CommandChangeComboMultiplier& command) {
  // Ids must rise: a command that comes twice or late is dropped.
  if (command.CommandId() <= _commandId) return false;
  _commandId = command.CommandId();
  const Step step{command.ComboNumber, command.Value};
  if (_timeBetweenCombos == 0 || (!_showCoroutine.IsRunning() && !_scheduleCoroutine.IsRunning())) {
    Display(step);
    return false;
  }
  _comboQueue.push_back(step);
  // One routine serves the whole queue. Steps that arrive while it waits are picked up by its
  // loop.
  if (!_scheduleCoroutine.IsRunning()) _scheduleCoroutine = StartRoutine(Schedule());
  return false;
}

Platform::Routine VanticComboMultiplier::Schedule() {
  while (!_comboQueue.empty()) {
    // The pause comes before the step, to give the one on display its time. Steps arriving at 0,
    // 0.1 and 0.2 seconds appear at 0, 0.8 and 1.5 seconds with the default pause.
    co_await Platform::WaitSeconds(_timeBetweenCombos);
    const Step step = _comboQueue.front();
    _comboQueue.pop_front();
    Display(step);
  }
}

void VanticComboMultiplier::Display(const Step& step) {
  // The old Show would otherwise reach its last line later and hide the new step.
  _showCoroutine.Stop();
  _root->Object().SetActive(false);
  // A number below 2 isn't a combo, so such a step only clears the display.
  if (step.ComboNumber >= 2) _showCoroutine = StartRoutine(Show(step));
}

// Takes the step by value, since the routine goes on after the caller's local step is gone.
Platform::Routine VanticComboMultiplier::Show(Step step) {
  _textComboNumber->SetText({step.ComboNumber});
  _textComboAttackIncreaseValue->SetText(ShortNumber(step.Value));
  PlaySound(step.ComboNumber);
  // Each step is larger than the one before it.
  const float size =
      0.75F + 0.25F * std::min(static_cast<float>(step.ComboNumber), _largestStep) / _largestStep;
  Platform::Transform& place = _root->Transform();
  // Stopping the routine doesn't end the tweens it started. A fade left over from the previous
  // step would pull the alpha set below down again.
  Platform::Tween::KillAllOf(place);
  Platform::Tween::KillAllOf(*_root);
  _root->Object().SetActive(true);
  _root->SetAlpha(1);
  constexpr float kWidest = 1.4F;  // the largest scale that fits on the screen
  // Combo 2 has the size 0.8125 and starts at about 1.38. From combo 3 on the start is cut to 1.4,
  // while the final size still grows, up to 1 at combo 8 with the default `_largestStep`.
  const float first = std::min(size * 1.7F, kWidest);
  place.SetLocalScale({first, first, 1});
  Platform::Tweens::Scale(place, size, 0.22F).SetEase(Platform::Ease::OutBack);
  constexpr float fading = 0.3F;
  // The fade is part of `_waitTime`: by default 1.7 seconds of rest and 0.3 of fading.
  co_await Platform::WaitSeconds(_waitTime - fading);
  Platform::Tweens::Alpha(*_root, 0, fading);
  co_await Platform::WaitSeconds(fading);
  _root->Object().SetActive(false);
}

void VanticComboMultiplier::PlaySound(int32_t comboNumber) const {
  const auto settings =
      Services().DataRoot()->BattleCombosCache().Find(static_cast<uint8_t>(comboNumber));
  if (settings && settings->Data().SoundId() != 0) {
    Services().AudioManager()->PlaySound(settings->Data().SoundId(), this);
  }
}

void VanticComboMultiplier::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_textComboNumber, _textComboAttackIncreaseValue, _root, _waitTime,
                _timeBetweenCombos, _largestStep));
}

}  // namespace Brannick::BattleScene
