#pragma once

#include <string>
#include <utility>

#include "battle/setup/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/static/skills.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Setup {

// How a status is shown on a combatant.
class BattleStatus final
    : public Model::RowWrapper<BattleStatus, Tables::StaticBattleStatusSettingEntity> {
 public:
  // The key consists of the property that the status changes, and whether the status is a buff or a
  // debuff.
  static auto KeyOf(const Tables::StaticBattleStatusSettingEntity& status) {
    return std::pair(status.StatusChangeHeroPropertyType(), status.StatusType());
  }

  std::string Description() const;
};

struct BattleStatusesCache final
    : Data::ArrayDataCache<Tables::StaticBattleStatusSettings, BattleStatus, &BattleStatus::KeyOf> {
  explicit BattleStatusesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

// The sound of one step of a combo.
class BattleComboSettings final
    : public Model::RowWrapper<BattleComboSettings, Tables::StaticBattleComboSettingEntity> {};

struct BattleCombosCache final
    : Data::ArrayDataCache<Tables::StaticBattleComboSettings, BattleComboSettings,
                           &Tables::StaticBattleComboSettingEntity::ComboId> {
  explicit BattleCombosCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Setup
