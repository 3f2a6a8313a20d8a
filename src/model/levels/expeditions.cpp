/*
 * Builds the list of expedition cards from the tables of active and future expeditions, with
 * levels and display settings joined in by type. Both public methods go through the same lazily
 * refreshed list.
 */
#include "model/levels/expeditions.h"

#include <algorithm>

#include "data/tables/player/level_progress.h"
#include "model/levels/level_types.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ExpeditionsCache> registered;

}  // namespace

// FutureExpeditions isn't among the tables that invalidate the cache, because it arrives together
// with ActiveExpeditions.
ExpeditionsCache::ExpeditionsCache(Data::DataRoot& dataRoot)
    : DataCache(dataRoot, Tables::ActiveExpeditions::TypeName,
                {Tables::StaticLevels::TypeName, Tables::StaticSettingsLevelTypes::TypeName}) {}

// The reference leads to the cache's own vector. A refresh clears and refills it, so don't keep
// iterators or references to its elements.
const std::vector<ExpeditionCardSlot>& ExpeditionsCache::GetExpeditions() {
  UpdateCacheIfNecessary();
  return _expeditions;
}

bool ExpeditionsCache::IsExpeditionActive(Tables::LevelType levelType) {
  const auto& all = GetExpeditions();
  // Finds the first card of the type. Active ones are added first, so a type that is in both
  // tables counts as active.
  const auto found = std::ranges::find(all, levelType, &ExpeditionCardSlot::Type);
  return found != all.end() && found->IsActive;
}

void ExpeditionsCache::RefreshCache() {
  _expeditions.clear();
  for (const Tables::LevelType type : _dataRoot.ActiveExpeditions().Types())
    AddExpedition(type, true);
  for (const Tables::LevelType type : _dataRoot.FutureExpeditions().Types())
    AddExpedition(type, false);
}

void ExpeditionsCache::AddExpedition(Tables::LevelType type, bool isActive) {
  const auto levels = _dataRoot.Levels().GetLevelsByType(type);
  // A type without levels gets no card.
  if (!levels || levels->Data().empty()) return;
  const auto found = _dataRoot.LevelTypesCache().Find(type);
  // Without settings for the type, the card is still added, with the values of a default row.
  const auto settings = found ? found->Data() : Tables::StaticSettingsLevelTypeEntity();
  _expeditions.push_back({.Levels = levels,
                          .Type = levels->Type(),
                          .Id = static_cast<uint64_t>(levels->Id()),
                          .Title = settings.Name().value_or(""),
                          .TitleTranslated = settings.TranslatedName(),
                          .IconId = settings.IconFile(),
                          .BackgroundId = settings.BackgroundFile(),
                          .IsActive = isActive});
}

}  // namespace Brannick::Model
