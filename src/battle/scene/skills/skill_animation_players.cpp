/*
 * Plays a used skill as chains of pooled effects and sees to it that the skill's consequences are
 * handed over. PlaySkillAnimation runs a start animation, then PlayEffects starts a routine for
 * each target that has something to show. Such a routine steps through its animations and waits on
 * the shared tracker between them. StartEffect enters an effect in the tracker, and the effect's
 * two callbacks later move it from waiting to unblocked and then out. If the animation that should
 * carry the consequences can't be shown, they go straight to PlayChainedCommands.
 */
#include "battle/scene/skills/skill_animation_players.h"

#include <algorithm>

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {

namespace {

// Distance between the first tracks of two neighbouring targets. The second animation in the chain
// of the third target runs on track 2 * 1000 + 1 = 2001, so the chains of one skill effect don't
// share tracks.
constexpr int64_t kTracksOfTarget = 1000;

}  // namespace

void SkillAnimationsTracker::Add(int64_t trackId, SkillAnimationEffect& effect) {
  _tracks[trackId]._waitingForUnblocking.emplace_back(&effect);
}

// An effect moves over only if it is still waiting, so a repeated call can't enter it twice.
void SkillAnimationsTracker::Unblock(int64_t trackId, const Effect& effect) {
  Track& track = _tracks[trackId];
  if (std::erase(track._waitingForUnblocking, effect) > 0) track._unblocked.push_back(effect);
}

// Looks only among the unblocked effects, so Unblock has to come first. An effect that is still
// waiting stays and keeps its track blocked.
void SkillAnimationsTracker::Destroy(int64_t trackId, const Effect& effect) {
  std::erase(_tracks[trackId]._unblocked, effect);
}

bool SkillAnimationsTracker::NeedWaitForOtherAnimations(int64_t trackId) const {
  const auto found = _tracks.find(trackId);
  return found != _tracks.end() && !found->second._waitingForUnblocking.empty();
}

bool SkillAnimationsTracker::NeedWaitForAllOtherAnimations() const {
  return std::ranges::any_of(
      _tracks, [](const auto& track) { return !track.second._waitingForUnblocking.empty(); });
}

// Unblocked effects count too, because an effect may let the next one begin before it has hit.
// Handles whose object is gone are skipped.
bool SkillAnimationsTracker::IsAnyUnderWay() const {
  const auto carries = [](const Effect& effect) { return effect && effect->CarriesRecords(); };
  return std::ranges::any_of(_tracks, [&](const auto& track) {
    return std::ranges::any_of(track.second._waitingForUnblocking, carries) ||
           std::ranges::any_of(track.second._unblocked, carries);
  });
}

void SkillAnimationsTracker::ClearAll() {
  // The map is emptied before the first effect is returned, so a callback that reaches the tracker
  // meanwhile can't change what this loop walks through.
  for (const auto& [id, track] : std::exchange(_tracks, {})) {
    for (const auto* const effects : {&track._waitingForUnblocking, &track._unblocked}) {
      for (const Effect& effect : *effects) {
        if (effect) effect->ReturnToPool();
      }
    }
  }
}

void VanticSkillAnimationBase::PlayStatus(Battle::ISkillCaster* caster, SkillStatus status) const {
  const VanticGameController& controller = _skillsManager.VanticGameController();
  controller.VanticCommandsManager().PlayInternalCommand(
      controller.GameConfig().CommandsGatherer().Create<CommandSkillStatus>(caster, status));
}

const Ui::DefaultSkillIconAndSoundConfig& VanticSkillAnimationBase::DefaultSounds() const {
  // Static because the function returns a reference, which must stay valid after the call.
  static const Ui::DefaultSkillIconAndSoundConfig none;
  const auto* const configs = SceneObject::Services().ClientConfigs();
  return configs && configs->DefaultSkillIconAndSoundConfig()
             ? *configs->DefaultSkillIconAndSoundConfig()
             : none;
}

Platform::Routine VanticSkillAnimationBase::PlaySkillAnimation(Command command) {
  PlayStatus(command->Caster, SkillStatus::Start);
  Platform::Routine start = PlayStartAnimation(command);
  co_await start;
  Platform::Routine effects = PlayEffects(command);
  co_await effects;
  PlayStatus(command->Caster, SkillStatus::End);
}

// Effects overlap unless the next one shares a target with the current one. With the targets A, B
// and B, the first two effects start together, and the third waits until the chains of both are
// done. An effect without display data has its consequences played at once and is not waited for.
Platform::Routine VanticSkillAnimationBase::PlayEffects(Command command) {
  const auto& effects = command->SkillsData;
  for (size_t i = 0; i < effects.size(); ++i) {
    const auto* const display = _skillsManager.GetSkillEffectData(command->Skill.get(), effects[i]);
    if (!display) {
      _skillsManager.PlayChainedCommands(*effects[i].ChainedCommands);
      continue;
    }
    PlayOneChainOfEffects(command->Caster, effects[i], *display);
    if (i + 1 < effects.size() && IsSkillTargetTheSame(effects[i], effects[i + 1])) {
      co_await Platform::WaitWhile([this] { return IsAnyChainUnderWay(); });
    }
  }
  // After this wait each chain has begun its last animation and no effect blocks its track, but
  // effects may still be on screen.
  co_await Platform::WaitWhile([this] { return IsAnyChainUnderWay(); });
}

// Also drops the finished chains, so the check changes _chains. The tracker is shared with the
// other player, whose blocking effects count here too.
bool VanticSkillAnimationBase::IsAnyChainUnderWay() {
  std::erase_if(_chains, [](const auto& chain) { return !chain.IsRunning(); });
  return !_chains.empty() || _tracker.NeedWaitForAllOtherAnimations();
}

bool VanticSkillAnimationBase::IsSkillTargetTheSame(const SkillData& first,
                                                    const SkillData& second) {
  return std::ranges::any_of(first.Targets, [&](Battle::ISkillTarget* target) {
    return std::ranges::find(second.Targets, target) != second.Targets.end();
  });
}

// Only the chain of the first target receives the effect's data; otherwise damage to three targets
// would be shown three times.
void VanticSkillAnimationBase::PlayOneChainOfEffects(Battle::ISkillCaster* caster,
                                                     const SkillData& effect,
                                                     const Setup::VanticSkillEffectData& display) {
  bool isHandedOver = false;
  for (size_t i = 0; i < effect.Targets.size(); ++i) {
    const bool isShown =
        PrepareOneChainEffect(caster, effect.Targets[i], i == 0 ? &effect : nullptr, display,
                              static_cast<int64_t>(i) * kTracksOfTarget);
    if (i == 0) isHandedOver = isShown;
  }
  // Reached with false if the effect has no targets or the first target has no animation at all.
  // The consequences must still happen, so they are played without one.
  if (!isHandedOver) _skillsManager.PlayChainedCommands(*effect.ChainedCommands);
}

auto VanticSkillAnimationBase::CasterAnimation(const Setup::VanticSkillEffectData& display,
                                               Battle::ISkillCaster* caster) const
    -> AnimationInfo {
  const Platform::Vector3 place =
      _skillsManager.VanticGameController().GetPositionForSkill(caster).value_or(
          Platform::Vector3());
  return {display.PlayerAnimationId, display.PlayerSoundId,
          DefaultSounds().DefaultSkillEffectCaster(), place, place};
}

bool VanticSkillAnimationBase::PrepareOneChainEffect(Battle::ISkillCaster* caster,
                                                     Battle::ISkillTarget* target,
                                                     const SkillData* effect,
                                                     const Setup::VanticSkillEffectData& display,
                                                     int64_t startTrack) {
  const AnimationInfo onCaster = CasterAnimation(display, caster);
  const Platform::Vector3 from = onCaster.StartPosition;
  const Platform::Vector3 to =
      _skillsManager.VanticGameController().GetPositionForSkill(target).value_or(
          Platform::Vector3());
  Chain chain;
  // A player that shows the caster in its start animation leaves it out here, or it would be seen
  // twice.
  if (ShowsCaster()) chain.push_back(onCaster);
  chain.push_back({display.ProjectileAnimationId, display.ProjectileSoundId,
                   DefaultSounds().DefaultSkillEffectProjectileSound(), from, to});
  chain.push_back({display.TargetAnimationId, display.TargetSoundId,
                   DefaultSounds().DefaultSkillEffectTargetSound(), to, to});
  // An id of 0 means no animation, and its sound goes with it. If only the projectile has id 0,
  // the chain is caster and target, on tracks startTrack and startTrack + 1.
  std::erase_if(chain, [](const AnimationInfo& animation) { return animation.AnimationId == 0; });
  if (chain.empty()) return false;
  // The chain runs in the manager's routines and outlives this call, so it gets its own copy of
  // the effect's data instead of the pointer.
  _chains.push_back(_skillsManager.Routines().Start(
      PlayChainEffects(std::move(chain), caster ? caster->SkillColor() : std::nullopt, startTrack,
                       effect ? std::optional(*effect) : std::nullopt)));
  return true;
}

SkillAnimationEffect* VanticSkillAnimationBase::StartEffect(
    const AnimationInfo& animation, std::optional<Battle::ElementColor> color, int64_t trackId,
    const SkillData* effect) {
  const auto pool = _skillsManager.FindPool(animation.AnimationId);
  if (!pool) return nullptr;
  const VanticGameController& controller = _skillsManager.VanticGameController();
  Platform::GameObject* const object = pool->GetOrCreate(&controller.AnimationsContainer());
  const auto* const root = object ? object->Get<SkillEffect>() : nullptr;
  SkillAnimationEffect* const shown = root ? root->AnimationEffect() : nullptr;
  if (!shown) {
    GLog::Warning(
        Base::Format("Can't create {0} for skill effect with id: {1} because instance is null",
                     "MovableProjectile", animation.AnimationId));
    // The object came from the pool but can't be used, so it goes back at once.
    if (object) pool->Return(object);
    return nullptr;
  }
  const SkillAnimationsTracker::Effect handle(shown);
  // The effect must be in the tracker before Init hands it the callbacks, because Unblock ignores
  // an effect that it can't find.
  _tracker.Add(trackId, *shown);
  object->SetActive(true);
  root->Setup(effect, _skillsManager);
  shown->Init(pool,
              {.Start = animation.StartPosition,
               .End = animation.EndPosition,
               .Color = color,
               .IsRotated = true,
               .Speed = controller.BattleSpeedConfig()->BattleSkillsAnimationsSpeed()},
              {this, [this, trackId, handle] { OnUnblockOtherAnimations(trackId, handle); }},
              {this, [this, trackId, handle] { OnProjectileAnimationEnded(trackId, handle); }});
  _skillsManager.PlaySkillSound(animation.SoundId, animation.DefaultSound);
  return shown;
}

// Shows the animations one after another, each on its own track. The routine ends as soon as the
// last one has begun, so callers that need more must wait on the tracker.
Platform::Routine VanticSkillAnimationBase::PlayChainEffects(
    Chain chain, std::optional<Battle::ElementColor> color, int64_t startTrack,
    std::optional<SkillData> effect) {
  bool isHandedOver = !effect;
  for (size_t i = 0; i < chain.size(); ++i) {
    const bool isLast = i + 1 == chain.size();
    const int64_t track = startTrack + static_cast<int64_t>(i);
    co_await Platform::WaitUntil([this] { return _skillsManager.IsActiveAndEnabled(); });
    // Earlier animations travel empty, so the consequences don't show before the last one.
    const SkillData* const travelling = isLast && effect ? &*effect : nullptr;
    const bool isShown = StartEffect(chain[i], color, track, travelling);
    if (isLast) isHandedOver |= isShown;
    // An animation that couldn't be shown never blocks its track, so the chain moves straight on.
    if (isShown && !isLast) {
      co_await Platform::WaitWhile(
          [this, track] { return _tracker.NeedWaitForOtherAnimations(track); });
    }
  }
  // Without an effect isHandedOver starts as true, so the optional is read only when it holds a
  // value.
  if (!isHandedOver) _skillsManager.PlayChainedCommands(*effect->ChainedCommands);
}

Platform::Routine VanticSkillAnimationDefault::PlayStartAnimation(Command /*command*/) {
  co_await Platform::NextFrame();
}

// Takes the display data from the first effect only. The caster is used without a null check,
// because the manager picks this player only for a hero.
Platform::Routine VanticSkillAnimationPlayer::PlayStartAnimation(Command command) {
  const auto* const display =
      command->SkillsData.empty()
          ? nullptr
          : _skillsManager.GetSkillEffectData(command->Skill.get(), command->SkillsData.front());
  if (display && display->PlayerAnimationId != 0) {
    Chain chain{CasterAnimation(*display, command->Caster)};
    Platform::Routine playing =
        PlayChainEffects(std::move(chain), command->Caster->SkillColor(), 0, std::nullopt);
    co_await playing;
    // PlayChainEffects returns when the animation begins, so this waits until it lets others
    // follow.
    co_await Platform::WaitWhile([this] { return _tracker.NeedWaitForAllOtherAnimations(); });
  }
  PlayStatus(command->Caster, SkillStatus::SpecialAnimation);
  // Waits for the whole internal queue, including the status commands. It would never end if that
  // queue were itself waiting for this skill, which is why PlaySkill then calls PlayEffects
  // directly.
  co_await Platform::WaitWhile([this] {
    return _skillsManager.VanticGameController()
        .VanticCommandsManager()
        .IsPlayingInternalCommands();
  });
}

}  // namespace Brannick::BattleScene
