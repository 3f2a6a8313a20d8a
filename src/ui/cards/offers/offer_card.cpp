#include "ui/cards/offers/offer_card.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/actions/offer_actions.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/offers/offers_data_collector.h"
#include "model/player/current_player_services.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/store/brannick_store.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OfferBehaviourExtension, OfferBehaviour> registered;

}  // namespace

void OfferBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto showAgain = [this](const Ostrel::Core::EventArgs&) {
    Setup(OfferPointer(_offerInstance));
  };
  Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak({this, showAgain});
}

void OfferBehaviour::Setup(const OfferPointer& offer) {
  if (!std::exchange(_knowsLayout, true) && _price) _priceOfLayout = _price->Text();
  _offerInstance = offer;
  if (!offer) return;
  if (_label) {
    const auto row = offer->Template();
    _label->SetText(Model::TranslatedText(*Services().DataRoot(), row->Data().TranslatedText(),
                                          row->Data().Text()));
  }
  ShowPrice();
  for (auto* const extension : Object().GetAll<OfferBehaviourExtension>())
    extension->SetupExtension(offer);
}

void OfferBehaviour::ShowPrice() {
  if (!_offerInstance) return;
  std::optional<std::string> price;
  if (_offerInstance->IsFree()) {
    price = _priceOfLayout;
  } else if (auto* const store = Services().Store()) {
    price = store->PriceOf(_offerInstance->Template()->Data().ProductId().value_or(""));
    if (!price) {
      store->InitializedEvent.SubscribeOnceAsWeak(
          {this, [this](const Ostrel::Core::EventArgs&) { ShowPrice(); }});
    }
  }
  _hasPrice = price.has_value();
  if (_price) _price->SetText(price.value_or(""));
  // The price of a free offer is a translated text. Refresh it in case the language has changed.
  auto* const translated = _price ? _price->Object().Get<TextSetter>() : nullptr;
  if (translated && _offerInstance->IsFree()) translated->Refresh();
  if (_isPriceInitializedSwitch) _isPriceInitializedSwitch->SetState(_hasPrice);
}

void OfferBehaviour::OnClick() {
  if (!_offerInstance) return;
  if (!_hasPrice) {
    if (_offerNotInitializedAlert) _offerNotInitializedAlert->ShowAlert();
    return;
  }
  if (!_offerInstance->CanBeBought()) return;
  if (auto* const collector = Services().OffersDataCollector()) {
    collector->MarkOfferAsClicked(*_offerInstance);
  }
  _showConfirmationPopup ? AskForConfirmation() : Buy(_offerInstance);
}

void OfferBehaviour::AskForConfirmation() {
  PurchaseConfirmationConfig question;
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Green;
  question.LeftButtonText = Services().Localization()->Translate("B_CANCEL");
  question.Text = _offerInstance->Template()->Data().Label();
  question.PriceTag = _price ? _price->Text() : "";
  question.OfferInstance = _offerInstance;
  // The callback keeps the offer, because the card may show another one by the time the player
  // answers.
  question.ResultCallback =
      ConfirmationPopup::IfRight({this, [this, offer = _offerInstance] { Buy(offer); }});
  Open(std::move(question));
}

void OfferBehaviour::Buy(const OfferPointer& offer) {
  if (!offer->CanBeBought()) return;
  // The offer may have expired while the player was deciding.
  if (offer->IsExpired(Services().ProjectedServerTime())) return Toast("R_OFFER_OVER");
  BeforeBuyEvent.Invoke({});
  Base::Callback<void()> onBought;
  if (OfferBoughtEvent.HasSubscribers()) onBought = {this, [this] { OfferBoughtEvent.Invoke({}); }};
  Services().Store()->Buy(offer.get(), std::move(onBought));
}

void OfferBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_label, _price, _isPriceInitializedSwitch, _offerNotInitializedAlert,
                _showConfirmationPopup));
  fields.Press("OnClick", &OfferBehaviour::OnClick);
}

}  // namespace Brannick::Ui
