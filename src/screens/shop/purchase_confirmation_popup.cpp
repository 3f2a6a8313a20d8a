#include <string>
#include <vector>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/items/shop_rows.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Asks for confirmation before a purchase, and shows the contents, the limit and the price. Closes
// by itself if the purchase is no longer possible.
class PurchaseConfirmationPopup : public PanelOn<ConfirmationPopup, PurchaseConfirmationConfig> {
 public:
  enum class PurchaseType : int32_t { ShopOffer, MarketplaceItem };

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_rewardsGrid, _availabilityTextSetter, _priceTextSetter,
                  _noBuyLimitTranslationTag, _purchaseTypeSwitch));
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    FollowTables<Tables::PlayerOfferRef, Tables::PlayerShopRowRef>(
        *this, &PurchaseConfirmationPopup::CloseIfGone);
  }

  void Setup(PurchaseConfirmationConfig& config) override {
    ConfirmationPopup::Setup(config);
    std::vector<Model::RewardEntrySlot> rewards;
    int64_t available = 0;
    if (config.OfferInstance) {
      const auto offer = config.OfferInstance->Template();
      for (const Tables::OfferReward& reward : offer->Data().Rewards())
        AddReward(reward, rewards);
      available = int64_t{offer->Data().BuyLimit()} - config.OfferInstance->Data().Count();
    } else if (config.MarketplaceItem) {
      const auto& row = config.MarketplaceItem->Data();
      if (row.Item() != 0) {
        rewards.push_back({.ItemTemplateId = row.Item(), .Amount = row.Amount()});
      } else if (row.Hero() != 0) {
        rewards.push_back({.HeroTemplateId = row.Hero(), .Amount = row.Amount()});
      }
      available = row.BuyLimit();
    }
    _rewardsGrid->Setup(RewardItems(rewards));
    _purchaseTypeSwitch->SetState(config.OfferInstance ? PurchaseType::ShopOffer
                                                       : PurchaseType::MarketplaceItem);
    _availabilityTextSetter->SetText(
        available > 0 ? std::to_string(available)
                      : Services().Localization()->Translate(_noBuyLimitTranslationTag));
    if (!config.PriceTag.empty()) _priceTextSetter->SetText(config.PriceTag);
  }

 private:
  static void AddReward(const Tables::OfferReward& reward,
                        std::vector<Model::RewardEntrySlot>& rewards) {
    if (!reward.Show()) return;
    const auto item = reward.Reward();
    if (reward.HeroReward() != 0) {
      rewards.push_back(
          {.HeroTemplateId = reward.HeroReward(), .Amount = item ? item->Amount() : 1});
    } else if (item && item->ItemId() != 0) {
      rewards.push_back({.ItemTemplateId = item->ItemId(), .Amount = item->Amount()});
    }
  }

  void CloseIfGone() {
    if (!IsDone() && !CanBeBought()) Close();
  }
  bool CanBeBought() const {
    const PurchaseConfirmationConfig& config = OpenedWith();
    Data::DataRoot& data = *Services().DataRoot();
    if (config.OfferInstance) {
      const auto offer = data.PlayerOffersCache().Find(config.OfferInstance->Data().Id());
      return offer && offer->CanBeBought();
    }
    return config.MarketplaceItem && !data.PlayerShopRowsCache().IsSoldOut(*config.MarketplaceItem);
  }

  Platform::Handle<RewardEntryGridCollection> _rewardsGrid;
  Platform::Handle<TextSetter> _availabilityTextSetter;
  Platform::Handle<MultiSwitch> _purchaseTypeSwitch;
  Platform::Handle<TextSetter> _priceTextSetter;
  std::string _noBuyLimitTranslationTag = "T_PURCHASE_NO_LIMIT";
};

const Platform::Registered<PurchaseConfirmationPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
