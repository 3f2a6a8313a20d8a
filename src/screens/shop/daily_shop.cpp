#include <algorithm>
#include <string>
#include <vector>

#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_button.h"
#include "model/actions/player_actions.h"
#include "model/heroes/hero_template.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/items/shop_rows.h"
#include "model/player/current_player.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// An item or a hero that is on sale today.
class ShopItemSlotGridCollectionItem : public BasicGridCollectionSlot<Model::ShopItemSlot> {
 public:
  void OnClickBuy() {
    if (Rows().IsSoldOut(*_shopItemSlot)) return Toast("T_SHOP_ITEM_ALREADY_BOUGHT");
    const auto& row = Data();
    if (!CanPay({row.Price(), Currency()}, "T_NOT_ENOUGH_CURRENCY")) return;
    PurchaseConfirmationConfig question;
    question.Text = Name();
    question.MarketplaceItem = _shopItemSlot;
    question.PriceTag = Services().StringFormatter()->FormatPrice(Currency(), row.Price());
    question.LeftButtonText = Services().Localization()->Translate("B_CANCEL");
    question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
    question.RightButtonColor = ConfirmationPopup::ButtonColor::Green;
    question.ResultCallback =
        ConfirmationPopup::IfRight({this, [this, item = _shopItemSlot] { Buy(*item); }});
    Open(std::move(question));
  }

  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_inventoryCard, _heroCard, _availableText, _unlimitedSwitch, _buyButton,
                  _buyButtonText));
    fields(FIELDS(_switchButton, _isPayableSwitch, _boughtCheckmark, _greyOut));
    fields.SameObject(FIELDS(_canvasGroupBoughtOpacity));
    fields(FIELDS(_canvasGroupBoughtOpacityValue));
    fields.Press("OnClickBuy", &ShopItemSlotGridCollectionItem::OnClickBuy, _buyButton);
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override {
    _shopItemSlot = item;
    Refresh();
  }

 private:
  static Model::PlayerShopRowsCache& Rows() { return Services().DataRoot()->PlayerShopRowsCache(); }
  const Tables::StaticShopRowEntity& Data() const { return _shopItemSlot->Data(); }
  Model::CurrencyType Currency() const {
    return Services().Currencies()->GetCurrencyType(Data().Currency());
  }
  std::string Name() const {
    std::string name = Data().Item() != 0   ? Item()->Name()
                       : Data().Hero() != 0 ? Hero()->Name()
                                            : "";
    if (!name.empty()) return name;
    return Services().Localization()->Translate("T_SHOP_MARKETPLACE_SECTION_TITLE");
  }
  std::shared_ptr<Model::ItemTemplate> Item() const {
    return Services().DataRoot()->ItemsTemplates().GetOrDefault(Data().Item(), true);
  }
  std::shared_ptr<Model::HeroTemplate> Hero() const {
    return Services().DataRoot()->HeroesTemplates().GetOrDefault(Data().Hero(), true);
  }

  void Buy(const Model::ShopItemSlot& item) {
    Send<Net::BuyItemShopRequest>(item.Data().Type(), item.Data().No())
        .Then([this](const auto& answer) {
          Refresh();
          Model::ShowRewards(Services(), answer);
        });
  }

  void Refresh() {
    const bool isSoldOut = Rows().IsSoldOut(*_shopItemSlot);
    const uint32_t limit = Data().BuyLimit();
    _unlimitedSwitch->SetState(!_shopItemSlot->HasBuyLimit());
    _availableText->SetText({limit - std::min(Rows().CountBought(*_shopItemSlot), limit), limit});
    ShowCard();
    _buyButtonText->SetText(
        Services().StringFormatter()->FormatPrice(Currency(), Data().Price(), isSoldOut));
    _buyButton->SetInteractable(!isSoldOut);
    _isPayableSwitch->SetState(!isSoldOut && CanPay({Data().Price(), Currency()}));
    _switchButton->SetState(isSoldOut);
    _boughtCheckmark->SetActive(isSoldOut);
    _canvasGroupBoughtOpacity->SetAlpha(isSoldOut ? _canvasGroupBoughtOpacityValue : 1);
    if (isSoldOut) {
      _greyOut->ApplyGreyscale();
    } else {
      _greyOut->RevertGreyscale();
    }
  }

  void ShowCard() {
    const bool hasItem = Data().Item() != 0;
    const bool hasHero = Data().Hero() != 0;
    if (hasItem == hasHero) {
      const std::string which = Base::Format("Wrong shop row entity setting for {0} {1} - ",
                                             Data().No(), Base::EnumText(Data().Type()));
      GLog::Warning(which + (hasItem ? "both hero & item are set, will choose item"
                                     : "hero & item are equal to 0"),
                    this);
    }
    _inventoryCard->Object().SetActive(hasItem);
    _heroCard->Object().SetActive(hasHero && !hasItem);
    if (hasItem) {
      _inventoryCard->Setup(Item(), {.Count = Data().Amount()});
    } else if (hasHero) {
      _heroCard->Setup(Hero(), LevelDisplayModeForHeroTemplate::Disabled,
                       StarsDisplayModeForHeroTemplate::MinStars);
    }
  }

  Platform::Handle<InventoryItemInstanceCardBehaviour> _inventoryCard;
  Platform::Handle<HeroInstanceCardBehaviour> _heroCard;
  Platform::Handle<TextSetter> _availableText;
  Platform::Handle<MultiSwitch> _unlimitedSwitch;
  Platform::Handle<Platform::Label> _buyButtonText;
  Platform::Handle<Ostrel::Vantic::OstrelButton> _buyButton;
  Platform::Handle<MultiSwitch> _switchButton;
  Platform::Handle<MultiSwitch> _isPayableSwitch;
  Platform::Handle<Platform::GameObject> _boughtCheckmark;
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOut;
  Platform::Handle<Platform::CanvasGroup> _canvasGroupBoughtOpacity;
  float _canvasGroupBoughtOpacityValue = 0.5F;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::ShopItemSlot> _shopItemSlot;
};
using ShopItemSlotGridCollection = ShortCollectionOf<ShopItemSlotGridCollectionItem>;

