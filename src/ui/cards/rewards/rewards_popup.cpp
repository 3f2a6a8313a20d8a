#include "ui/cards/rewards/rewards_popup.h"

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<RewardsPopup, PlayerLevelUpPopup> registered;

}  // namespace

void RewardsPopup::Setup(Model::RewardsPopupConfig& config) {
  _config = config;
  Model::Localization& texts = *ServiceLocator()->Localization();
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
  if (_newHeroRewardsPopupOpener && _newHeroRewardsPopupOpener->Opened()) return;
  if (!std::exchange(_isClaimed, true)) {
    if (const auto onClaimed = _config.OnRewardsClaimed) onClaimed();
    FlyToCounters();
  }
  PanelBehaviour::Close();
}

void RewardsPopup::FlyToCounters() const {
  if (!_config.CurrencyAnimationManager || !_config.CanPlayCurrencyAnimation) return;
  for (Platform::GameObject* const object : _grid->Grid()->Elements()) {
    const auto* const card = object->GetBelow<RewardEntryBehaviour>();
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
