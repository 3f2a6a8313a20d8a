#pragma once

#include <cstdint>

#include "data/root/data_cache.h"
#include "data/tables/static/missions.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// The rewards for one daily login. The player can claim one bonus each day, in the order of their
// numbers.
class DailyBonus final : public RowWrapper<DailyBonus, Tables::StaticDailyBonusEntity> {};

inline int32_t NumberOfDailyBonus(const Tables::StaticDailyBonusEntity& row) {
  return row.BonusNo();
}

struct DailyBonusesCache final
    : Data::ArrayDataCache<Tables::StaticDailyBonuses, DailyBonus, NumberOfDailyBonus> {
  explicit DailyBonusesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Model
