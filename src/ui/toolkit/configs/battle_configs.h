#pragma once

#include <memory>
#include <string>

#include "app/contract/extended_behaviour.h"

namespace Platform {
class Sprite;
}
namespace Brannick::Data {
class DataRoot;
class DataUpdatedEventArgs;
}  // namespace Brannick::Data
namespace Brannick::Tables {
class GameSettings;
}

// Settings for the look and sound of battles, except for settings that are in tables. These
// components are in the loading scene.
namespace Brannick::Ui {

// The speeds of a battle's animations, as factors, and some of its pauses in seconds. If a pause is
// negative, the battle keeps its usual timing. The server's settings replace all these values, once
// in each run of the game.
class BattleSpeedConfig : public ExtendedBehaviour {
 public:
  void SubscribeToDataRoot(Data::DataRoot& dataRoot);
  void Override(const Tables::GameSettings& settings);

  // A speed of 0 or less counts as 1, so that no animation stands still.
#define SPEED(Name, _field)         \
 public:                            \
  float Name() const {              \
    return _field > 0 ? _field : 1; \
  }                                 \
                                    \
 private:                           \
  float _field = 1
#define DELAY(Name, _field) \
 public:                    \
  float Name() const {      \
    return _field;          \
  }                         \
                            \
 private:                   \
  float _field = -1

  SPEED(BattleMergeGridItemsAnimationSpeed, _battleMergeGridItemsAnimationSpeed);
  SPEED(BattleAttackGridProjectileSpeed, _battleAttackGridProjectileSpeed);
  SPEED(BattleDestroyGridItemsAnimationsSpeed, _battleDestroyGridItemsAnimationsSpeed);
  SPEED(BattleEnemyHitAnimationSpeed, _battleEnemyHitAnimationSpeed);
  SPEED(BattleEnemyAttackAnimationSpeed, _battleEnemyAttackAnimationSpeed);
  SPEED(BattleSkillsAnimationsSpeed, _battleSkillsAnimationsSpeed);
  SPEED(BattleGridGravitySpeed, _battleGridGravitySpeed);
  DELAY(DelayEnemyDeath, _delayEnemyDeath);
  DELAY(DelayNextEnemyAttack, _delayNextEnemyAttack);
  DELAY(DelayNextUserAction, _delayNextUserAction);
#undef SPEED
#undef DELAY

 public:
  void Describe(Platform::Fields& fields) override;

 private:
  void OnDataUpdated();

  bool _canUpdate = true;
  Data::DataRoot* _dataRoot = nullptr;
};

class AdditionalBattleConfig : public ExtendedBehaviour {
 public:
  bool ShowHeroModelDuringSkillEffect() const { return _showHeroModelDuringSkillEffect; }
  void Describe(Platform::Fields& fields) override;

 private:
  bool _showHeroModelDuringSkillEffect = false;
};

// The default icon and sounds, for skills without their own.
class DefaultSkillIconAndSoundConfig : public ExtendedBehaviour {
 public:
  const std::shared_ptr<Platform::Sprite>& DefaultSkillIcon() const { return _defaultSkillIcon; }
  const std::string& DefaultSkillSound() const { return _defaultSkillSound; }
  const std::string& DefaultSkillEffectCaster() const { return _defaultSkillEffectCasterSound; }
  const std::string& DefaultSkillEffectProjectileSound() const {
    return _defaultSkillEffectProjectileSound;
  }
  const std::string& DefaultSkillEffectTargetSound() const {
    return _defaultSkillEffectTargetSound;
  }
  void Describe(Platform::Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _defaultSkillIcon;
  std::string _defaultSkillSound;
  std::string _defaultSkillEffectCasterSound;
  std::string _defaultSkillEffectProjectileSound;
  std::string _defaultSkillEffectTargetSound;
};

// The default icon and descriptions, for statuses without their own.
class DefaultStatusIconAndDescriptionConfig : public ExtendedBehaviour {
 public:
  const std::shared_ptr<Platform::Sprite>& DefaultStatusIcon() const { return _defaultStatusIcon; }
  const std::string& DefaultStatusDescription() const { return _defaultStatusDescription; }
  const std::string& DefaultUndispellableStatusDescription() const {
    return _defaultUndispellableStatusDescription;
  }
  void Describe(Platform::Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _defaultStatusIcon;
  std::string _defaultStatusDescription;
  std::string _defaultUndispellableStatusDescription;
};

}  // namespace Brannick::Ui
