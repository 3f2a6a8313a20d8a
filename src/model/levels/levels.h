#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/static/levels.h"
#include "model/levels/level.h"

namespace Brannick::Model {

// All levels of one type, in the order of their numbers.
class Levels final {
 public:
  using Pointer = std::shared_ptr<Level>;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLevelEntity& row);

  const std::vector<Pointer>& Data() const { return _levels; }
  // Null if there is no such level.
  Pointer TryGetLevel(uint16_t levelNo) const;
  // Null if there are no levels.
  Pointer GetRandomLevel() const;

  // If there are no levels, Type returns None and Id returns 0.
  Tables::LevelType Type() const;
  int64_t Id() const;
  bool IsExpedition() const;

 private:
  friend class LevelsCache;

  void ClearLevels();

  std::vector<Pointer> _levels;
  Pointer _firstLevel;  // the first in the table, not the one with the lowest number
};

// Every level of the game. When the table changes, all objects are created again.
class LevelsCache final
    : public Data::ArrayDataCache<Tables::StaticLevels, Levels, &Tables::StaticLevelEntity::Type> {
 public:
  explicit LevelsCache(Data::DataRoot& dataRoot);

  // The next three functions return null if there is no such level or type.
  std::shared_ptr<Level> TryGetLevel(Tables::LevelType levelType, uint16_t levelNo);
  // The level with the number that the player has reached in the campaign.
  std::shared_ptr<Level> TryGetCurrentLevel(Tables::LevelType levelType);
  std::shared_ptr<Levels> GetLevelsByType(Tables::LevelType levelType) { return Find(levelType); }
  // Grouped by type.
  const std::vector<std::shared_ptr<Level>>& AllLevels();

 private:
  void RefreshCache() override;

  std::vector<std::shared_ptr<Level>> _levels;
};

}  // namespace Brannick::Model
