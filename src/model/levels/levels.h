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
  // Null when there is none.
  Pointer TryGetLevel(uint16_t levelNo) const;
  // Null when there is no level at all.
  Pointer GetRandomLevel() const;

  // Without a level, no type and 0.
  Tables::LevelType Type() const;
  int64_t Id() const;
  bool IsExpedition() const;

 private:
  friend class LevelsCache;

  void ClearLevels();

  std::vector<Pointer> _levels;
  Pointer _firstLevel;  // the first that came, not the one of the lowest number
};

// Every level of the game. When the table changes, all are made anew.
class LevelsCache final
    : public Data::ArrayDataCache<Tables::StaticLevels, Levels, &Tables::StaticLevelEntity::Type> {
 public:
  explicit LevelsCache(Data::DataRoot& dataRoot);

  // Each is null when there is none.
  std::shared_ptr<Level> TryGetLevel(Tables::LevelType levelType, uint16_t levelNo);
  // The level with the number that the player has reached in the campaign.
  std::shared_ptr<Level> TryGetCurrentLevel(Tables::LevelType levelType);
  std::shared_ptr<Levels> GetLevelsByType(Tables::LevelType levelType) { return Find(levelType); }
  // Type by type.
  const std::vector<std::shared_ptr<Level>>& AllLevels();

 private:
  void RefreshCache() override;

  std::vector<std::shared_ptr<Level>> _levels;
};

}  // namespace Brannick::Model
