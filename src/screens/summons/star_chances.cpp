/*
 * Turns chances given as fractions into percentages with one decimal and shows each beside its
 * stars. Show drops the zeros, rounds, corrects the sum, and then fills the existing entries from
 * the front. The bonus chance has its own entry and takes no part in the sum. _activeSwitch holds
 * whether the tooltip is open, and CloseOverlay reads it.
 */
#include "screens/summons/star_chances.h"

#include <cmath>

#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<StarChancesEntry, StarChancesTooltip> registered;

}  // namespace

void StarChancesEntry::Setup(uint8_t stars, float chance) {
  _stars->Setup(stars);
  _chancesText->SetText({Services().StringFormatter()->WithSeparator(Base::ToText(chance))});
}

void StarChancesEntry::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_stars, _chancesText));
}

void StarChancesTooltip::Show(const Chances& chances, float bonusChance) {
  std::vector<std::pair<uint8_t, double>> percents;
  double sum = 0;
  for (const auto& [stars, chance] : chances) {
    if (chance == 0) continue;
    // 0.1234 becomes 123.4, then 123, then 12.3 percent. A chance of 0.0004 rounds to 0 but still
    // gets its entry.
    percents.emplace_back(stars, std::nearbyint(double{chance} * 1000) / 10);
    // Adds the rounded values, so the sum shows the error: three chances of one third give 99.9,
    // and the first becomes 33.4.
    sum += percents.back().second;
  }
  // Guards front() below. The tooltip keeps its former state in this case.
  if (percents.empty()) return;
  // The heroes with the fewest stars take the rounding error, so that the sum is 100 percent.
  percents.front().second = std::nearbyint((percents.front().second + 100 - sum) * 10) / 10;
  _activeSwitch->SetState(true);
  for (size_t i = 0; i < _entries.size(); ++i) {
    // Spare entries are hidden, and percentages beyond the number of entries aren't shown.
    _entries[i]->Object().SetActive(i < percents.size());
    if (i >= percents.size()) continue;
    _entries[i]->Setup(percents[i].first, static_cast<float>(percents[i].second));
  }
  _bonusDrawEntry->Setup(HERO_OF_THE_MONTH_STARS, bonusChance);
  _bonusDrawSwitch->SetState(bonusChance != 0);
}

void StarChancesTooltip::Close() {
  _activeSwitch->SetState(false);
}

bool StarChancesTooltip::CloseOverlay() {
  // Read before Close resets the switch, so the caller learns whether there was anything to close.
  const bool isOpen = _activeSwitch->State() > 0;
  Close();
  return isOpen;
}

void StarChancesTooltip::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_activeSwitch, _entries, _bonusDrawEntry, _bonusDrawSwitch));
  fields.Press("Close", &StarChancesTooltip::Close);
}

}  // namespace Brannick::Ui
