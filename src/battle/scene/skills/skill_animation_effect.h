#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class IPrefabPool;
}
namespace Platform {
class Animator;
class GameObject;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::BattleScene {

class VanticSkillsManager;

// An effect that flies, sweeps or flashes for a skill or a shot. Its animation clip moves its
// progress from 0 to 1, and reports when the next effect may begin and when this one ends. An
// effect may carry records of what a skill does, such as destroying an item. Each record is played
// when the effect reaches its target, or at the latest when the effect ends.
class SkillAnimationEffect : public SceneObject {
 public:
  using Action = Base::Callback<void()>;
  using Pool = std::shared_ptr<Ostrel::Vantic::IPrefabPool>;
  using SkillData = Battle::CommandUseSkill::SkillData;

  // Positions are in world space.
  struct Flight {
    Platform::Vector3 Start;
    Platform::Vector3 End;
    std::optional<Battle::ElementColor> Color = std::nullopt;
    bool IsRotated = false;  // if true, the effect points towards End
    float Speed = 1;
  };

  // The object must already be active. It returns to the pool when the effect has ended.
  void Init(Pool pool, const Flight& flight, Action onCanUseNextAnimation, Action onEnd);
  virtual void SetSkillData(const SkillData& skillData, VanticSkillsManager& skillsManager);
  virtual void ClearSkillData();
  // Drops the consequences of the skill that the effect still carries, without showing them.
  void ReturnToPool();
  bool IsAnimationEnded() const { return _isAnimationEnded; }
  // Whether the effect still carries consequences of the skill that have yet to be shown.
  bool CarriesRecords() const { return std::ranges::count(_isReleased, false) > 0; }
  void SetAdditionalAnimatorTrigger(std::string_view trigger) const;

  // Called by events in the animation clip.
  void OnUnlockOtherAnimations();  // the effect has hit, so the next one may begin
  void UnlockOtherAnimations();    // the next effect may begin, though this one has yet to hit
  void OnAnimationEnd();

  void OnAnimationApplied() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

  virtual void InitInternal(const Flight& flight) = 0;
  virtual void SetNormalizedPosition(float progress) = 0;
  virtual void OnHit() {}
  virtual void Cleanup() {}

  // Sets the speed of the clip.
  void SetSpeed(float speed) const;
  VanticGameController& Controller() const;
  const SkillData* Data() const { return _skillData ? &*_skillData : nullptr; }
  size_t CommandsCount() const { return _skillData ? _skillData->ChainedCommands->Size() : 0; }
  // Shows the consequence of the skill with this index, but only if it is the destruction of an
  // item.
  void ReleaseDestruction(size_t index);
  void ReleaseRest();
  // The slot that the effect is aimed at first.
  std::optional<Battle::Point2Int> TargetSlot() const;

 private:
  Platform::Handle<Platform::Animator> _animator;
  std::string _speedNameParameterInAnimator = "Speed";
  float _positionNormalized = 1;

  // Set at run time, not by layouts.
  Pool _prefabPool;
  Action _onCanUseNextAnimation;
  Action _onEnd;
  std::optional<SkillData> _skillData;
  std::vector<bool> _isReleased;
  Platform::Handle<VanticSkillsManager> _skillsManager;
  bool _isAnimationEnded = true;
};

// Flies in a straight line.
class MovableProjectile : public SkillAnimationEffect {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void InitInternal(const Flight& flight) override;
  void SetNormalizedPosition(float progress) override;
  void OnHit() override { ReleaseRest(); }
  void Cleanup() override;

 private:
  Platform::Handle<Ui::MultiSwitch> _colorSwitch;  // one state for each element
  bool _useConstSpeed = false;                     // if true, longer flights take longer
  float _referenceDistance = 400;

  // Set at run time, not by layouts.
  Platform::Vector3 _startPosition;
  Platform::Vector3 _diffPosition;
};

// Sweeps along the row or the column of its target and destroys what it passes.
class GridSwipeProjectile : public SkillAnimationEffect {
 public:
  enum class Direction : int32_t { TopToBottom, LeftToRight };
  friend constexpr auto EnumNames(Direction) {
    using enum Direction;
    return std::to_array<Base::EnumEntry>(
        {{TopToBottom, "TopToBottom"}, {LeftToRight, "LeftToRight"}});
  }

  void Describe(Platform::Fields& fields) override;

 protected:
  void InitInternal(const Flight& flight) override;
  void SetNormalizedPosition(float progress) override;

 private:
  Direction _direction = Direction::TopToBottom;

  // Set at run time, not by layouts.
  Platform::Vector3 _startPosition;
  Platform::Vector3 _diffPosition;
  size_t _nextToDestroy = 0;
};

// Jumps from item to item and destroys each.
class ItemJumping : public SkillAnimationEffect {
 public:
  // Called by events in the animation clip.
  void SpawnFirstJumpingEffect();  // the effect leaves the first item
  void HideMainEffect();
  void Describe(Platform::Fields& fields) override;

 protected:
  void InitInternal(const Flight& flight) override;
  void SetNormalizedPosition(float progress) override;
  void Cleanup() override;

 private:
  void ShowAt(size_t index);
  Platform::GameObject* Spawn(const Pool& pool, const Platform::Vector3& position) const;

  Platform::Handle<Platform::GameObject> _mainEffect;     // shown on the first item
  Platform::Handle<Platform::GameObject> _jumpingEffect;  // stretched from one item to the next
  float _referenceScale = 70;                             // length of the jumping effect at scale 1

  // Set at run time, not by layouts.
  std::vector<Platform::Vector3> _positions;
  Pool _mainEffectPool;
  Pool _jumpingEffectPool;
  Platform::Handle<Platform::GameObject> _mainEffectSpawned;
  float _currentTime = 0;
  float _firstEffectTimePoint = 0;
  size_t _nextToDestroy = 0;
  bool _startedSpawningEffects = false;
};

// Outlines the slots of all new items before the items appear.
class ItemOutline : public SkillAnimationEffect {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void InitInternal(const Flight& flight) override;
  void SetNormalizedPosition(float progress) override;
  void OnHit() override { ReleaseRest(); }
  void Cleanup() override;

 private:
  Platform::Handle<Platform::GameObject> _effectTemplate;

  // Set at run time, not by layouts.
  Pool _pool;
  bool _effectsSpawned = false;
};

// The component at the root of an effect's file.
class SkillEffect : public SceneObject {
 public:
  SkillAnimationEffect* AnimationEffect() const { return _animationEffect.Get(); }
  // `skillData` is null if the effect doesn't carry any consequences of the skill.
  void Setup(const SkillAnimationEffect::SkillData* skillData,
             VanticSkillsManager& skillsManager) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<SkillAnimationEffect> _animationEffect;
};

}  // namespace Brannick::BattleScene
