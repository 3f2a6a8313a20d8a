#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/rewards/new_hero_rewards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// Shows the rewards that the player was given, by default those of the server's last answer.
// Rewards with a counter fly there when the popup closes.
class RewardsPopup : public PanelOf<Model::RewardsPopupConfig> {
 public:
  RewardsPopup() : RewardsPopup(Brannick::PanelType::RewardsPopup) {}

  // If there are new heroes, presents them first instead of closing.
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

  // Set at run time, not by layouts.
  Model::RewardsPopupConfig _config;
  size_t _rewardsCount = 0;
  bool _isClaimed = false;
};

// The popup for a new player level and its rewards.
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

const Platform::Registered<RewardsPopup, PlayerLevelUpPopup> registered;

}  // namespace

void RewardsPopup::Setup(Model::RewardsPopupConfig& config) {
  _config = config;
  Model::Localization& texts = *Services().Localization();
  _isClaimed = false;
  PlaySound(Sounds::Reward);
  _title->SetText(config.Title.empty() ? texts.Translate(_defaultTitleTranslationTag)
                                       : config.Title);
  auto rewards = config.Rewards;
  if (config.UseServerRewards) {
    for (auto& reward : IdleRewardsAnimationManager::GetRewards())
      rewards.push_back(std::move(reward));
  }
  _rewardsCount = rewards.size();
  _grid->Setup(RewardItems(rewards));
  if (_newHeroRewardsPopupOpener) _newHeroRewardsPopupOpener->PresentAll(rewards);

  const bool hasLocked = !config.LockedRewards.empty();
  _lockedRewardsSwitch->SetState(hasLocked);
  _lockedRewardsText->Object().SetActive(hasLocked);
  _lockedRewardsGrid->Object().SetActive(hasLocked);
  _lockedRewardsText->SetText(texts.Translate(_lockedRewardsTextDefaultTranslationTag));
  _lockedRewardsGrid->Setup(RewardItems(config.LockedRewards));
}

void RewardsPopup::Close() {
  if (_newHeroRewardsPopupOpener && _newHeroRewardsPopupOpener->Opened()) {
    return _newHeroRewardsPopupOpener->SkipWaiting();
  }
  if (!std::exchange(_isClaimed, true)) {
    if (const auto onClaimed = _config.OnRewardsClaimed) onClaimed();
    FlyToCounters();
  }
  PanelBehaviour::Close();
}

void RewardsPopup::FlyToCounters() const {
  if (!_config.CurrencyAnimationManager || !_config.CanPlayCurrencyAnimation) return;
  for (Platform::GameObject* const object : _grid->Grid()->Elements()) {
    const auto* const card = object->GetInChildren<RewardEntryBehaviour>();
    if (!card || !card->Slot() || !_config.CanPlayCurrencyAnimation(*card->Slot())) continue;
    _config.CurrencyAnimationManager->CreateAnimation(
        card->Transform().AsRectangle(),
        {.Ratio = _config.CurrencyAnimationRatio, .ItemTemplateId = card->Slot()->ItemTemplateId});
  }
}

void RewardsPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_title, _grid));
  fields.SameObject(FIELDS(_newHeroRewardsPopupOpener));
  fields(FIELDS(_lockedRewardsText, _lockedRewardsGrid, _lockedRewardsSwitch,
                _defaultTitleTranslationTag, _lockedRewardsTextDefaultTranslationTag));
}

void PlayerLevelUpPopup::Setup(Model::PlayerLevelUpPopupConfig& config) {
  RewardsPopup::Setup(config);
  PlaySound(Sounds::LevelUp);
  _hasRewardsSwitch->SetState(RewardsCount() > 0);
  _oldLevelSetter->SetText({config.OldLevel});
  _newLevelSetter->SetText({config.NewLevel});
}

void PlayerLevelUpPopup::Describe(Platform::Fields& fields) {
  RewardsPopup::Describe(fields);
  fields(FIELDS(_oldLevelSetter, _newLevelSetter, _hasRewardsSwitch));
}

}  // namespace Brannick::Ui