// The shop section with things that cost in-game currencies and have a limit for each day.
class DailyShopBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_shopTimer, _grid));
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowTables<Tables::PlayerShopRowRef, Tables::PlayerItemRef, Tables::Player>(
        *this, &DailyShopBehaviour::Refresh);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    _setup = StartRoutine(SetupNextFrame());
  }

 private:
  Platform::Routine SetupNextFrame() {
    co_await Platform::NextFrame();
    Setup();
  }
  void Refresh() {
    if (!_setup.IsRunning()) Setup();
  }
  void Setup() {
    Data::DataRoot& data = *Services().DataRoot();
    _shopTimer->SetTimer(data.CurrentPlayer().Get().NextDailyJobsTs());
    ShopItemSlotGridCollection::Items rows;
    for (const auto& [key, row] : data.ShopItemsSlotsCache().Data()) {
      if (row->Data().Type() == Tables::ShopType::MarketPlace) rows.push_back(row);
    }
    std::ranges::sort(rows, {}, [](const auto& row) { return row->Data().No(); });
    _grid->Setup(std::move(rows));
  }

  Platform::Handle<GenericTimerBehaviour> _shopTimer;
  Platform::Handle<ShopItemSlotGridCollection> _grid;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _setup;
};

const Platform::Registered<ShopItemSlotGridCollectionItem, DailyShopBehaviour> registered;
const Platform::Registered<ShopItemSlotGridCollection> registeredGrid("ShopItemSlotGridCollection");
const PlacedOn<DailyShopBehaviour> placed("DailyShop");

}  // namespace
}  // namespace Brannick::Ui
