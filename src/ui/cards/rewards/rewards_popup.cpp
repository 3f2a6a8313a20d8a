#include "ui/cards/rewards/rewards_popup.h"

#include "app/contract/service_locator.h"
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

void RewardsPopup::Setup(const PanelSetupConfigPointer& config) {
  PanelBehaviour::Setup(config);
  const auto given = ConfigAs<Model::RewardsPopupConfig>();
  const Model::RewardsPopupConfig settings = given ? *given : Model::RewardsPopupConfig();
  Model::Localization& texts = *ServiceLocator()->Localization();
  _isClaimed = false;
  _title->SetText(settings.Title.empty() ? texts.Translate(_defaultTitleTranslationTag)
                                         : settings.Title);
  auto rewards = settings.Rewards;
  if (settings.UseServerRewards) {
    for (auto& reward : IdleRewardsAnimationManager::GetRewards())
      rewards.push_back(std::move(reward));
  }
  _rewardsCount = rewards.size();
  _grid->Setup(RewardItems(rewards));

  const bool hasLocked = !settings.LockedRewards.empty();
  _lockedRewardsSwitch->SetState(hasLocked);
  _lockedRewardsText->Object().SetActive(hasLocked);
  _lockedRewardsGrid->Object().SetActive(hasLocked);
  _lockedRewardsText->SetText(texts.Translate(_lockedRewardsTextDefaultTranslationTag));
  _lockedRewardsGrid->Setup(RewardItems(settings.LockedRewards));
}

void RewardsPopup::Close() {
  if (_newHeroRewardsPopupOpener && _newHeroRewardsPopupOpener->Opened()) return;
  if (!std::exchange(_isClaimed, true)) {
    const auto config = ConfigAs<Model::RewardsPopupConfig>();
    if (config && config->OnRewardsClaimed) config->OnRewardsClaimed();
    FlyToCounters();
  }
  PanelBehaviour::Close();
}

void RewardsPopup::FlyToCounters() const {
  const auto config = ConfigAs<Model::RewardsPopupConfig>();
  if (!config || !config->CurrencyAnimationManager || !config->CanPlayCurrencyAnimation) return;
  for (Platform::GameObject* const object : _grid->Grid()->Elements()) {
    const auto* const card = object->GetBelow<RewardEntryBehaviour>();
    if (!card || !card->Slot() || !config->CanPlayCurrencyAnimation(*card->Slot())) continue;
    config->CurrencyAnimationManager->CreateAnimation(card->Transform().AsRectangle(),
                                                      {.Ratio = config->CurrencyAnimationRatio});
  }
}

void RewardsPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_title, _grid));
  fields.SameObject(FIELDS(_newHeroRewardsPopupOpener));
  fields(FIELDS(_lockedRewardsText, _lockedRewardsGrid, _lockedRewardsSwitch,
                _defaultTitleTranslationTag, _lockedRewardsTextDefaultTranslationTag));
}

void PlayerLevelUpPopup::Setup(const PanelSetupConfigPointer& config) {
  RewardsPopup::Setup(config);
  const auto levelUp = ConfigAs<Model::PlayerLevelUpPopupConfig>();
  _hasRewardsSwitch->SetState(levelUp && RewardsCount() > 0);
  if (!levelUp) return;
  _oldLevelSetter->SetText({levelUp->OldLevel});
  _newLevelSetter->SetText({levelUp->NewLevel});
}

void PlayerLevelUpPopup::Describe(Platform::Fields& fields) {
  RewardsPopup::Describe(fields);
  fields(FIELDS(_oldLevelSetter, _newLevelSetter, _hasRewardsSwitch));
}

}  // namespace Brannick::Ui
