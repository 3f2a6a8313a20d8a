/*
 * Plays and stops the voice lines of one fighter, who is either a hero or an enemy. The
 * constructor looks up at most one template, and each method takes a file id from it and hands
 * that to the audio manager. Attack, hit and dying sounds exist for both kinds, while the others
 * are read from heroes only and come out as 0 for an enemy.
 */
#include "model/heroes/hero_sounds.h"

#include "app/contract/audio.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_template.h"

namespace Brannick::Model {
namespace {

// Returns one of the template's sound files, or 0 if the template is null.
template <class Template, class Row>
uint64_t FileOf(const std::shared_ptr<Template>& of, uint64_t (Row::*file)() const) {
  // `file` points to a getter of the row, so one function serves every sound of both kinds of
  // template.
  return of ? (of->Data().*file)() : 0;
}

using HeroRow = Tables::StaticHeroEntity;
using EnemyRow = Tables::StaticEnemyEntity;

}  // namespace

HeroSounds::HeroSounds(const Data::DataRoot& dataRoot, uint16_t heroTemplateId,
                       uint16_t enemyTemplateId) {
  if (heroTemplateId != 0) {
    // An unknown id gives the shared empty template rather than null, so this object still counts
    // as a hero. The lookup doesn't log a miss.
    _heroTemplate = dataRoot.HeroesTemplates().GetOrDefault(heroTemplateId, false);
  } else if (enemyTemplateId != 0) {
    _enemyTemplate = dataRoot.EnemiesTemplates().GetOrDefault(enemyTemplateId, false);
  }
}

void HeroSounds::PlaySkillReadyVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(FileOf(_heroTemplate, &HeroRow::SkillReadySoundFile));
}

void HeroSounds::PlaySkillUseVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(FileOf(_heroTemplate, &HeroRow::SkillUseSoundFile));
}

void HeroSounds::PlayAttackVoiceOver(IAudioManager& audio) const {
  // The hero decides alone: if his row has no attack sound, 0 is played and no enemy is tried.
  audio.PlaySound(_heroTemplate ? FileOf(_heroTemplate, &HeroRow::AttackSoundFile)
                                : FileOf(_enemyTemplate, &EnemyRow::AttackSoundFile));
}

void HeroSounds::PlayHitVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(HitSoundFile());
}

void HeroSounds::StopHitVoiceOver(IAudioManager& audio) const {
  // A sound is stopped by its file id, so playing and stopping must get it from the same method.
  audio.StopSound(HitSoundFile());
}

void HeroSounds::PlayDyingVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(DyingSoundFile());
}

void HeroSounds::StopDyingVoiceOver(IAudioManager& audio) const {
  audio.StopSound(DyingSoundFile());
}

void HeroSounds::PlayChosenVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(FileOf(_heroTemplate, &HeroRow::ChosenSoundFile));
}

void HeroSounds::PlayHeroCardVoiceOver(IAudioManager& audio) const {
  audio.PlaySound(HeroCardSoundFile());
}

void HeroSounds::StopHeroCardVoiceOver(IAudioManager& audio) const {
  audio.StopSound(HeroCardSoundFile());
}

void HeroSounds::PlayHeroAlmostDie(IAudioManager& audio) const {
  audio.PlaySound(FileOf(_heroTemplate, &HeroRow::AlmostDieSoundFile));
}

uint64_t HeroSounds::HeroCardSoundFile() const {
  // Without a hero the result is 0, which callers outside this class must expect too.
  return FileOf(_heroTemplate, &HeroRow::HeroCardSoundFile);
}

uint64_t HeroSounds::HitSoundFile() const {
  return _heroTemplate ? FileOf(_heroTemplate, &HeroRow::HitSoundFile)
                       : FileOf(_enemyTemplate, &EnemyRow::HitSoundFile);
}

// Chooses between hero and enemy as HitSoundFile does. With neither template, FileOf gets a null
// enemy and returns 0.
uint64_t HeroSounds::DyingSoundFile() const {
  return _heroTemplate ? FileOf(_heroTemplate, &HeroRow::DyingSoundFile)
                       : FileOf(_enemyTemplate, &EnemyRow::DyingSoundFile);
}

}  // namespace Brannick::Model
