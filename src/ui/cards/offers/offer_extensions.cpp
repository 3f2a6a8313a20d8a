#include "ui/cards/offers/offer_extensions.h"

#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/offer_contents.h"
#include "data/tables/player/player.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AvailabilityOfferBehaviourExtension, BadgesOfferBehaviourExtension,
                           ChainOfferBehaviourExtension, ExpirationDateTimerOfferBehaviourExtension,
                           FirstBuyBonusOfferBehaviourExtension,
                           FirstBuyGiftOfferBehaviourExtension, ImageOfferBehaviourExtension,
                           LevelProgressOfferBehaviourExtension, RewardsOfferBehaviourExtension>
    registered;

const Tables::StaticOfferEntity& RowOf(const OfferPointer& offer) {
  return offer->Template()->Data();
}

// Returns what the offer contains, except for hidden rewards, the most important first.
std::vector<Tables::OfferContent> ShownContents(const Model::OfferInstance& offer) {
  const Data::DataRoot& data = *SceneObject::Services().DataRoot();
  auto contents = Tables::ContentsOf(offer.Template()->Data(),
                                     {.MatchedAtLevel = offer.Data().MatchedAtLevel()},
                                     {.Settings = data.GameSettings(),
                                      .Items = data.StaticItems(),
                                      .Levels = data.StaticLevels(),
                                      .Multipliers = data.StaticOfferRewardsMultipliers()});
  std::erase_if(contents,
                [](const Tables::OfferContent& content) { return !content.Reward.Show(); });
  std::ranges::stable_sort(contents, std::greater(), [](const Tables::OfferContent& content) {
    return content.Reward.Importance();
  });
  return contents;
}

Model::RewardEntrySlot EntryOf(const Tables::OfferContent& content) {
  return {.ItemTemplateId = static_cast<uint16_t>(content.ItemId),
          .HeroTemplateId = content.HeroId,
          .Amount = content.Amount,
          .AmountAdditionalFormatTags = content.Reward.RewardLabel().value_or("")};
}

}  // namespace

void AvailabilityOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  const int limit = RowOf(offer).BuyLimit();
  const int rest = std::max(limit - static_cast<int>(offer->Data().Count()), 0);
  if (_availabilityTextSetter) {
    _availabilityTextSetter->Object().SetActive(offer->HasBuyLimit());
    _availabilityTextSetter->SetText({rest, limit});
  }
  if (_soldOutSwitch) _soldOutSwitch->SetState(offer->HasBuyLimit() && offer->IsSoldOut());
}

void AvailabilityOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_availabilityTextSetter, _soldOutSwitch));
}

void BadgesOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  const auto show = [](const Platform::Handle<Platform::Label>& label,
                       const Platform::Handle<MultiSwitch>& target, uint32_t textId,
                       const std::optional<std::string>& plain) {
    const std::string text = Model::TranslatedText(*Services().DataRoot(), textId, plain);
    if (label) label->SetText(text);
    if (target) target->SetState(label && !text.empty());
  };
  const Tables::StaticOfferEntity& row = RowOf(offer);
  show(_firstExtraText, _firstExtraTextSwitch, row.TranslatedBadge1Text(), row.Badge1Text());
  show(_secondExtraText, _secondExtraTextSwitch, row.TranslatedBadge2Text(), row.Badge2Text());
}

void BadgesOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_firstExtraText, _firstExtraTextSwitch));
  fields.Optional(FIELDS(_secondExtraText, _secondExtraTextSwitch));
}

void ChainOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  if (_isCurrentSwitch) _isCurrentSwitch->SetState(offer->IsCurrent());
}

void ChainOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_isCurrentSwitch));
}

void ExpirationDateTimerOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  if (!_timer) return;
  const auto end = static_cast<double>(offer->Data().ExpireTs());
  if (end > Services().ProjectedServerTime()->Now()) return _timer->SetTimer(end);
  _timer->HideTimer();
}

void ExpirationDateTimerOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_timer));
}

void FirstBuyBonusOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  const int64_t bonus = RowOf(offer).FirstBuyBonus();
  const bool isFirstBuy = offer->Data().Count() == 0 && bonus != 0;
  _isFirstBuySwitch->SetState(isFirstBuy);
  if (!_firstBuyText) return;
  _firstBuyText->Object().SetActive(isFirstBuy);
  if (!isFirstBuy) return;
  switch (_firstBuyFormat) {
    case FirstBuyFormat::Percentage:
      return _firstBuyText->SetText({bonus * 100});
    case FirstBuyFormat::Multiplier:
      return _firstBuyText->SetText({bonus});
    case FirstBuyFormat::Amount:
      break;
  }
  const auto first = RowOf(offer).Rewards()[0];
  const auto item = first ? first->Reward() : std::nullopt;
  if (item) _firstBuyText->SetText({(bonus - 1) * item->Amount()});
}

void FirstBuyBonusOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_firstBuyFormat, _isFirstBuySwitch, _firstBuyText));
}

void FirstBuyGiftOfferBehaviourExtension::SetupExtension(const OfferPointer&) {
  _offerAvailableToClaimSwitch->SetState(
      Services().DataRoot()->CurrentPlayer().Get().OfferEverBought());
}

void FirstBuyGiftOfferBehaviourExtension::NavigateToShop() {
  Open(NavigateToFirstRealMoneyShopSectionConfig{});
}

void FirstBuyGiftOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_offerAvailableToClaimSwitch));
  fields.Press("NavigateToShop", &FirstBuyGiftOfferBehaviourExtension::NavigateToShop);
}

void ImageOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  const uint64_t icon = RowOf(offer).Icon();
  if (!_image) return;
  if (icon != 0) return _image->LoadAssetAsync(*Services().AssetsLoader(), icon);
  _image->SetSprite(nullptr);
}

void ImageOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_image));
}

void LevelProgressOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  const uint16_t teamLevel = RowOf(offer).TeamLevelMin();
  const uint16_t stage = RowOf(offer).CampaignStageMin();
  _stateSwitch->SetState(teamLevel != 0 ? State::TeamLevel
                         : stage != 0   ? State::CampaignStage
                                        : State::Unknown);
  _levelSetter->Object().SetActive(teamLevel != 0 || stage != 0);
  _levelSetter->SetText({teamLevel != 0 ? teamLevel : stage});
}

void LevelProgressOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_stateSwitch, _levelSetter));
}

void OfferRewardsContainer::Describe(Platform::Fields& fields) {
  fields(FIELDS(RewardImportances, Offset, MaxAmount));
  fields.Optional(FIELDS(SingleReward, Grid));
}

RewardsOfferBehaviourExtension::Entries RewardsOfferBehaviourExtension::RewardsOf(
    const Model::OfferInstance& offer,
    const std::vector<Tables::OfferRewardImportance>& importances) {
  Entries entries;
  for (const Tables::OfferContent& content : ShownContents(offer)) {
    if (!importances.empty() &&
        std::ranges::find(importances, content.Reward.Importance()) == importances.end()) {
      continue;
    }
    entries.push_back(EntryOf(content));
  }
  return entries;
}

void RewardsOfferBehaviourExtension::SetupExtension(const OfferPointer& offer) {
  for (const OfferRewardsContainer& container : _rewards) {
    Entries entries = RewardsOf(*offer, container.RewardImportances);
    if (container.SingleReward) {
      const bool exists = container.Offset >= 0 && container.Offset < std::ssize(entries);
      container.SingleReward->Object().SetActive(exists);
      if (exists) container.SingleReward->Setup(entries[static_cast<size_t>(container.Offset)]);
    }
    if (!container.Grid) continue;
    const auto most = static_cast<size_t>(std::max(container.MaxAmount, 0));
    if (most > 0 && entries.size() > most) entries.resize(most);
    container.Grid->Setup(RewardItems(entries));
  }
}

void RewardsOfferBehaviourExtension::Describe(Platform::Fields& fields) {
  OfferBehaviourExtension::Describe(fields);
  fields(FIELDS(_rewards));
}

}  // namespace Brannick::Ui
