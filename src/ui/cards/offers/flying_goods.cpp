#include "ui/cards/offers/flying_goods.h"

#include "ui/cards/flights/idle_rewards_animation_manager.h"

namespace Brannick::Ui {

BrannickStore::Buyer BuyerWithCounters(IdleRewardsAnimationManager* manager) {
  if (!manager) return {};
  const Platform::Handle flights = manager;
  flights->HoldCounters();
  BrannickStore::Buyer buyer;
  buyer.OnCollected = {
      manager, [flights](bool hasSeenGoods) {
        if (!hasSeenGoods) return flights->ReleaseCounters();
        flights->CreateAnimation({flights.Get(), &IdleRewardsAnimationManager::ReleaseCounters});
      }};
  buyer.OnEnded = [flights](PurchaseEnd end) {
    if (end != PurchaseEnd::Bought && flights) flights->ReleaseCounters();
  };
  return buyer;
}

}  // namespace Brannick::Ui
