#pragma once

#include "app/contract/panel_behaviour.h"
#include "model/records/rewards_popup_config.h"
#include "platform/scene/handle.h"
#include "ui/cards/rewards/new_hero_rewards.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;

// Shows what the player was given: by default the rewards of the server's last answer. What flies
// to its counter does so when the popup closes.
class RewardsPopup : public PanelOf<Model::RewardsPopupConfig> {
 public:
  RewardsPopup() : RewardsPopup(Brannick::PanelType::RewardsPopup) {}

  // Not while a new hero is presented.
  void Close() override;
  bool IsDone() const override { return _isClaimed; }
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit RewardsPopup(Brannick::PanelType type) : PanelOf(type, {.IsFullScreen = false}) {}
  void Setup(Model::RewardsPopupConfig& config) override;
  size_t RewardsCount() const { return _rewardsCount; }

 private:
  void FlyToCounters() const;

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<RewardEntryGridCollection> _grid;
  Platform::Handle<NewHeroRewardsPopupOpener> _newHeroRewardsPopupOpener;
  Platform::Handle<MultiSwitch> _lockedRewardsSwitch;
  Platform::Handle<Platform::Label> _lockedRewardsText;
  Platform::Handle<RewardEntryGridCollection> _lockedRewardsGrid;
  std::string _defaultTitleTranslationTag = "T_REWARDS_POPUP_DEFAULT_TITLE";
  std::string _lockedRewardsTextDefaultTranslationTag = "T_REWARDS_POPUP_LOCKED_REWARDS";

  // At run time.
  Model::RewardsPopupConfig _config;
  size_t _rewardsCount = 0;
  bool _isClaimed = false;
};

// The same with the player's new level.
class PlayerLevelUpPopup : public PanelOn<RewardsPopup, Model::PlayerLevelUpPopupConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(Model::PlayerLevelUpPopupConfig& config) override;

 private:
  Platform::Handle<MultiSwitch> _hasRewardsSwitch;
  Platform::Handle<TextSetter> _oldLevelSetter;
  Platform::Handle<TextSetter> _newLevelSetter;
};

}  // namespace Brannick::Ui
