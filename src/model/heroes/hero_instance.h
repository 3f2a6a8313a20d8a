#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "base/liveness.h"
#include "data/tables/player/inventory.h"
#include "model/heroes/hero_interface.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A hero that the player owns. All heroes of a player share one level, `Player::TeamLevel`. If a
// hero's stars don't allow this level, he has the highest level that they allow.
class HeroInstance final : public IHeroInstance,
                           public RowWrapper<HeroInstance, Tables::PlayerHeroRef>,
                           public Base::Living {
 public:
  static constexpr uint8_t HIGHER_QUALITY_STARS = 6;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerHeroRef& row);

  std::shared_ptr<HeroTemplate> Template() const override;
  uint32_t Power() const override;
  uint32_t Atk() const override { return GetAtkForLevel(Level()); }
  uint32_t Def() const override { return GetDefForLevel(Level()); }
  uint32_t Hp() const override { return GetHpForLevel(Level()); }
  uint16_t Level() const override;
  uint8_t SkillLevel() const override { return Data().SkillLevel(); }
  bool IsLocked() const override { return _isLocked; }
  bool IsMaxAscend() const override;
  bool IsMaxPromote() const override;
  bool OnMission() const override { return Data().MissionRefId() != 0; }
  bool CanBeAscended() const override;
  bool IsInUse() const override { return _isInUse; }
  bool IsHigherQuality() const override { return Stars() >= HIGHER_QUALITY_STARS; }
  std::optional<uint64_t> InstanceId() const override { return Data().Id(); }
  uint8_t Stars() const override { return Data().Stars(); }
  uint32_t SacrificeExp() const override { return Data().SacrificeExp(); }
  uint32_t SacrificeGold() const override { return Data().SacrificeGold(); }
  bool IsMaxLevel() const override;
  std::optional<uint8_t> TryGetPositionInTeam(int32_t teamIndex) const override;
  bool IsPossibleAscendCandidate(bool includeMaxStars) const override;
  void SetIsLocked(bool isLocked, ServiceLocator& services) override;
  void SetIsInUse(bool isInUse) override { _isInUse = isInUse; }
  bool IsRecommendedToSacrifice() const override;

  // Returns `level`, or the highest level that the hero's stars allow if that is lower.
  uint16_t ClampLevel(uint16_t level) const;
  // Attack, defence and health can be calculated for any level. For the power, the level is limited
  // to what the hero's stars allow.
  uint32_t GetAtkForLevel(uint16_t level) const;
  uint32_t GetDefForLevel(uint16_t level) const;
  uint32_t GetHpForLevel(uint16_t level) const;
  uint32_t GetHeroPowerForLevel(uint16_t level) const { return PowerAt(ClampLevel(level)); }

 private:
  // All that a stat depends on.
  struct Grade {
    uint32_t StatsVersion = 0;
    uint16_t Template = 0;
    uint16_t Level = 0;
    uint8_t Stars = 0;
    uint8_t SkillLevel = 0;

    bool operator==(const Grade&) const = default;
  };
  // A stat that is only calculated again if its Grade has changed.
  class CachedStat {
   public:
    template <class Generate>
    uint32_t ValidateAndGetValue(const Grade& grade, Generate generate) {
      if (!_grade || *_grade != grade) {
        _value = generate();
        _grade = grade;
      }
      return _value;
    }

   private:
    std::optional<Grade> _grade;
    uint32_t _value = 0;
  };

  Grade GradeAt(uint16_t level) const;
  uint32_t PowerAt(uint16_t level) const;
  template <class Formula>
  uint32_t Stat(CachedStat& stat, uint16_t level, Formula formula) const;

  bool _isLocked = false;
  bool _isInUse = false;
  mutable CachedStat _power;
  mutable CachedStat _attack;
  mutable CachedStat _defence;
  mutable CachedStat _health;
};

}  // namespace Brannick::Model
