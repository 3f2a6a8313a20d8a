/*
 * Applies the hero restrictions of battle events and works out the energy that has regenerated
 * since the server's last update. The restrictions come straight from the event's row. The energy
 * calculation combines the row, the player's progress, the inventory and a clock, and changes none
 * of them. BestScoreEventData adds its result to the owned items to get the amount that the player
 * can spend.
 */
#include "model/events/fight_events.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/formulas.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events_progress.h"
#include "model/heroes/hero_template.h"
#include "model/items/items_inventory.h"
#include "services/log/glog.h"

namespace Brannick::Model {

bool FightEventDataBase::IsHeroColorAllowed(Tables::HeroColor color) const {
  switch (color) {
    case Tables::HeroColor::Red:
      return Row().AllowRedHeroes();
    case Tables::HeroColor::Green:
      return Row().AllowGreenHeroes();
    case Tables::HeroColor::Blue:
      return Row().AllowBlueHeroes();
    case Tables::HeroColor::Yellow:
      return Row().AllowYellowHeroes();
    case Tables::HeroColor::Purple:
      return Row().AllowPurpleHeroes();
    // Any other value is refused, so a colour added to the enum needs its own case.
    default:
      return false;
  }
}

bool FightEventDataBase::IsHeroClassAllowed(Tables::HeroClass heroClass) const {
  switch (heroClass) {
    case Tables::HeroClass::Attacker:
      return !Row().DenyAttackerClass();
    case Tables::HeroClass::Healer:
      return !Row().DenyHealerClass();
    case Tables::HeroClass::Tank:
      return !Row().DenyTankClass();
    case Tables::HeroClass::Support:
      return !Row().DenySupportClass();
    case Tables::HeroClass::Mage:
      return !Row().DenyMageClass();
    default:
      return false;
  }
}

// The colour and the class must both be allowed. A missing hero is refused.
bool FightEventDataBase::IsBattleHeroAllowed(const IHeroInstance* heroInstance) const {
  if (!heroInstance) return false;
  const auto hero = heroInstance->Template();
  return IsHeroColorAllowed(hero->Data().Color()) && IsHeroClassAllowed(hero->Data().Class());
}

// Each slot holds either one allowed colour or one denied class, with the colours first.
std::vector<BattleEventRequirementsSlotConfig> FightEventDataBase::GetBattleRequirements() const {
  std::vector<BattleEventRequirementsSlotConfig> requirements;
  for (const Base::EnumEntry& entry : Base::kEnumEntries<Tables::HeroColor>) {
    const auto color = static_cast<Tables::HeroColor>(entry.number);
    if (IsHeroColorAllowed(color)) requirements.push_back({.Color = color});
  }
  for (const Base::EnumEntry& entry : Base::kEnumEntries<Tables::HeroClass>) {
    const auto heroClass = static_cast<Tables::HeroClass>(entry.number);
    // IsHeroClassAllowed returns false for None, which would otherwise be listed as a denied
    // class.
    if (heroClass == Tables::HeroClass::None || IsHeroClassAllowed(heroClass)) continue;
    requirements.push_back({.DenyClass = heroClass});
  }
  return requirements;
}

int64_t EventEnergyIncreaseData::SecondsToIncrease() const {
  return Tables::EventEnergyGain(_event.Row, _event.DataRoot->GameSettings()).Seconds;
}

uint8_t EventEnergyIncreaseData::IncreaseCount() const {
  return Tables::EventEnergyGain(_event.Row, _event.DataRoot->GameSettings()).Amount;
}

EventEnergyIncreaseData::Energy EventEnergyIncreaseData::Calculate(
    ITimestampProvider* clock) const {
  const auto progress = _event.Progress();
  const int64_t lastGain = progress ? progress->Data().LastEnergyGainTs() : 0;
  const int64_t period = SecondsToIncrease();
  // Without a clock or progress, no gain can be calculated. The next gain is then one period after
  // the last known one, or after 0 if there is no progress.
  if (!clock || !progress) {
    return {.LastEnergyGainTs = lastGain, .NextEnergyGainTs = lastGain + period};
  }

  const uint32_t limit = _event.Row.EnergyAtStart();
  const uint32_t owned = _event.DataRoot->CurrentPlayerItemsInventory().GetTotalItemsAmount(
      static_cast<uint16_t>(_event.Row.EnergyItemId()));
  const uint8_t step = IncreaseCount();
  // These checks also protect the arithmetic below: a step of 0 would be a divisor, and `limit -
  // owned` is unsigned and would wrap around.
  if (step == 0 || owned >= limit || lastGain < 1) return {};

  // If the clock is behind the last gain, energy is neither lost nor gained.
  const int64_t periods = std::max<int64_t>(clock->GetTimeSeconds() - lastGain, 0) / period;
  // With a limit of 10, 4 owned, a step of 2, a period of 60 and the last gain at 1000, time 1150
  // gives 2 full periods and 4 energy. The last gain moves to 1120 and the next is at 1180, so the
  // 30 seconds already waited still count.
  const int64_t increased = std::min<int64_t>(periods * step, limit - owned);
  const int64_t last = lastGain + increased / step * period;
  return {.IncreasedCount = static_cast<uint32_t>(increased),
          .LastEnergyGainTs = last,
          .NextEnergyGainTs = last + period};
}

// A player without progress starts at stage 1.
uint16_t BestScoreEventData::MaxLevelNo() const {
  const auto progress = Progress();
  return progress ? progress->Data().LevelNo() : 1;
}

uint32_t BestScoreEventData::GetTotalCurrency(ServiceLocator& services) const {
  const uint32_t items = Root().CurrentPlayerItemsInventory().GetTotalItemsAmount(
      static_cast<uint16_t>(EnergyItemId()));
  // The gain stops at the event's initial amount, but the owned items may already exceed it, so
  // the sum has no cap here.
  const uint32_t increased = EnergyIncreaseData->IncreasedCount(services.ProjectedServerTime());
  GLog::Info(Base::Format("[BestScoreEvent] Total currency - items: {0} increasedCount: {1}", items,
                          increased));
  return items + increased;
}

}  // namespace Brannick::Model
