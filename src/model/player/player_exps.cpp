/*
 * Maps the player's experience to a level and to the values that depend on it. RefreshCache links
 * each level to the start of the next one, and the lookups rely on these links to find the range
 * that holds the experience.
 */
#include "model/player/player_exps.h"

#include "base/format.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<PlayerExpsCache> registered;

}  // namespace

std::shared_ptr<Model::PlayerExpsLevel> PlayerExpsCache::PlayerExpsLevel(uint32_t experience) {
  for (const auto& [number, level] : Data()) {
    const uint32_t next = level->NextLevelExp();
    // The upper end is exclusive: with starts at 100 and 300, 299 is still the first level and 300
    // the second. The last level has no upper end.
    if (level->Data().Exp() <= experience && (experience < next || next == 0)) return level;
  }
  GLog::Error(Base::Format("Cannot find level for player with {0} XP", experience));
  return nullptr;
}

float PlayerExpsCache::GetPlayerLevelWithProgressRemainder(uint32_t experience) {
  if (experience == 0) return 1;
  const auto level = PlayerExpsLevel(experience);
  if (!level) return 1;
  const auto number = static_cast<float>(level->Data().Level());
  // Without this, 0 - start would wrap around below.
  if (level->NextLevelExp() == 0) return number;
  const uint32_t start = level->Data().Exp();
  // Level 2 from 100 to 300 with 150 XP gives 2 + 50 / 200 = 2.25.
  return number +
         static_cast<float>(experience - start) / static_cast<float>(level->NextLevelExp() - start);
}

int64_t PlayerExpsCache::GetEnergyLimit(uint32_t experience) {
  const auto level = experience == 0 ? nullptr : PlayerExpsLevel(experience);
  return level ? level->Data().EnergyMax() : 0;
}

uint32_t PlayerExpsCache::GetIncreaseHeroSlotsCapacityCost(uint32_t experience) {
  const auto level = PlayerExpsLevel(experience);
  return level ? level->Data().ExtendCapacityCost() : 0;
}

void PlayerExpsCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  for (const auto& [number, level] : Objects()) {
    // Only the number directly above counts, so a level before a gap is treated as the last.
    const auto* const next = Objects().Find(static_cast<uint8_t>(number + 1));
    level->_nextLevelExp = next ? (*next)->Data().Exp() : 0;
  }
}

}  // namespace Brannick::Model
