#pragma once

#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/event.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/playback/commands_manager.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/tables/static/levels.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"
#include "tutorials/tutorial_utils.h"

namespace Platform {
class Selectable;
}
namespace Brannick::Ui {
class BattleSpeedConfig;
class MultiSwitch;
class PrefabPoolsManager;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class BattleHud;
class PreBattleTransitionsController;
class VanticSkillsManager;
class VanticBattleTutorialHighlight;

// Connects the rules engine with the views. Tells the rules engine what the player does, and the
// views what happens in the battle.
class VanticGameController : public SceneObject, public ITutorialBattle {
 public:
  using GameConfigPointer = std::shared_ptr<Setup::VanticBattleGameConfig>;
  using PanelInitializationTypeEnum = Setup::VanticBattleGameConfig::PanelInitializationTypeEnum;
  using Action = Base::Callback<void()>;

  VanticGameController();
  ~VanticGameController() override;

  void Init(PanelBehaviour& panel, GameConfigPointer config, PanelInitializationTypeEnum type);
  // Calls Init with the same panel as last time.
  void ReInit(GameConfigPointer config, PanelInitializationTypeEnum type);
  // Stops everything that is still playing, and releases the battle.
  void Leave();
  // Calls Leave, and also unloads assets that the next battle may not need.
  void UnloadUnusedAssets();

  // Creates the fight from the server's answer. If that fails, shows a message to the player and
  // returns null.
  GameConfigPointer CreateFight(const FlatBuffersNetworkResponse& answer) const;
  // Leads from the preview into the fight.
  void TransitionIntoBattle(GameConfigPointer fight, Action onFinished = {});
  void TransitionIntoTeamEdit(Action onFinished = {});
  void TransitionOutOfTeamEdit(Action onFinished = {});
  void ReRoll();
  void CancelPreBattle();
  void ResumeBattle();
  void OnHide() const;

  // Null if there is no battle.
  const GameConfigPointer& Config() const { return _config; }
  Setup::VanticBattleGameConfig& VanticBattleGameConfig() const { return *_config; }
  Battle::IGameConfig& GameConfig() const;
  const Ui::BattleSpeedConfig* BattleSpeedConfig() const;
  BattleScene::VanticCommandsManager& VanticCommandsManager() const {
    return *_vanticCommandsManager;
  }
  BattleScene::VanticGrid& VanticGrid() const;
  VanticGridProjectiles& GridProjectiles() const;
  VanticSkillsManager& SkillsManager() const;
  BattleScene::VanticPlayerHeroes& VanticPlayerHeroes() const;
  BattleScene::VanticEnemiesHeroes& VanticEnemiesHeroes() const;
  Ui::PrefabPoolsManager& PrefabPoolsManager() const;
  // Null if no part collects items.
  IItemCollector* ItemCollector() const { return _itemCollector; }
  Platform::GameObject& AnimationsContainer() const;
  PreBattleTransitionsController& TransitionsController() const;
  const Platform::Handle<PanelBehaviour>& BattlePanel() const { return _battlePanel; }
  // Returns the first part of type `Part`, or null.
  template <class Part>
  Part* FindPart() const {
    return FindPartIn<Part>(_parts);
  }

  // Returns null if the hero isn't on the screen.
  VanticBattleHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  // Returns a position in world space, or nullopt if the target or caster isn't on the screen.
  std::optional<Platform::Vector3> GetPositionForSkill(Battle::ISkillTarget* target) const;
  std::optional<Platform::Vector3> GetPositionForSkill(Battle::ISkillCaster* caster) const;

  bool IsInPreBattle() const { return _isInPreBattle; }
  bool IsInTeamEditMode() const { return _isInTeamEditMode; }
  // Whether everything is loaded and the player's input is no longer blocked.
  bool BattleLoaded() const { return _battleLoaded; }
  // Whether there is a battle, and no other screen is above it.
  bool IsOnTop() const;
  bool IsGameEnded() const;
  bool IsBossLevel() const;
  static bool IsBossLevel(Tables::LevelType type, uint16_t number);
  bool IsAutoBattle() const;
  // Returns false while an auto battle mode makes all moves.
  bool CanUseBattleItems() const;
  bool IsHeroInstanceAllowedInCurrentBattle(const Model::IHeroInstance& hero) const;

