#pragma once

#include <optional>

#include "battle/engine/core/element_color.h"
#include "battle/setup/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/static/skills.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Setup {

// An effect that skills can have. The skill determines its strength and targets.
class SkillEffect final : public Model::RowWrapper<SkillEffect, Tables::StaticSkillEffectEntity> {
 public:
  bool IsOffensive() const { return Data().IsOffensive(); }
  bool CantBeDispelled() const { return !Data().IsDispellable(); }
  // Returns nullopt if the effect is about all colours.
  std::optional<Battle::ElementColor> ElementColor() const;
};

struct SkillsEffectsCache final : Data::ArrayDataCache<Tables::StaticSkillEffects, SkillEffect,
                                                       &Tables::StaticSkillEffectEntity::ID> {
  explicit SkillsEffectsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Setup
