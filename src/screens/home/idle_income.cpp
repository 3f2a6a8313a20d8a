/*
 * Turns the rates in the idle table into whole hourly amounts and hero counts, and limits the idle
 * time to the range the chest can hold.
 */
#include "screens/home/idle_income.h"

#include <algorithm>
#include <cmath>

namespace Brannick::Ui {

// Halves are rounded to the nearest even number.
int32_t IncomePerHour(float perMinute) {
  return static_cast<int32_t>(std::nearbyint(perMinute * 60));
}

// With 480 minutes per hero and 12 hours, 60 / 480 * 12 gives 1.5, which becomes 2.
int32_t HeroChance(uint32_t minutesPerHero, int32_t hours) {
  if (minutesPerHero == 0) return 0;
  return static_cast<int32_t>(
      std::nearbyint(60.0F / static_cast<float>(minutesPerHero) * static_cast<float>(hours)));
}

Base::OrderedMap<uint16_t, int32_t> IncomeOf(const Tables::IdleRewards& idle, bool isNextLevel) {
  const auto items = isNextLevel ? idle.ResourceItemsId2() : idle.ResourceItemsId();
  const auto rates = isNextLevel ? idle.ResourceItemsPerMin2() : idle.ResourceItemsPerMin();
  Base::OrderedMap<uint16_t, int32_t> income;
  // The shorter list sets the count, so an item without a rate is left out.
  const auto count = std::min(std::ranges::size(items), std::ranges::size(rates));
  for (std::remove_const_t<decltype(count)> i = 0; i < count; ++i)
    income[items[i]] = IncomePerHour(rates[i]);
  return income;
}

// A clock behind the last claim gives 0; 15 hours give 43200.
double SecondsOfIdle(const Tables::IdleRewards& idle, double now) {
  return std::clamp(now - static_cast<double>(idle.LastCollectTs()), 0.0, kIdleHours * 3600.0);
}

}  // namespace Brannick::Ui
