#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "data/tables/player/rewards.h"

// Calculates the contents of the idle chest in the units that players see.
namespace Brannick::Ui {

constexpr int32_t kIdleHours = 12;  // after this time, the chest is full

int32_t IncomePerHour(float perMinute);
// Returns how many heroes the chest gives in this number of hours. If `minutesPerHero` is 0, the
// chest gives no heroes.
int32_t HeroChance(uint32_t minutesPerHero, int32_t hours = kIdleHours);
// Returns the hourly income by item, for the current or the next campaign level.
Base::OrderedMap<uint16_t, int32_t> IncomeOf(const Tables::IdleRewards& idle, bool isNextLevel);
// Returns the time since the last claim, but no more than kIdleHours.
double SecondsOfIdle(const Tables::IdleRewards& idle, double now);

}  // namespace Brannick::Ui
