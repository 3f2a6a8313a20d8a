#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Model {
class OfferInstance;
}

namespace Brannick::Ui {

class MultiSwitch;
class ShowLocalizedAlertBehaviour;

using OfferPointer = std::shared_ptr<Model::OfferInstance>;

// The base class of components that show one detail on the card of an offer.
class OfferBehaviourExtension : public SceneObject {
 public:
  virtual void SetupExtension(const OfferPointer& offer) = 0;
};

// The card of an offer, at the root of its downloaded layout. A tap buys the offer, usually after a
// confirmation.
class OfferBehaviour : public SceneObject {
 public:
  virtual void Setup(const OfferPointer& offer);
  virtual void OnClick();
  const OfferPointer& OfferInstance() const { return _offerInstance; }
  void Describe(Platform::Fields& fields) override;

  // Raised after a purchase. If there are subscribers, they must show what the player got, because
  // the store then doesn't.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> OfferBoughtEvent;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> BeforeBuyEvent;

 protected:
  void CustomAwake() override;

 private:
  void ShowPrice();
  void AskForConfirmation();
  void Buy(const OfferPointer& offer);

  Platform::Handle<Platform::Label> _price;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<MultiSwitch> _isPriceInitializedSwitch;
  Platform::Handle<ShowLocalizedAlertBehaviour> _offerNotInitializedAlert;
  bool _showConfirmationPopup = true;

  // Set at run time, not by layouts.
  OfferPointer _offerInstance;
  std::string _priceOfLayout;  // the price text in the layout, shown for free offers
  bool _knowsLayout = false;
  bool _hasPrice = false;
};

}  // namespace Brannick::Ui
