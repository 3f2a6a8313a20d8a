#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/formulas.h"
#include "data/tables/static/heroes.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

enum class SkillSpeed : int32_t { VerySlow, Slow, Average, Fast, VeryFast };
constexpr auto EnumNames(SkillSpeed) {
  using enum SkillSpeed;
  return std::to_array<Base::EnumEntry>({{VerySlow, "VerySlow"},
                                         {Slow, "Slow"},
                                         {Average, "Average"},
                                         {Fast, "Fast"},
                                         {VeryFast, "VeryFast"}});
}

// Returns how fast a skill charges if it needs this much mana.
SkillSpeed SkillSpeedOf(uint32_t mana, const Tables::GameSettings& settings);

struct HeroStats {
  uint32_t Power = 0;
  uint32_t Attack = 0;
  uint32_t Defence = 0;
  uint32_t Health = 0;
  uint32_t MaxLevel = 0;

  bool operator==(const HeroStats&) const = default;
};

// One of the game's heroes.
class HeroTemplate final : public RowWrapper<HeroTemplate, Tables::StaticHeroEntity> {
 public:
  std::string Name() const;
  std::string Title() const;
  // How fast the hero's skill charges.
  Model::SkillSpeed SkillSpeed() const;
  // The stats that the hero would have, for previews.
  HeroStats TryGetHeroStats(Tables::HeroGrade grade, uint8_t skillLevel) const;
  std::vector<uint64_t> GetAllSoundFiles() const;
};

class HeroesTemplatesCache final : public Data::ArrayDataCache<Tables::StaticHeroes, HeroTemplate,
                                                               &Tables::StaticHeroEntity::Id> {
 public:
  explicit HeroesTemplatesCache(Data::DataRoot& dataRoot);

  // Never null. All unknown heroes share one empty template.
  std::shared_ptr<HeroTemplate> GetOrDefault(uint16_t templateId, bool logWhenNotFound);

  // Increases whenever the stats of heroes may have changed.
  uint32_t StatsVersion() const { return _statsVersion; }

 private:
  void OnCacheInvalidated() override { ++_statsVersion; }

  uint32_t _statsVersion = 0;
};

}  // namespace Brannick::Model
