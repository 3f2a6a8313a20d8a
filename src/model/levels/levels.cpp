#include "model/levels/levels.h"

#include <algorithm>

#include "data/tables/static/items.h"
#include "model/player/current_player.h"
#include "platform/device/host.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<LevelsCache> registered;

uint16_t NumberOf(const std::shared_ptr<Level>& level) {
  return level->LevelNo();
}

}  // namespace

void Levels::UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLevelEntity& row) {
  Pointer level = TryGetLevel(row.No());
  const bool isNew = !level;
  if (isNew) level = std::make_shared<Level>();
  level->UpdateData(dataRoot, row);
  if (!isNew) return;
  if (!_firstLevel) _firstLevel = level;
  _levels.insert(std::ranges::upper_bound(_levels, row.No(), {}, NumberOf), level);
}

void Levels::ClearLevels() {
  _levels.clear();
  _firstLevel = nullptr;
}

Levels::Pointer Levels::TryGetLevel(uint16_t levelNo) const {
  const auto found = std::ranges::lower_bound(_levels, levelNo, {}, NumberOf);
  return found != _levels.end() && NumberOf(*found) == levelNo ? *found : nullptr;
}

Levels::Pointer Levels::GetRandomLevel() const {
  if (_levels.empty()) return nullptr;
  return _levels[static_cast<size_t>(
      Platform::Host::Current().Random().Range(0, static_cast<int>(_levels.size())))];
}

Tables::LevelType Levels::Type() const {
  return _firstLevel ? _firstLevel->Type() : Tables::LevelType::None;
}

int64_t Levels::Id() const {
  return _firstLevel ? _firstLevel->LevelNo() + static_cast<int64_t>(Type()) : 0;
}

bool Levels::IsExpedition() const {
  return Type() >= Tables::LevelType::ExpeditionElixir &&
         Type() <= Tables::LevelType::ExpeditionHeroShards;
}

LevelsCache::LevelsCache(Data::DataRoot& dataRoot)
    : ArrayDataCache(dataRoot, {Tables::StaticLoots::TypeName}) {}

std::shared_ptr<Level> LevelsCache::TryGetLevel(Tables::LevelType levelType, uint16_t levelNo) {
  const auto levels = GetLevelsByType(levelType);
  return levels ? levels->TryGetLevel(levelNo) : nullptr;
}

std::shared_ptr<Level> LevelsCache::TryGetCurrentLevel(Tables::LevelType levelType) {
  return TryGetLevel(levelType, _dataRoot.CurrentPlayer().Get().NoCampaign());
}

const std::vector<std::shared_ptr<Level>>& LevelsCache::AllLevels() {
  UpdateCacheIfNecessary();
  return _levels;
}

void LevelsCache::RefreshCache() {
  for (const auto& [type, levels] : Objects())
    levels->ClearLevels();
  ArrayDataCache::RefreshCache();
  _levels.clear();
  for (const auto& [type, levels] : Objects())
    _levels.insert(_levels.end(), levels->Data().begin(), levels->Data().end());
}

}  // namespace Brannick::Model
