#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/scene/playback/presentation_commands.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "platform/frame/routine.h"

namespace Brannick::Ui {
class DefaultSkillIconAndSoundConfig;
}

namespace Brannick::BattleScene {

// Stores the running effects in groups, called tracks. A track is blocked until each of its effects
// has allowed the next one to begin.
class SkillAnimationsTracker {
 public:
  using Effect = Platform::Handle<SkillAnimationEffect>;

  void Add(int64_t trackId, SkillAnimationEffect& effect);
  void Unblock(int64_t trackId, const Effect& effect);
  void Destroy(int64_t trackId, const Effect& effect);
  bool NeedWaitForOtherAnimations(int64_t trackId) const;
  bool NeedWaitForAllOtherAnimations() const;
  // Whether any effect still carries consequences of a skill that have yet to be shown.
  bool IsAnyUnderWay() const;
  // Returns all effects to their pools, without showing the consequences that they carry.
  void ClearAll();

 private:
  struct Track {
    std::vector<Effect> _waitingForUnblocking;
    std::vector<Effect> _unblocked;
  };

  std::map<int64_t, Track> _tracks;
};

// Plays the use of a skill, effect by effect. Each target of an effect gets a chain of up to three
// animations: on the caster, in flight and on the target. The consequences of the effect, such as
// damage, are shown once, by the last animation for the first target.
class VanticSkillAnimationBase : public Base::Living {
 public:
  using Command = Battle::Ref<const Battle::CommandUseSkill>;
  using SkillData = Battle::CommandUseSkill::SkillData;

  VanticSkillAnimationBase(VanticSkillsManager& skillsManager, SkillAnimationsTracker& tracker)
      : _skillsManager(skillsManager), _tracker(tracker) {}
  virtual ~VanticSkillAnimationBase() = default;

  Platform::Routine PlaySkillAnimation(Command command);
  Platform::Routine PlayEffects(Command command);

 protected:
  struct AnimationInfo {
    uint64_t AnimationId = 0;
    uint64_t SoundId = 0;
    std::string DefaultSound;
    Platform::Vector3 StartPosition;
    Platform::Vector3 EndPosition;
  };
  using Chain = std::vector<AnimationInfo>;

  virtual Platform::Routine PlayStartAnimation(Command command) = 0;
  virtual bool ShowsCaster() const = 0;

  Platform::Routine PlayChainEffects(Chain chain, std::optional<Battle::ElementColor> color,
                                     int64_t startTrack, std::optional<SkillData> effect);
  AnimationInfo CasterAnimation(const Setup::VanticSkillEffectData& display,
                                Battle::ISkillCaster* caster) const;
  void PlayStatus(Battle::ISkillCaster* caster, SkillStatus status) const;
  const Ui::DefaultSkillIconAndSoundConfig& DefaultSounds() const;

  VanticSkillsManager& _skillsManager;
  SkillAnimationsTracker& _tracker;

 private:
  void PlayOneChainOfEffects(Battle::ISkillCaster* caster, const SkillData& effect,
                             const Setup::VanticSkillEffectData& display);
  bool PrepareOneChainEffect(Battle::ISkillCaster* caster, Battle::ISkillTarget* target,
                             const SkillData* effect, const Setup::VanticSkillEffectData& display,
                             int64_t startTrack);
  // A chain is the series of animations for one target. The tracker is empty between two animations
  // of a chain, so this function also checks the chains themselves.
  bool IsAnyChainUnderWay();
  static bool IsSkillTargetTheSame(const SkillData& first, const SkillData& second);
  void OnUnblockOtherAnimations(int64_t trackId, const SkillAnimationsTracker::Effect& effect) {
    _tracker.Unblock(trackId, effect);
  }
  void OnProjectileAnimationEnded(int64_t trackId, const SkillAnimationsTracker::Effect& effect) {
    _tracker.Destroy(trackId, effect);
  }
  // Returns null if the effect can't be shown.
  SkillAnimationEffect* StartEffect(const AnimationInfo& animation,
                                    std::optional<Battle::ElementColor> color, int64_t trackId,
                                    const SkillData* effect);

  std::vector<Platform::RoutineHandle> _chains;  // chains whose last animation has yet to begin
};

class VanticSkillAnimationDefault final : public VanticSkillAnimationBase {
 public:
  using VanticSkillAnimationBase::VanticSkillAnimationBase;

 private:
  Platform::Routine PlayStartAnimation(Command command) override;
  bool ShowsCaster() const override { return true; }
};

// Used for the player's heroes if the game shows their figures during a skill. The caster's
// animation comes first, then that of the figure, and only then the effects.
class VanticSkillAnimationPlayer final : public VanticSkillAnimationBase {
 public:
  using VanticSkillAnimationBase::VanticSkillAnimationBase;

 private:
  Platform::Routine PlayStartAnimation(Command command) override;
  bool ShowsCaster() const override { return false; }
};

}  // namespace Brannick::BattleScene
