#include "model/levels/level_tiers.h"

#include <optional>

#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "model/texts/localization.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<LevelTiersCache> registered;

}  // namespace

std::string LevelTier::Description() const {
  return TranslatedText(Root(), Data().TranslatedDescription(), Data().Description());
}

std::string LevelTier::GetFormattedLevel() const {
  std::optional<int32_t> first;
  for (const auto& level : Root().Levels().AllLevels()) {
    if (level->Data().TierId() != Data().Id()) continue;
    if (!first || level->LevelNo() < *first) first = level->LevelNo();
  }
  const int32_t number = first.value_or(0);
  const auto lastTier = Root().LevelTiersCache().GetLastTier();
  const bool isLast = lastTier && lastTier->Data().Id() == Data().Id();
  return isLast ? ">" + std::to_string(number - 1) : std::to_string(number);
}

std::shared_ptr<LevelTier> LevelTiersCache::GetCurrentTier() {
  const auto level = _dataRoot.Levels().TryGetCurrentLevel(Tables::LevelType::Campaign);
  return level ? level->Tier() : nullptr;
}

std::shared_ptr<LevelTier> LevelTiersCache::GetNextTier() {
  const auto current = GetCurrentTier();
  std::shared_ptr<LevelTier> next;
  if (!current) return next;
  for (const auto& [id, tier] : Data()) {
    const uint8_t number = tier->Data().No();
    if (number > current->Data().No() && (!next || number < next->Data().No())) next = tier;
  }
  return next;
}

std::shared_ptr<LevelTier> LevelTiersCache::GetLastTier() {
  std::shared_ptr<LevelTier> last;
  for (const auto& [id, tier] : Data()) {
    if (!last || tier->Data().No() > last->Data().No()) last = tier;
  }
  return last;
}

}  // namespace Brannick::Model
