#pragma once

#include <functional>
#include <memory>

#include "app/contract/scene_object.h"
#include "base/event.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/playback/commands_manager.h"
#include "platform/scene/handle.h"

namespace Brannick::Setup {
struct VanticBattleGameConfig;
}
namespace Brannick::Ui {
class BattleSpeedConfig;
class PrefabPoolsManager;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticAutoBattleUsageTracker;
class VanticDeathsTracker;
class VanticSkillUsedTracker;
class VanticSkillsManager;

// The only road from the player to the rules of the battle, and from their answers to the screen.
class VanticGameController : public SceneObject {
 public:
  using GameConfigPointer = std::shared_ptr<Setup::VanticBattleGameConfig>;

  // A look at both sides, before the fight.
  void InitPreBattle(GameConfigPointer config);
  void InitBattle(GameConfigPointer config);
  // Drops all that still plays, and the battle.
  void Leave();

  // Empty before the first battle.
  const GameConfigPointer& Config() const { return _config; }
  Setup::VanticBattleGameConfig& VanticBattleGameConfig() const { return *_config; }
  Battle::IGameConfig& GameConfig() const;
  const Ui::BattleSpeedConfig* BattleSpeedConfig() const;
  BattleScene::VanticCommandsManager& VanticCommandsManager() const {
    return *_vanticCommandsManager;
  }
  BattleScene::VanticGrid& VanticGrid() const;
  Ui::PrefabPoolsManager& PrefabPoolsManager() const;
  Platform::GameObject& AnimationsContainer() const;
  // Null for one that isn't on the screen.
  VanticBattleHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  // In the world: where shots go that hit nobody.
  float EnemiesHeight() const;

  bool IsInPreBattle() const { return _isInPreBattle; }
  bool IsAutoBattle() const;
  // Unless a mode is on that makes all moves.
  bool CanUseBattleItems() const;

  void OnGridSlotClick(Battle::Point2Int point);
  bool OnUseSkill(VanticBattleHero& hero);
  void OnClickAutoBattle() { ToggleAutoBattle(0); }
  void OnClickAutoUseSkills() { ToggleAutoBattle(1); }

  Base::Event<bool>& GameEnded() { return _gameEnded; }  // whether the player won

  void Describe(Platform::Fields& fields) override;

 private:
  void Init(GameConfigPointer config);
  void OnCommandsFinished();
  void ToggleAutoBattle(int32_t uniqueId);
  void SetAutoBattle(int32_t uniqueId, bool isOn);
  Platform::Routine PlayAutoBattle();
  void ShowWave(int64_t number, int64_t count);

  bool OnWin(const Battle::CommandWin& command);
  bool OnLose(const Battle::CommandLose& command);
  bool OnChangeWave(const Battle::CommandChangeWave& command);
  bool OnCombo(const Battle::CommandChangeComboMultiplier& command);
  bool OnSetAutoBattle(const Battle::CommandSetAutoBattle& command);

  Platform::Handle<BattleScene::VanticCommandsManager> _vanticCommandsManager;
  Platform::Handle<BattleScene::VanticGrid> _vanticGrid;
  Platform::Handle<VanticGridProjectiles> _vanticGridProjectiles;
  Platform::Handle<VanticPlayerHeroes> _vanticPlayerHeroes;
  Platform::Handle<VanticEnemiesHeroes> _vanticEnemiesHeroes;
  Platform::Handle<VanticSkillsManager> _vanticSkillsManager;
  Platform::Handle<Ui::PrefabPoolsManager> _prefabPoolsManager;
  Platform::Handle<Platform::RectTransform> _animationsContainer;
  Platform::Handle<VanticDeathsTracker> _deathsTracker;
  Platform::Handle<VanticSkillUsedTracker> _skillUsedTracker;
  Platform::Handle<VanticAutoBattleUsageTracker> _autoBattleUsageTracker;
  Platform::Handle<Ui::TextSetter> _waveNumber;
  Platform::Handle<Ui::TextSetter> _combo;
  Platform::Handle<Ui::TextSetter> _autoBattle;

  // At run time.
  GameConfigPointer _config;
  Platform::RoutineHandle _autoBattleRoutine;
  Base::Event<bool> _gameEnded;
  bool _isInPreBattle = false;
  bool _isAutoBattleDeciding = false;
};

}  // namespace Brannick::BattleScene
