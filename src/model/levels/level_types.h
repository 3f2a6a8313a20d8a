#pragma once

#include "data/root/data_cache.h"
#include "data/tables/static/levels.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// The settings that all levels of one type share.
class LevelTypeSettings final
    : public RowWrapper<LevelTypeSettings, Tables::StaticSettingsLevelTypeEntity> {};

struct LevelTypesCache final
    : Data::ArrayDataCache<Tables::StaticSettingsLevelTypes, LevelTypeSettings,
                           &Tables::StaticSettingsLevelTypeEntity::Type> {
  explicit LevelTypesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Model
