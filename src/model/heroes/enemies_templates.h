/*
 * Wraps the static rows of enemies as templates and caches them by the row's Id, so that callers
 * share one object per enemy and needn't check for null when they use GetOrDefault.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/static/enemies.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class EnemyTemplate final : public RowWrapper<EnemyTemplate, Tables::StaticEnemyEntity> {
 public:
  // May contain 0 for a missing sound, unlike the list of HeroTemplate, which leaves zeros out.
  std::vector<uint64_t> GetAllSoundFiles() const {
    return {Data().AttackSoundFile(), Data().DyingSoundFile(), Data().HitSoundFile()};
  }
};

class EnemiesTemplatesCache final
    : public Data::ArrayDataCache<Tables::StaticEnemies, EnemyTemplate,
                                  &Tables::StaticEnemyEntity::Id> {
 public:
  explicit EnemiesTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown enemies share one empty template.
  std::shared_ptr<EnemyTemplate> GetOrDefault(uint16_t enemyTemplateId, bool logWhenNotFound);
};

}  // namespace Brannick::Model
