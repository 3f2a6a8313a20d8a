/*
 * Plays a hero's card sound in time with its animation, builds a hero's sound set on demand and
 * shows the icon of a hero class. For the card sound, `SkeletonLoaded` subscribes to the
 * animation's events, and each event then passes through `PlaySound`, which checks the hero, the
 * switch and the event name. The loader keeps only an id until somebody asks for the sounds.
 */
#include "ui/toolkit/heroes/hero_sounds_behaviours.h"

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_template.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroAdditionalSounds, HeroSoundsLoader, HeroClassImageLoader> registered;

IAudioManager* FindAudio() {
  return SceneObject::Services().AudioManager();
}

}  // namespace

// Subscribes only once, since `Events` also reports the events of every later figure.
void HeroAdditionalSounds::SkeletonLoaded() {
  // The flag is set only if there is a skeleton, so a call that comes too early doesn't block a
  // later one.
  if (!_skeleton || std::exchange(_isListening, true)) return;
  _skeleton->Events().Add({this, &HeroAdditionalSounds::PlaySound});
}

void HeroAdditionalSounds::PlaySound(const Platform::SkeletonEvent& mark) const {
  auto* const audio = FindAudio();
  if (_hero && _isEnabled && audio && mark.Name == EventName) {
    audio->PlaySound(_hero->Data().HeroCardSfx());
  }
}

void HeroAdditionalSounds::SetEnabled(bool play) {
  _isEnabled = play;
  auto* const audio = FindAudio();
  // The flag only holds back later events, so a sound that is already playing has to be stopped
  // here.
  if (!play && _hero && audio) audio->StopSound(_hero->Data().HeroCardSfx());
}

void HeroAdditionalSounds::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_skeleton));
}

void HeroSoundsLoader::Load(uint16_t heroId) {
  _heroId = heroId;
  // Ends the life of the old sounds, so references from earlier calls of `Sounds` must not be used
  // after this.
  _sounds.reset();
}

const Model::HeroSounds& HeroSoundsLoader::Sounds() {
  if (!_sounds) _sounds.emplace(*Services().DataRoot(), _heroId, 0);
  return *_sounds;
}

void HeroSoundsLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_heroId));
}

void HeroSoundsConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(SkillReady, SkillUse, Attack, Hit, Dying, Chosen, HeroCard, AlmostDie));
}

void HeroClassImageLoader::CustomStart() {
  SceneObject::CustomStart();
  const auto& services = Services();
  const auto name = services.DataRoot()->HeroesClassesNamesCache().Find(_heroClass);
  // A class without an entry in the cache leaves the image as it is.
  if (name) _classImage->LoadAssetAsync(*services.AssetsLoader(), name->Data().IconFile());
}

void HeroClassImageLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_classImage));
  fields(FIELDS(_heroClass));
}

}  // namespace Brannick::Ui
