/*
 * Receives skill commands, plays them through one of two animation players and confirms each
 * command when its playback is done. Init subscribes to the commands, builds the tracker and the
 * players and starts loading the sounds and a prefab pool for each effect in the battle's config.
 * UseSkill records which command is awaited and starts PlaySkill, which ends in
 * ConfirmLastSkillUse. The players call back for pools, sounds, display data and the playing of
 * consequences. ReturnToPool stops all this and clears the state.
 */
#include "battle/scene/skills/vantic_skills_manager.h"

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/scene/skills/skill_animation_players.h"
#include "framework/core/engine/prefab_pool.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticSkillsManager> registered;

}  // namespace

// Defined here, where the tracker and the players are complete types, as std::unique_ptr needs in
// order to destroy them.
VanticSkillsManager::VanticSkillsManager() = default;
VanticSkillsManager::~VanticSkillsManager() = default;

void VanticSkillsManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_poolWarmUp));
}

void VanticSkillsManager::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &VanticSkillsManager::UseSkill);
  const auto* const configs = Services().ClientConfigs();
  _showHeroSkillEffectEnabled = configs && configs->AdditionalBattleConfig() &&
                                configs->AdditionalBattleConfig()->ShowHeroModelDuringSkillEffect();
  // The tracker comes first, because both players keep a reference to it.
  _skillAnimationsTracker = std::make_unique<SkillAnimationsTracker>();
  _vanticSkillAnimationDefault =
      std::make_unique<VanticSkillAnimationDefault>(*this, *_skillAnimationsTracker);
  _vanticSkillAnimationPlayer =
      std::make_unique<VanticSkillAnimationPlayer>(*this, *_skillAnimationsTracker);
  LoadAssets();
}

// The order matters: the routines stop first so that they can't start new effects, and the effects
// go back before their pools are destroyed. A stopped routine never reaches its own decrement, so
// _playing is reset by hand.
void VanticSkillsManager::ReturnToPool() {
  _routines.Stop();
  if (_skillAnimationsTracker) _skillAnimationsTracker->ClearAll();
  DeletePools();
  _awaited = nullptr;
  _isInternalQueueWaiting = false;
  _playing = 0;
}

void VanticSkillsManager::DeletePools() {
  for (const auto& [id, pool] : std::exchange(_pools, {})) {
    if (pool && _controller) _controller->PrefabPoolsManager().DestroyPool(pool);
  }
  // Loads may still be running. With their ids gone, OnEffectLoaded sees that their results are no
  // longer wanted.
  _assetsToLoad.clear();
}

// PlaySkill can finish while an unblocked effect is still on its way with consequences, so the
// counter alone is not enough.
bool VanticSkillsManager::IsPlayingSkills() const {
  return _playing > 0 || (_skillAnimationsTracker && _skillAnimationsTracker->IsAnyUnderWay());
}

void VanticSkillsManager::LoadAssets() {
  for (const auto& [skill, data] : _controller->VanticBattleGameConfig().SkillsData) {
    LoadSound(data.SoundId);
    for (const auto& [behaviour, effect] : data.Effects) {
      for (const uint64_t id :
           {effect.PlayerAnimationId, effect.ProjectileAnimationId, effect.TargetAnimationId})
        CreatePool(id);
      for (const uint64_t id :
           {effect.PlayerSoundId, effect.ProjectileSoundId, effect.TargetSoundId})
        LoadSound(id);
    }
  }
}

void VanticSkillsManager::LoadSound(uint64_t fileId) {
  if (fileId == 0) return;
  const Handle handle = Services().AudioManager()->PreloadSound(fileId);
  if (!handle) return;
  // Entered before the handler is attached, so that the handler finds the id even if it runs at
  // once.
  _assetsToLoad.insert(fileId);
  handle->OnCompleted({this, [this, fileId](Ostrel::Vantic::Assets::AssetHandle& loaded) {
                         _assetsToLoad.erase(fileId);
                         loaded.Release();
                       }});
}

// Several skills may share an effect, so an id that is loading or already has an entry is skipped.
// A null entry counts as well, so a failed effect is not loaded again.
void VanticSkillsManager::CreatePool(uint64_t fileId) {
  const auto& services = Services();
  if (fileId == 0 || _pools.contains(fileId) || _assetsToLoad.contains(fileId) ||
      !services.AssetsLoader()) {
    return;
  }
  _assetsToLoad.insert(fileId);
  services.AssetsLoader()->LoadAssetAsync(fileId)->OnCompleted(
      {this, [this, fileId](Ostrel::Vantic::Assets::AssetHandle& handle) {
         OnEffectLoaded(fileId, handle);
       }});
}

