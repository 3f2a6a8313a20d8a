#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "framework/services/ports/device_purchases.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick {

// The dialog in which the device's store asks the player to pay. It is above everything else, even
// above what blocks input, and stays open if the game restarts behind it.
class StoreDialog : public SceneObject {
 public:
  using Order = Ostrel::Vantic::Ports::DevicePurchases::Order;
  using Answered = Base::Callback<void(bool isAgreed)>;

  static void Ask(const Order& order, Answered answered);

  void Buy() { Answer(true); }
  void Cancel() { Answer(false); }

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void Answer(bool isAgreed);

  Platform::Handle<Platform::GameObject> _sheet;
  Platform::Handle<Platform::Label> _product;
  Platform::Handle<Platform::Label> _price;

  // Set at run time, not by layouts.
  Answered _answered;
  double _askedAt = 0;  // in real seconds
  bool _isLeaving = false;
};

}  // namespace Brannick
