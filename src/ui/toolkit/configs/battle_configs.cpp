/*
 * Holds battle settings and defaults that are filled through Describe. For the speeds and pauses,
 * SubscribeToDataRoot stores the data root and follows the game settings table, and the first
 * update after that copies the table's values over the present ones through Override. The other
 * three configs only hand out what their fields contain.
 */
#include "ui/toolkit/configs/battle_configs.h"

#include "data/root/data_root.h"
#include "data/root/follow_tables.h"
#include "data/tables/static/game_settings.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BattleSpeedConfig, AdditionalBattleConfig,
                           DefaultSkillIconAndSoundConfig, DefaultStatusIconAndDescriptionConfig>
    registered;

}  // namespace

void BattleSpeedConfig::SubscribeToDataRoot(Data::DataRoot& dataRoot) {
  // Subscribing again arms one more copy, even if an earlier update has already used up the flag.
  _canUpdate = true;
  // Must be set before following starts, since OnDataUpdated reads through this pointer without a
  // check.
  _dataRoot = &dataRoot;
  Data::FollowTables<Tables::GameSettings>(dataRoot, *this, &BattleSpeedConfig::OnDataUpdated);
}

void BattleSpeedConfig::OnDataUpdated() {
  // The exchange reads the flag and clears it in one step, so a second update after the same
  // subscription ends here and leaves the values as they are.
  if (!std::exchange(_canUpdate, false)) return;
  Override(_dataRoot->GameSettings());
}

// Stores the values unchecked. A speed of 0 stays 0 in the field, and only its getter turns it
// into 1, while a delay of -1 is handed out as it is. A direct call doesn't clear _canUpdate, so
// the next table update can still replace what was set here.
void BattleSpeedConfig::Override(const Tables::GameSettings& settings) {
  _battleMergeGridItemsAnimationSpeed = settings.BattleMergeGridItemsAnimationSpeed();
  _battleAttackGridProjectileSpeed = settings.BattleAttackGridProjectileSpeed();
  _battleDestroyGridItemsAnimationsSpeed = settings.BattleDestroyGridItemsAnimationsSpeed();
  _battleEnemyHitAnimationSpeed = settings.BattleEnemyHitAnimationSpeed();
  _battleEnemyAttackAnimationSpeed = settings.BattleEnemyAttackAnimationSpeed();
  _battleSkillsAnimationsSpeed = settings.BattleSkillsAnimationsSpeed();
  _battleGridGravitySpeed = settings.BattleGridGravitySpeed();
  _delayEnemyDeath = settings.DelayEnemyDeath();
  _delayNextEnemyAttack = settings.DelayNextEnemyAttack();
  _delayNextUserAction = settings.DelayNextUserAction();
}

void BattleSpeedConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_battleMergeGridItemsAnimationSpeed, _battleAttackGridProjectileSpeed,
                _battleDestroyGridItemsAnimationsSpeed, _battleEnemyHitAnimationSpeed,
                _battleEnemyAttackAnimationSpeed, _battleSkillsAnimationsSpeed,
                _battleGridGravitySpeed, _delayEnemyDeath, _delayNextEnemyAttack,
                _delayNextUserAction));
}

void AdditionalBattleConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_showHeroModelDuringSkillEffect));
}

void DefaultSkillIconAndSoundConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_defaultSkillIcon, _defaultSkillSound, _defaultSkillEffectCasterSound,
                _defaultSkillEffectProjectileSound, _defaultSkillEffectTargetSound));
}

void DefaultStatusIconAndDescriptionConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_defaultStatusIcon, _defaultStatusDescription,
                _defaultUndispellableStatusDescription));
}

}  // namespace Brannick::Ui
