#include "services/store/store_dialog.h"

#include <utility>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/static/offers.h"
#include "model/offers/offer_name.h"
#include "platform/animation/tween_animation.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input.h"
#include "platform/ui/label.h"

namespace Brannick {
namespace {

const Platform::Registered<StoreDialog> registered;

// Returns the name of the offer, since several offers share a product and the player doesn't know
// the product's name.
std::string NameOf(const StoreDialog::Order& order) {
  const auto* const services = SceneObject::ServiceLocator();
  const auto subId = Base::ParseWhole<uint32_t>(order.Payload);
  if (services && subId) {
    for (const auto& offer : services->DataRoot()->StaticOffers().Collection()) {
      if (offer.SubId() == *subId) {
        return Model::OfferName(*services->DataRoot(), offer);
      }
    }
  }
  return order.Product.LocalizedTitle;
}

IInputBlocker* Blocker() {
  const auto* const services = SceneObject::ServiceLocator();
  auto* const panels = services ? services->PanelsManager() : nullptr;
  return panels ? panels->InputBlocker() : nullptr;
}

}  // namespace

void StoreDialog::Ask(const Order& order, Answered answered) {
  auto& dialog = *Platform::ReadTemplate("UI/StoreDialog").Get<StoreDialog>();
  dialog._product->SetText(NameOf(order));
  dialog._price->SetText(order.Product.LocalizedPriceText);
  dialog._answered = std::move(answered);
  dialog._askedAt = Platform::Runtime::Current().Time().UnscaledTime;
  if (auto* const blocker = Blocker())
    blocker->Block(InputBlockReason::WaitingForAnimation, dialog);
}

void StoreDialog::OnUpdate() {
  if (_answered) {
    if (Platform::Input::Current().WasBackPressed()) Cancel();
  } else if (const auto* const blocker = Blocker(); !blocker || !blocker->IsBlocking()) {
    if (!std::exchange(_isLeaving, true)) StartRoutine(Platform::PlayBackwardsAndDestroy(Object()));
  }
}

// Only the first answer counts. The dark background stays until the purchase has ended. Otherwise
// the goods would briefly look as if they were still for sale.
void StoreDialog::Answer(bool isAgreed) {
  constexpr double kSecondsToSee = 0.5;  // ignores accidental taps when the dialog opens
  if (Platform::Runtime::Current().Time().UnscaledTime < _askedAt + kSecondsToSee) return;
  const Answered answered = std::exchange(_answered, {});
  if (!answered) return;
  StartRoutine(Platform::PlayBackwardsAndDestroy(*_sheet));
  Object().Get<Platform::Canvas>()->SetSortingOrder(0);  // below the message that the store is busy
  if (auto* const blocker = Blocker()) blocker->Unblock(*this);
  answered(isAgreed);
}

void StoreDialog::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_sheet, _product, _price));
  fields.Press("Buy", &StoreDialog::Buy);
  fields.Press("Cancel", &StoreDialog::Cancel);
}

}  // namespace Brannick
