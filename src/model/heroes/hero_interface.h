#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "app/contract/forward.h"

namespace Brannick::Model {

class HeroTemplate;

// A hero as screens, teams and battles see it: the player's own, or an opponent's.
class IHeroInstance {
 public:
  virtual ~IHeroInstance() = default;

  // Never null: an unknown hero has an empty template, which all of them share.
  virtual std::shared_ptr<HeroTemplate> Template() const = 0;
  virtual uint32_t Power() const = 0;
  virtual uint32_t Atk() const = 0;
  virtual uint32_t Def() const = 0;
  virtual uint32_t Hp() const = 0;
  virtual uint16_t Level() const = 0;
  virtual uint8_t SkillLevel() const = 0;
  virtual bool IsLocked() const = 0;
  virtual bool IsMaxAscend() const = 0;
  virtual bool IsMaxPromote() const = 0;
  virtual bool OnMission() const = 0;
  // Whether the player has the heroes that it takes.
  virtual bool CanBeAscended() const = 0;
  // Whether it stands in the team that is being shown.
  virtual bool IsInUse() const = 0;
  virtual bool IsHigherQuality() const = 0;
  // Nothing for a hero that the player doesn't own.
  virtual std::optional<uint64_t> InstanceId() const = 0;
  virtual uint8_t Stars() const = 0;
  virtual uint32_t SacrificeExp() const = 0;
  virtual uint32_t SacrificeGold() const = 0;
  virtual bool IsMaxLevel() const = 0;
  // From 1, or 0 outside the team; nothing when there is no such team. Teams count from 0.
  virtual std::optional<uint8_t> TryGetPositionInTeam(int32_t teamIndex) const = 0;
  virtual bool IsPossibleAscendCandidate(bool includeMaxStars) const = 0;
  // Holds at once; the server is told.
  virtual void SetIsLocked(bool isLocked, ServiceLocator& services) = 0;
  virtual void SetIsInUse(bool isInUse) = 0;
  virtual bool IsRecommendedToSacrifice() const = 0;
};

}  // namespace Brannick::Model
