#pragma once

#include "services/store/brannick_store.h"

namespace Brannick::Ui {

class IdleRewardsAnimationManager;

// For who buys on a page with counters: they wait from now on, and his goods fly there once he has
// seen them. Without counters he buys as everybody does.
BrannickStore::Buyer BuyerWithCounters(IdleRewardsAnimationManager* flights);

}  // namespace Brannick::Ui
