#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "data/tables/player/rewards.h"

// What gathers in the idle chest, as players read it.
namespace Brannick::Ui {

constexpr int32_t kIdleHours = 12;  // no more are counted

int32_t IncomePerHour(float perMinute);
// How many heroes come in so many hours; none when there is no time for one.
int32_t HeroChance(uint32_t minutesPerHero, int32_t hours = kIdleHours);
// By item, now or at the next level of the campaign.
Base::OrderedMap<uint16_t, int32_t> IncomeOf(const Tables::IdleRewards& idle, bool isNextLevel);
// Since the last claim, at most what is counted.
double SecondsOfIdle(const Tables::IdleRewards& idle, double now);

}  // namespace Brannick::Ui
