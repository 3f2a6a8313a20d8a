#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "app/contract/forward.h"

namespace Brannick::Model {

class HeroTemplate;

// A hero on screens, in teams and in battles: the player's own, or an opponent's.
class IHeroInstance {
 public:
  virtual ~IHeroInstance() = default;

  // Never null. All unknown heroes share one empty template.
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
  // Whether the player owns the heroes that are needed to ascend this one.
  virtual bool CanBeAscended() const = 0;
  // Whether the hero's card marks him as a member of a team.
  virtual bool IsInUse() const = 0;
  virtual bool IsHigherQuality() const = 0;
  // Returns nullopt if the player doesn't own the hero.
  virtual std::optional<uint64_t> InstanceId() const = 0;
  virtual uint8_t Stars() const = 0;
  virtual uint32_t SacrificeExp() const = 0;
  virtual uint32_t SacrificeGold() const = 0;
  virtual bool IsMaxLevel() const = 0;
  // The position, counted from 1, or 0 if the hero isn't in the team. Returns nullopt if there is
  // no such team. `teamIndex` is counted from 0.
  virtual std::optional<uint8_t> TryGetPositionInTeam(int32_t teamIndex) const = 0;
  virtual bool IsPossibleAscendCandidate(bool includeMaxStars) const = 0;
  // Takes effect at once, and notifies the server.
  virtual void SetIsLocked(bool isLocked, ServiceLocator& services) = 0;
  virtual void SetIsInUse(bool isInUse) = 0;
  virtual bool IsRecommendedToSacrifice() const = 0;
};

}  // namespace Brannick::Model
