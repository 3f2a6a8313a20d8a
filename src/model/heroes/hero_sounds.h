#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/forward.h"

namespace Brannick::Data {
class DataRoot;
}

namespace Brannick::Model {

class EnemyTemplate;
class HeroTemplate;

// Plays the voice of a hero or an enemy. Missing sounds are skipped.
class HeroSounds final {
 public:
  // An id of 0 stands for no hero or no enemy. If both ids are given, the enemy is ignored.
  HeroSounds(const Data::DataRoot& dataRoot, uint16_t heroTemplateId, uint16_t enemyTemplateId);

  void PlaySkillReadyVoiceOver(IAudioManager& audio) const;
  void PlaySkillUseVoiceOver(IAudioManager& audio) const;
  void PlayAttackVoiceOver(IAudioManager& audio) const;
  void PlayHitVoiceOver(IAudioManager& audio) const;
  void StopHitVoiceOver(IAudioManager& audio) const;
  void PlayDyingVoiceOver(IAudioManager& audio) const;
  void StopDyingVoiceOver(IAudioManager& audio) const;
  void PlayChosenVoiceOver(IAudioManager& audio) const;
  void PlayHeroCardVoiceOver(IAudioManager& audio) const;
  void StopHeroCardVoiceOver(IAudioManager& audio) const;
  void PlayHeroAlmostDie(IAudioManager& audio) const;

  uint64_t HeroCardSoundFile() const;

 private:
  uint64_t HitSoundFile() const;
  uint64_t DyingSoundFile() const;

  std::shared_ptr<HeroTemplate> _heroTemplate;    // may be null
  std::shared_ptr<EnemyTemplate> _enemyTemplate;  // null if there is a hero
};

}  // namespace Brannick::Model