void VanticSkillsManager::OnEffectLoaded(uint64_t fileId,
                                         Ostrel::Vantic::Assets::AssetHandle& handle) {
  // false if the battle has ended during loading
  const bool isWanted = _assetsToLoad.erase(fileId) > 0;
  const auto effect = isWanted ? handle.GetAsset<Platform::Template>() : nullptr;
  Pool pool;
  if (effect) {
    // The shelf holds the instance that the pool is made from, so it has to live as long as the
    // pool does.
    Platform::GameObject& shelf = Platform::GameObject::Create("Effect", &Object(), false);
    Platform::GameObject& original = effect->Instantiate(&shelf);
    if (original.Get<SkillEffect>()) {
      pool = _controller->PrefabPoolsManager().GetPool(&original, _poolWarmUp);
    }
    if (pool) {
      const Platform::Handle<Platform::GameObject> shelved(&shelf);
      // The pool now owns the cleanup. The action keeps the asset handle alive and releases the
      // file only when the pool is destroyed; the shelf is held by a handle because it may be gone
      // by then.
      pool->SetOnDestroyPoolAction([shelved, file = handle.shared_from_this()] {
        if (shelved) Destroy(shelved.Get());
        file->Release();
      });
    } else {
      Destroy(&shelf);
    }
  }
  // A null pool is stored too, which lets FindPool tell a failed effect from one that has no
  // entry.
  if (isWanted) _pools.emplace(fileId, pool);
  // Without a pool no destroy action will ever run, so the file is released here.
  if (!pool) handle.Release();
}

// Returns null in both warning cases. StartEffect then shows nothing, and the chain continues
// without that animation.
auto VanticSkillsManager::FindPool(uint64_t effectId) const -> Pool {
  const auto found = _pools.find(effectId);
  if (found == _pools.end()) {
    GLog::Warning(Base::Format("Can't find pool for skill effect with id: {0}", effectId));
    return nullptr;
  }
  if (!found->second) {
    GLog::Warning(Base::Format("Pool for skill effect with id: {0} is null", effectId));
  }
  return found->second;
}

void VanticSkillsManager::PlaySkillSound(uint64_t fileId, const std::string& defaultSound) const {
  const auto& services = Services();
  if (fileId != 0) {
    services.AudioManager()->PlaySound(fileId);
  } else if (!defaultSound.empty()) {
    services.AudioManager()->PlaySound(AudioResource(defaultSound));
  }
}

// Null if the config lacks the skill or has no entry for this behaviour. PlayEffects then plays
// the consequences without animations.
const Setup::VanticSkillEffectData* VanticSkillsManager::GetSkillEffectData(
    const Battle::ISkill* skill, const Battle::CommandUseSkill::SkillData& effect) const {
  const auto* const data = _controller->VanticBattleGameConfig().SkillsData.Find(skill);
  return data ? data->Effects.Find(effect.SkillBehaviour.get()) : nullptr;
}

// While the internal queue waits for this skill, it can't move on until the skill is confirmed, so
// the commands take the other way in.
void VanticSkillsManager::PlayChainedCommands(const Battle::CommandList& commands) const {
  VanticCommandsManager& manager = _controller->VanticCommandsManager();
  if (_isInternalQueueWaiting) {
    manager.PlayNext(commands);
  } else {
    manager.PlayInternalCommands(commands);
  }
}

void VanticSkillsManager::ConfirmLastSkillUse() {
  // Clearing the pointer first makes a second call do nothing.
  if (!std::exchange(_awaited, nullptr)) return;
  // Reset before the confirmation, because that may bring the next skill to UseSkill, which sets
  // this flag anew.
  _isInternalQueueWaiting = false;
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandUseSkill>(
      {this, &VanticSkillsManager::UseSkill});
}

bool VanticSkillsManager::NeedUseSkillAnimationPlayer(Battle::ISkillCaster* caster) const {
  Battle::IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  return hero && !hero->AsEnemy() && _showHeroSkillEffectEnabled;
}

bool VanticSkillsManager::UseSkill(const Battle::CommandUseSkill& command) {
  const auto* const data =
      _controller->VanticBattleGameConfig().SkillsData.Find(command.Skill.get());
  if (data) {
    const auto* const configs = Services().ClientConfigs();
    PlaySkillSound(data->SoundId,
                   configs && configs->DefaultSkillIconAndSoundConfig()
                       ? configs->DefaultSkillIconAndSoundConfig()->DefaultSkillSound()
                       : std::string());
  }
  // Both fields must be set before the routine starts, because PlaySkill reads them.
  _awaited = &command;
  _isInternalQueueWaiting = _controller->VanticCommandsManager().IsInternalRecord();
  _routines.Start(PlaySkill(&command));
  return true;
}

Platform::Routine VanticSkillsManager::PlaySkill(
    Battle::Ref<const Battle::CommandUseSkill> command) {
  ++_playing;
  // If a trigger has started the skill, the internal queue may be waiting for it. The skill is then
  // played without its start animation, which would wait for this queue forever.
  const bool hasOnlyEffects = command->IsSilent || _isInternalQueueWaiting;
  VanticSkillAnimationBase& player = !hasOnlyEffects && NeedUseSkillAnimationPlayer(command->Caster)
                                         ? *_vanticSkillAnimationPlayer
                                         : *_vanticSkillAnimationDefault;
  Platform::Routine playing =
      hasOnlyEffects ? player.PlayEffects(command) : player.PlaySkillAnimation(command);
  co_await playing;
  --_playing;
  // If this skill was confirmed earlier and another one has begun, _awaited points to the newer
  // command, which must not be confirmed by the end of the older.
  if (_awaited == command.get()) ConfirmLastSkillUse();
}

}  // namespace Brannick::BattleScene
