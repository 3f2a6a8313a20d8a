#pragma once

#include <deque>
#include <set>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}
namespace Platform {
class CanvasGroup;
class Label;
}  // namespace Platform
namespace Brannick::Ui {
class TextSetter;
}

namespace Brannick::BattleScene {

// The steps of a combo, one after another: its number and what it does to attacks.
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
  float _timeBetweenCombos = 0.7F;
  float _largestStep = 8;  // from which on it doesn't grow any more

  // At run time.
  Platform::RoutineHandle _showCoroutine;
  Platform::RoutineHandle _scheduleCoroutine;
  uint64_t _commandId = 0;
  std::deque<Step> _comboQueue;
  std::set<uint64_t> _assetsToLoad;
};

}  // namespace Brannick::BattleScene
