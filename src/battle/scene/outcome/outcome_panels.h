#pragma once

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "battle/scene/forward.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/setup/records/outcome_config.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/currencies/price.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class RectTransform;
}  // namespace Platform
namespace Brannick::Ui {
class HeroSkeletonGraphicLoader;
class MultiSwitch;
class NewHeroRewardsPopupOpener;
class ScrollRectEx;
class TextSetter;
class TutorialTag;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class OutcomeEntrance;

// Shows fighters side by side in their landscape, but at most as many as the layout has figures
// for.
class BattleFigures : public SceneObject {
 public:
  void ShowHeroes(const std::vector<uint16_t>& ids) { Show(ids, false); }
  void ShowEnemies(const std::vector<uint16_t>& ids) { Show(ids, true); }
  // Keeps the figures below this rectangle by making them smaller if necessary.
  void StayBelow(const Platform::Handle<Platform::RectTransform>& above) { _above = above; }
  // Whether all figures and the landscape have appeared, or can't be loaded.
  bool AreThere() const;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void Show(const std::vector<uint16_t>& ids, bool areEnemies);

  std::vector<Platform::Handle<Ui::HeroSkeletonGraphicLoader>> _figures;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _landscape;

  // Set at run time, not by layouts.
  size_t _count = 0;
  Platform::Handle<Platform::RectTransform> _above;
};

// The player's team on a meadow. The figures stand on the upper edge of the area with the rewards.
class VictoryScene : public SceneObject {
 public:
  BattleFigures& Team() const { return *_team; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<BattleFigures> _team;
};

// Shows the rewards of a list one after another, and then scrolls to its end.
class RewardEntryAnimationController : public SceneObject {
 public:
  void StartAnimation(const Ui::RewardEntryGridCollection& grid);
  // Shows the remaining rewards at once.
  void Skip();
  bool IsPlaying() const { return _isPlaying; }
  void Describe(Platform::Fields& fields) override;

 private:
  using Rewards = std::vector<Platform::Handle<Ui::RewardEntryBehaviour>>;
  Platform::Routine PlayRewards(Rewards rewards, Platform::Handle<Ui::ScrollRectEx> list);

  float _scrollSpeed = 500;  // units per second

  // Set at run time, not by layouts.
  bool _isPlaying = false;
  bool _isRewardComing = false;
  bool _isSkipped = false;
};

class BattleVictoryPanel : public PanelOf<Setup::BattleOutcomePanelConfig> {
 public:
  BattleVictoryPanel() : BattleVictoryPanel(Brannick::PanelType::BattleVictory) {}

  void ShowContent();
  void OnNextButtonClick();
  void OnSystemBackButtonPressed() override { OnNextButtonClick(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit BattleVictoryPanel(Brannick::PanelType type) : PanelOf(type, {.IsFullScreen = false}) {}
  void Setup(Setup::BattleOutcomePanelConfig& config) override;

 private:
  Platform::Routine PlayShow();

  Platform::Handle<Ui::RewardEntryGridCollection> _rewardsItemsGrid;
  Platform::Handle<RewardEntryAnimationController> _rewardsAnimation;
  Platform::Handle<Ui::MultiSwitch> _contentActivationSwitch;
  Platform::Handle<Ui::MultiSwitch> _hasRewardsSwitch;
  Platform::Handle<Ui::NewHeroRewardsPopupOpener> _newHeroRewardsPopupOpener;
  Platform::Handle<OutcomeEntrance> _entrance;
  Platform::Handle<VictoryScene> _scene;
  Platform::Handle<Ui::TutorialTag> _tutorialTag;

  // Set at run time, not by layouts.
  std::vector<Model::RewardEntrySlot> _rewards;
  bool _newHeroReward = false;
  bool _contentShown = false;
};

// A victory screen that also shows how the score is made up, such as the points for time and for
// moves.
class EventBestScoreVictoryPanel : public BattleVictoryPanel {
 public:
  EventBestScoreVictoryPanel() : BattleVictoryPanel(Brannick::PanelType::BestScoreEventVictory) {}
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(Setup::BattleOutcomePanelConfig& config) override;

 private:
  Platform::Handle<Ui::TextSetter> _stageSetter;
  Platform::Handle<Platform::Label> _winLabel;
  Platform::Handle<Platform::Label> _timeLabel;
  Platform::Handle<Platform::Label> _movesLabel;
  Platform::Handle<Platform::Label> _healthLabel;
  Platform::Handle<Platform::Label> _reviveLabel;
  Platform::Handle<Platform::Label> _totalScore;
};

// The player may revive his team, leave, or follow one of three tips that lead out of the battle.
class BattleDefeatPanel : public PanelOf<Setup::BattleOutcomePanelConfig> {
 public:
  enum class Possibility : int32_t { AdjustTeam = 0, Upgrade = 1, SummonHeroes = 2 };

  BattleDefeatPanel() : PanelOf(Brannick::PanelType::BattleDefeat, {.IsFullScreen = false}) {}

  void ShowContent();
  void OnReviveButtonClick();
  void OnLeaveButtonClick();
  void OnCircleClick(int32_t possibility);
  bool CanAffordRevive();
  // True once the player has left the battle or followed a tip, since he can't return to this
  // screen then.
  bool IsDone() const override { return _isDone; }
  void OnSystemBackButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void Setup(Setup::BattleOutcomePanelConfig& config) override;

 private:
  Platform::Routine PlayShow();
  Ui::Price RevivePrice();
  void ShowWhetherPayable();
  void OfferGems();
  void OnGemsBought();
  void Revive();
  void LeaveBattle();
  VanticGameController* BattleController();

  Platform::Handle<Ui::RewardEntryGridCollection> _rewardItemsGrid;
  Platform::Handle<Ui::TextSetter> _reviveText;
  Platform::Handle<Platform::Button> _reviveButton;
  Platform::Handle<Ui::TextSetter> _reviveInformation;
  Platform::Handle<Ui::MultiSwitch> _contentActivationSwitch;
  Platform::Handle<Ui::MultiSwitch> _hasRewardsSwitch;
  Platform::Handle<Ui::MultiSwitch> _reviveButtonVisibilitySwitch;
  // on if the player ran out of moves, off if all his heroes died
  Platform::Handle<Ui::MultiSwitch> _areMovesOverSwitch;
  Platform::Handle<Ui::MultiSwitch> _areMovesCountedSwitch;
  Platform::Handle<OutcomeEntrance> _entrance;
  Platform::Handle<BattleFigures> _enemies;
  std::vector<Platform::Handle<Platform::GameObject>> _heroes;  // a card for each hero
  std::vector<Platform::Handle<Ostrel::Vantic::OstrelImage>> _portraits;

  // Set at run time, not by layouts.
  bool _contentShown = false;
  bool _isWaiting = false;
  bool _isDone = false;
};

}  // namespace Brannick::BattleScene