  void OnGridSlotClick(Battle::Point2Int point);
  bool OnUseSkill(VanticBattleHero& hero);
  // Shows a tooltip about a fighter while a finger rests on him.
  void OnOpenBattleTooltip(VanticBattleHero& hero, bool isPlayerHero) const;
  void OnCloseBattleTooltip() const;
  void CloseBattleTooltipOnHero(const VanticBattleHero& hero) const;
  // Called when the card of a hero shows that his skill is used.
  void OnSkillUsed(VanticBattleHero& hero) const;
  void OnUseBattleConsumableItem(Battle::BattleConsumableItem& item,
                                 Battle::SkillTargetsList targets);
  void ReviveAll(float percentOfHealth);
  // Opens the pause screen.
  void OnClickSettings();
  // These two functions each toggle one auto battle mode, and turn the other one off.
  void OnClickAutoBattle();
  void OnClickAutoUseSkills();
  void SetButtonsActive(bool areActive) const;
  // Lowers the tiles that a tutorial has lifted.
  void LowerTiles() const;

  void ChangeHeroMana(float manaPercent, Battle::ElementColor color) override;
  void HighlightBattleHeroes(bool active) override;
  void HighlightTiles(int32_t column, int32_t row) override;
  void OnTutorialEnded() override;
  bool IsPlayersTurn() const override;

  void OnApplicationPause(bool isPaused) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  template <class Part>
  static Part* FindPartIn(const std::vector<Platform::Handle<IBattlePart>>& parts) {
    for (const auto& part : parts) {
      if (auto* const found = dynamic_cast<Part*>(part.Get())) return found;
      const auto* const group = part ? part->Parts() : nullptr;
      if (auto* const found = group ? FindPartIn<Part>(*group) : nullptr) return found;
    }
    return nullptr;
  }
  template <class Function>
  void ForEachPart(const Function& tell) const;
  Platform::Routine LiftStartBlocker();
  bool IsLoadingAssets() const;
  bool IsLoadingHeroesAssets() const { return !_heroesAssetsToLoad.empty(); }
  // Loads all assets. Blocks the player's input while there are any to wait for.
  Platform::Routine LoadAssets();
  void PreloadHeroesAssets();
  void PreloadHeroAsset(uint64_t fileId);
  Platform::Routine EnterFight(Action onFinished);
  void StartBattle();
  void ExecuteReRollProcedure();
  void KeepScreenAwake() const;
  void Play(const Battle::Ref<Battle::CommandList>& commands) const;
  bool CanSwitchAuto() const;

  void OnPlayerAction() const;
  void OnCommandsFinished();
  bool IsOn(int32_t uniqueId) const;
  void SetAutoBattle(bool isOn);
  void SetAutoUseSkills(bool isOn);
  void SetAutoBattle(int32_t uniqueId, bool isOn);
  Platform::Routine PlayAutoBattle();
  Platform::Routine ResumeMusic();

  Platform::Handle<BattleScene::VanticCommandsManager> _vanticCommandsManager;
  Platform::Handle<BattleScene::VanticGrid> _vanticGrid;
  Platform::Handle<VanticGridProjectiles> _vanticGridProjectiles;
  Platform::Handle<BattleScene::VanticPlayerHeroes> _vanticPlayerHeroes;
  Platform::Handle<BattleScene::VanticEnemiesHeroes> _vanticEnemiesHeroes;
  Platform::Handle<VanticSkillsManager> _vanticSkillsManager;
  Platform::Handle<Ui::PrefabPoolsManager> _prefabPoolsManager;
  Platform::Handle<PreBattleTransitionsController> _transitionsController;
  Platform::Handle<Platform::RectTransform> _animationsContainer;
  std::vector<Platform::Handle<IBattlePart>> _parts;
  Platform::Handle<BattleHud> _hud;  // also the first one in _parts
  Platform::Handle<Platform::GameObject> _battleStartBlocker;
  Platform::Handle<Ui::MultiSwitch> _autoBattleSwitch;
  Platform::Handle<Ui::MultiSwitch> _autoSkillsSwitch;
  Platform::Handle<Ui::MultiSwitch> _preBattleEndedSwitch;
  std::vector<Platform::Handle<Platform::Selectable>> _buttons;
  Platform::SceneEvent<> _onInitializationEnded;
  float _battleMusicWaitAfterRevive = 1.5F;
  float _startBlockerSeconds = 0.5F;

  // Set at run time, not by layouts.
  Platform::Handle<PanelBehaviour> _battlePanel;
  GameConfigPointer _config;
  IItemCollector* _itemCollector = nullptr;  // one of the battle parts
  std::unique_ptr<VanticBattleTutorialHighlight> _tutorialHighlight;
  BattleRoutines _routines;
  Platform::RoutineHandle _autoBattleRoutine;
  std::set<uint64_t> _heroesAssetsToLoad;
  bool _isInPreBattle = false;
  bool _isInTeamEditMode = false;
  bool _battleLoaded = false;
  bool _isAutoBattleDeciding = false;
};

}  // namespace Brannick::BattleScene
