#include <algorithm>
#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/social_and_shop.h"
#include "model/events/milestones.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/current_player_services.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/progress/game_pass_details.h"
#include "services/store/brannick_store.h"
#include "ui/cards/items/item_amount.h"
#include "ui/cards/offers/offer_extensions.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Milestone = std::shared_ptr<Model::QuestMilestone>;

// Shows all rewards of the pass, the ones that the player would get at once, and the price.
class GamePassDetailsPopup : public PanelOf<GamePassDetailsPopupConfig> {
 public:
  GamePassDetailsPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnBuyButtonPressed() {
    if (!_hasPrice) return;
    if (_offer->IsExpired(Services().ProjectedServerTime())) {
      Toast("R_OFFER_OVER");
    } else if (!IsPassActive()) {
      Services().Store()->Buy(_offer.get());
    }
    Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_title, _info, _price, _allRewards, _gatheredRewards, _beforeFirstMilestoneSwitch,
                  _purchaseInitializedSwitch));
    fields.Press("OnBuyButtonPressed", &GamePassDetailsPopup::OnBuyButtonPressed);
  }

 protected:
  void Setup(GamePassDetailsPopupConfig& config) override {
    Data::DataRoot& data = *Services().DataRoot();
    Model::Localization& texts = *Services().Localization();
    _title->SetText(texts.TryTranslate(config.TitleTag).value_or(config.TitleTag));
    _offer = data.PlayerOffersCache().TryGetGamePassOffer(config.GamePassMilestoneType,
                                                          Services().ProjectedServerTime());
    _info->SetText(texts.TryTranslate(config.InfoTTag).value_or(config.InfoTTag));
    SetPrice();
    const auto all = data.QuestMilestones().GetMilestones(config.GamePassMilestoneType);
    std::vector<Milestone> gathered;
    std::ranges::copy_if(all, std::back_inserter(gathered),
                         [](const Milestone& each) { return each->IsReached(); });
    _beforeFirstMilestoneSwitch->SetState(gathered.empty());
    if (gathered.empty() && !all.empty()) gathered.push_back(all.front());
    Show(*_allRewards, all);
    Show(*_gatheredRewards, gathered);
  }

 private:
  // Adds up the amounts of equal rewards, and shows items before heroes.
  static void Show(RewardEntryGridCollection& grid, const std::vector<Milestone>& milestones) {
    std::vector<Model::RewardEntrySlot> sums;
    for (const Milestone& milestone : milestones) {
      for (const Model::RewardEntrySlot& reward : milestone->Rewards()) {
        const auto sum = std::ranges::find_if(sums, [&](Model::RewardEntrySlot each) {
          each.Amount = reward.Amount;
          return each == reward;
        });
        if (sum == sums.end()) {
          sums.push_back(reward);
        } else {
          sum->Amount += reward.Amount;
        }
      }
    }
    std::ranges::stable_partition(sums, [](const auto& each) { return each.HeroTemplateId == 0; });
    grid.Setup(RewardItems(sums));
  }

  bool IsPassActive() const {
    return Services().CurrentPlayer()->PlayerGamePasses().GetGamePassStatus(
        OpenedWith().GamePassMilestoneType);
  }

  void SetPrice() {
    _hasPrice = false;
    auto* const store = Services().Store();
    if (_offer && store) {
      const auto price = store->PriceOf(_offer->Template()->Data().ProductId().value_or(""));
      _hasPrice = price.has_value();
      if (price) _price->SetText(*price);
      if (!price) {
        store->InitializedEvent.SubscribeOnceAsWeak(
            {this, [this](const Ostrel::Core::EventArgs&) { SetPrice(); }});
      }
    }
    _purchaseInitializedSwitch->SetState(IsPassActive() ? 2 : _hasPrice);
  }

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _info;
  Platform::Handle<Platform::Label> _price;
  // 0 price unknown, 1 for sale, 2 bought
  Platform::Handle<MultiSwitch> _purchaseInitializedSwitch;
  Platform::Handle<RewardEntryGridCollection> _allRewards;
  Platform::Handle<RewardEntryGridCollection> _gatheredRewards;
  Platform::Handle<MultiSwitch> _beforeFirstMilestoneSwitch;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::OfferInstance> _offer;
  bool _hasPrice = false;
};

const Platform::Registered<GamePassDetailsPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
