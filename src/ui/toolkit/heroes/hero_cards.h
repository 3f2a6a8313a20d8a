#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Model {
class EnemyTemplate;
class IHeroInstance;
}  // namespace Brannick::Model
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class GameObject;
class Label;
class Sprite;
}  // namespace Platform

// Parts of the cards of heroes, enemies and players.
namespace Brannick::Ui {

class HeroSkeletonGraphicLoader;
class MultiSwitch;
class MultiSwitchGameObjectActive;
class TextSetter;

// Shows an enemy's portrait if the enemy has one and the layout has an image for it, otherwise his
// figure.
class EnemyInstanceCard : public SceneObject {
 public:
  void Setup(std::shared_ptr<Model::EnemyTemplate> enemyTemplate);
  void Refresh();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<TextSetter> _nameLabel;
  Platform::Handle<MultiSwitch> _multiSwitchColor;
  Platform::Handle<HeroSkeletonGraphicLoader> _skeletonGraphicLoader;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _portrait;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::EnemyTemplate> _enemyTemplate;
  bool _wasSetupCalled = false;
};

enum class HeroStarState : int32_t { NotActive, BeingActivated, Active };

class HeroStar : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override;
  void SetState(HeroStarState state) const;

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _stateSwitch;
};

// Shows how many stars a hero has, as stars or, if there are many, as a number.
class HeroStars : public SceneObject {
 public:
  using HeroPointer = std::shared_ptr<Model::IHeroInstance>;
  enum class DisplayType : int32_t { None, Normal, Trainer, Quality };

  // Shows this number of stars, for a hero template without an instance.
  void Setup(int stars);
  void Setup(HeroPointer hero);
  void SetIsDuringAscension(bool isDuringAscension);
  void Refresh();

  const HeroPointer& Hero() const { return _hero; }
  void SetHero(HeroPointer hero) { _hero = std::move(hero); }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  DisplayType TypeOf(int stars) const;

  Platform::Handle<TemplateSpawnerHelper> _starsSpawner;
  Platform::Handle<Platform::Label> _starsCounter;
  Platform::Handle<MultiSwitchGameObjectActive> _displayTypeSwitch;

  // Set at run time, not by layouts.
  HeroPointer _hero;
  bool _isDuringAscension = false;
  bool _setupWithoutHeroInstance = false;
  int _starsToSpawnForHeroTemplate = 0;
};

class RarityDisplay : public ExtendedBehaviour {
 public:
  void SetRarity(int rarityLevel) const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<Platform::GameObject>> _stars;
};

// A player's picture and name. Markup in the name is shown as plain text.
class PlayerAvatarBehaviour : public SceneObject {
 public:
  // Shows the picture of the current player.
  void Setup(const std::string& playerName);
  void Setup(uint64_t avatarId) { Setup("", avatarId); }
  void Setup(const std::string& playerName, uint64_t avatarId);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  Platform::Handle<Platform::Label> _playerName;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  std::shared_ptr<Platform::Sprite> _defaultAvatar;  // if null, `_image`'s picture in the layout
  bool _setupPlayerAvatarAtStart = false;

  // Set at run time, not by layouts.
  bool _wasSetup = false;
};

}  // namespace Brannick::Ui
