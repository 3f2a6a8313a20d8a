#pragma once

#include <memory>

#include "app/contract/panel_behaviour.h"
#include "battle/scene/forward.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/ui/graphic.h"

namespace Brannick::Setup {
struct VanticBattleGameConfig;
}

namespace Brannick::Ui {
class TextSetter;
}

namespace Brannick::BattleScene {

// Sky, hills and meadow behind the enemies.
class BattleScenery : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
};

// The screen of a battle: first a look at both sides, then the fight, then how it ended.
class BattlePanel : public PanelOf<Setup::VanticBattleGameConfig> {
 public:
  BattleScene::VanticGameController& VanticGameController() const { return *_vanticGameController; }

  void StartFight();
  // From the look at both sides into the fight.
  void ShowFight(std::shared_ptr<Setup::VanticBattleGameConfig> fight);
  void LeaveBattle();
  void OnSystemBackButtonPressed() override;
  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void Setup(Setup::VanticBattleGameConfig& config) override;

 private:
  void OnFightAnswered(const std::shared_ptr<FlatBuffersNetworkResponse>& answer);
  void OnGameEnded(bool isWon);
  Platform::Routine ShowOutcome(bool isWon);

  Platform::Handle<BattleScene::VanticGameController> _vanticGameController;
  Platform::Handle<Platform::GameObject> _preBattle;
  Platform::Handle<Platform::GameObject> _outcome;
  Platform::Handle<Ui::TextSetter> _outcomeTitle;

  // At run time.
  std::weak_ptr<Setup::VanticBattleGameConfig> _shownConfig;  // what the screen was opened with
  bool _isStarting = false;
};

}  // namespace Brannick::BattleScene
