#include "data/tables/battle_fee.h"

#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/levels.h"

namespace Brannick::Tables {

BattleFee FeeOf(const StaticLevelEntity& level, const StaticEventEntity* event,
                const GameSettings& settings) {
  if (level.Type() == LevelType::PvP) {
    return {settings.PvPCurrencyItemId(), settings.PvPBattleCost()};
  }
  if (!event) return {settings.ItemEnergyId(), level.EnergyCost()};
  if (event->EnergyItemId() == 0) return {};
  return {static_cast<std::uint16_t>(event->EnergyItemId()),
          event->Type() == EventType::BestScore ? level.EnergyCost() : std::uint8_t{1}};
}

}  // namespace Brannick::Tables
