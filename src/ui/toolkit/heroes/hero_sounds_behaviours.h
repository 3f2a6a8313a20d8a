#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "app/contract/scene_object.h"
#include "data/tables/static/enumerations.h"
#include "model/heroes/hero_sounds.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class SkeletonGraphic;
struct SkeletonEvent;
}  // namespace Platform

namespace Brannick::Ui {

// Plays the sound that belongs to a hero's card when the hero's animation raises the event
// `EventName`.
class HeroAdditionalSounds : public SceneObject {
 public:
  static constexpr std::string_view EventName = "HeroSfx";

  void Init(std::shared_ptr<Model::HeroTemplate> hero) { _hero = std::move(hero); }
  void SkeletonLoaded();
  // Sounds are off at first.
  void SetEnabled(bool play);

  void Describe(Platform::Fields& fields) override;

 private:
  void PlaySound(const Platform::SkeletonEvent& mark) const;

  Platform::Handle<Platform::SkeletonGraphic> _skeleton;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::HeroTemplate> _hero;
  bool _isEnabled = false;
  bool _isListening = false;
};

// Provides the sounds of one hero.
class HeroSoundsLoader : public SceneObject {
 public:
  void Load(uint16_t heroId);
  const Model::HeroSounds& Sounds();

  void Describe(Platform::Fields& fields) override;

 private:
  uint16_t _heroId = 0;

  // Set at run time, not by layouts.
  std::optional<Model::HeroSounds> _sounds;
};

// The names of a hero's sounds.
struct HeroSoundsConfig {
  std::string SkillReady;
  std::string SkillUse;
  std::string Attack;
  std::string Hit;
  std::string Dying;
  std::string Chosen;
  std::string HeroCard;
  std::string AlmostDie;

  void Describe(Platform::Fields& fields);
};

// Shows the icon of a class of heroes.
class HeroClassImageLoader : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
  Tables::HeroClass _heroClass = Tables::HeroClass::None;
};

}  // namespace Brannick::Ui
