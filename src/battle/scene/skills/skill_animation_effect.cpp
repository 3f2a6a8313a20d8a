#include "battle/scene/skills/skill_animation_effect.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/animation/animator.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"
#include "ui/toolkit/pools/prefab_values_tracker.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {

namespace {

using Platform::Vector3;

const Platform::Registered<SkillAnimationEffect, MovableProjectile, GridSwipeProjectile,
                           ItemJumping, ItemOutline, SkillEffect>
    registered;
const Platform::DefaultClass<SkillAnimationEffect, MovableProjectile> usual;

constexpr float kDegrees = 180 / std::numbers::pi_v<float>;

float Length(const Vector3& way) {
  return std::hypot(way.X, way.Y);
}

}  // namespace

void SkillAnimationEffect::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_speedNameParameterInAnimator));
  fields.Animated("PositionNormalized", _positionNormalized);
  fields.Call("OnUnlockOtherAnimations", &SkillAnimationEffect::OnUnlockOtherAnimations);
  fields.Call("UnlockOtherAnimations", &SkillAnimationEffect::UnlockOtherAnimations);
  fields.Call("OnAnimationEnd", &SkillAnimationEffect::OnAnimationEnd);
  fields.Cue({.On = Platform::AnimationCue::Cause::Enabling,
              .Events = {"OnUnlockOtherAnimations", "OnAnimationEnd"},
              .Progress = "PositionNormalized"});
}

void SkillAnimationEffect::Init(Pool pool, const Flight& flight, Action onCanUseNextAnimation,
                                Action onEnd) {
  _prefabPool = std::move(pool);
  _onCanUseNextAnimation = std::move(onCanUseNextAnimation);
  _onEnd = std::move(onEnd);
  _isAnimationEnded = false;
  _positionNormalized = 0;
  for (auto* const figure : Object().GetAllInChildren<Platform::SkeletonGraphic>(true))
    figure->Rewind();
  InitInternal(flight);
}

void SkillAnimationEffect::SetSkillData(const SkillData& skillData,
                                        VanticSkillsManager& skillsManager) {
  _skillData = skillData;
  _skillsManager = &skillsManager;
  _isReleased.assign(CommandsCount(), false);
}

void SkillAnimationEffect::ClearSkillData() {
  _skillData = std::nullopt;
  _isReleased.clear();
}

void SkillAnimationEffect::SetAdditionalAnimatorTrigger(std::string_view trigger) const {
  _animator->SetTrigger(trigger);
}

void SkillAnimationEffect::SetSpeed(float speed) const {
  _animator->SetFloat(_speedNameParameterInAnimator, speed);
}

VanticGameController& SkillAnimationEffect::Controller() const {
  return _skillsManager->VanticGameController();
}

std::optional<Battle::Point2Int> SkillAnimationEffect::TargetSlot() const {
  if (!_skillData || _skillData->Targets.empty() || !_skillData->Targets.front()) {
    return std::nullopt;
  }
  const Battle::Slot* const slot = _skillData->Targets.front()->AsSlot();
  return slot ? std::optional(slot->Position()) : std::nullopt;
}

void SkillAnimationEffect::ReleaseDestruction(size_t index) {
  if (index >= _isReleased.size() || _isReleased[index]) return;
  const Battle::Ref<Battle::ICommand> command(&(*_skillData->ChainedCommands)[index]);
  if (!command->Is<Battle::CommandDestroyItem>()) return;
  _isReleased[index] = true;
  const auto released = Battle::CommandList::New();
  released->Add(command);
  _skillsManager->PlayChainedCommands(*released);
}

void SkillAnimationEffect::ReleaseRest() {
  if (!_skillData || !_skillsManager) return;
  const auto rest = Battle::CommandList::New();
  for (size_t i = 0; i < _isReleased.size(); ++i) {
    if (!_isReleased[i]) rest->Add(&(*_skillData->ChainedCommands)[i]);
  }
  _isReleased.assign(_isReleased.size(), true);
  if (!rest->IsEmpty()) _skillsManager->PlayChainedCommands(*rest);
}

void SkillAnimationEffect::OnUnlockOtherAnimations() {
  if (_isAnimationEnded) return;
  OnHit();
  UnlockOtherAnimations();
}

void SkillAnimationEffect::UnlockOtherAnimations() {
  std::exchange(_onCanUseNextAnimation, {})();
}

void SkillAnimationEffect::OnAnimationEnd() {
  if (std::exchange(_isAnimationEnded, true)) return;
  OnHit();
  ReleaseRest();
  UnlockOtherAnimations();
  Cleanup();
  ClearSkillData();
  const Action ended = std::exchange(_onEnd, {});
  ReturnToPool();
  ended();
}

// If the effect is disabled early, it must still end, so that nothing waits for it forever.
void SkillAnimationEffect::CustomOnDisable() {
  SceneObject::CustomOnDisable();
  OnAnimationEnd();
}

void SkillAnimationEffect::ReturnToPool() {
  if (!std::exchange(_isAnimationEnded, true)) Cleanup();
  _onCanUseNextAnimation = _onEnd = {};
  ClearSkillData();
  const Pool pool = std::exchange(_prefabPool, nullptr);
  if (!pool) return;  // the effect is already back in its pool
  if (auto* const values = Object().Get<Ui::PrefabValuesTracker>()) values->ResetPrefab();
  Object().SetActive(false);
  pool->Return(&Object());
}

void SkillAnimationEffect::OnAnimationApplied() {
  if (!_isAnimationEnded) SetNormalizedPosition(_positionNormalized);
}

void MovableProjectile::Describe(Platform::Fields& fields) {
  SkillAnimationEffect::Describe(fields);
  fields.Optional(FIELDS(_colorSwitch));
  fields(FIELDS(_useConstSpeed, _referenceDistance));
}

void MovableProjectile::InitInternal(const Flight& flight) {
  if (_colorSwitch) {
    _colorSwitch->SetState(flight.Color ? static_cast<int>(*flight.Color) : -1);
  }
  _startPosition = flight.Start;
  _diffPosition = flight.End - flight.Start;
  Transform().SetPosition(_startPosition);
  Transform().SetRotation(
      flight.IsRotated ? std::atan2(-_diffPosition.X, _diffPosition.Y) * kDegrees : 0);
  const float distance = Length(_diffPosition);
  SetSpeed(_useConstSpeed && distance > 0 ? flight.Speed * _referenceDistance / distance
                                          : flight.Speed);
}

void MovableProjectile::SetNormalizedPosition(float progress) {
  Transform().SetPosition(_startPosition + _diffPosition * progress);
}

void MovableProjectile::Cleanup() {
  if (_colorSwitch) _colorSwitch->SetState(-1);
}

void GridSwipeProjectile::Describe(Platform::Fields& fields) {
  SkillAnimationEffect::Describe(fields);
  fields(FIELDS(_direction));
}

void GridSwipeProjectile::InitInternal(const Flight& flight) {
  _nextToDestroy = 0;
  _startPosition = flight.Start;
  Vector3 end = flight.End;
  if (const auto slot = TargetSlot()) {
    const VanticGrid& grid = Controller().VanticGrid();
    const Battle::Point2Int size = grid.Grid().Size();
    const bool isDown = _direction == Direction::TopToBottom;
    _startPosition =
        grid.GetPosition(isDown ? Battle::Point2Int{slot->X, 0} : Battle::Point2Int{0, slot->Y});
    end = grid.GetPosition(isDown ? Battle::Point2Int{slot->X, size.Y - 1}
                                  : Battle::Point2Int{size.X - 1, slot->Y});
  }
  _diffPosition = end - _startPosition;
  Transform().SetPosition(_startPosition);
  SetSpeed(flight.Speed);
}

void GridSwipeProjectile::SetNormalizedPosition(float progress) {
  Transform().SetPosition(_startPosition + _diffPosition * progress);
  if (!Data()) return;
  const Battle::Point2Int size = Controller().VanticGrid().Grid().Size();
  const int32_t count = _direction == Direction::TopToBottom ? size.Y : size.X;
  const auto reached = static_cast<size_t>(std::floor(static_cast<float>(count) * progress));
  for (; _nextToDestroy <= reached && _nextToDestroy < CommandsCount(); ++_nextToDestroy) {
    // The remaining records are about bombs that explode after the tiles have fallen, so they have
    // to wait.
    if ((*Data()->ChainedCommands)[_nextToDestroy].Is<Battle::CommandGroupCreateAndMove>()) return;
    ReleaseDestruction(_nextToDestroy);
  }
}

void ItemJumping::Describe(Platform::Fields& fields) {
  SkillAnimationEffect::Describe(fields);
  fields.Optional(FIELDS(_mainEffect, _jumpingEffect));
  fields(FIELDS(_referenceScale));
  fields.Call("SpawnFirstJumpingEffect", &ItemJumping::SpawnFirstJumpingEffect);
  fields.Call("HideMainEffect", &ItemJumping::HideMainEffect);
}

void ItemJumping::InitInternal(const Flight& flight) {
  SetSpeed(flight.Speed);
  Transform().SetPosition(flight.Start);
  _nextToDestroy = 0;
  _currentTime = _firstEffectTimePoint = 0;
  _startedSpawningEffects = false;
  _positions.clear();
  if (!Data()) return;
  Vector3 last = flight.End;
  for (const auto& command : *Data()->ChainedCommands) {
    const auto* const destruction = command->As<Battle::CommandDestroyItem>();
    if (destruction) last = Controller().VanticGrid().GetPosition(destruction->Position);
    _positions.push_back(last);
  }
  auto& pools = Controller().PrefabPoolsManager();
  const auto jumps = static_cast<uint32_t>(std::max<size_t>(_positions.size(), 1) - 1);
  if (_mainEffect) _mainEffectPool = pools.GetPool(_mainEffect.Get(), 1);
  if (_jumpingEffect) _jumpingEffectPool = pools.GetPool(_jumpingEffect.Get(), jumps);
}

void ItemJumping::SpawnFirstJumpingEffect() {
  _firstEffectTimePoint = _currentTime;
  _startedSpawningEffects = true;
}

void ItemJumping::SetNormalizedPosition(float progress) {
  _currentTime = progress;
  size_t reached = 0;
  if (_startedSpawningEffects && !_positions.empty()) {
    const float time = _firstEffectTimePoint < 1
                           ? (progress - _firstEffectTimePoint) / (1 - _firstEffectTimePoint)
                           : progress;
    reached = 1 + static_cast<size_t>(
                      std::floor(std::max(time, 0.0F) * static_cast<float>(_positions.size() - 1)));
  }
  for (; _nextToDestroy <= reached && _nextToDestroy < _positions.size(); ++_nextToDestroy) {
    if ((*Data()->ChainedCommands)[_nextToDestroy].Is<Battle::CommandDestroyItem>()) {
      ShowAt(_nextToDestroy);
    }
    ReleaseDestruction(_nextToDestroy);
  }
}

void ItemJumping::HideMainEffect() {
  if (_mainEffectSpawned) _mainEffectSpawned->SetActive(false);
}

void ItemJumping::ShowAt(size_t index) {
  if (index == 0) {
    _mainEffectSpawned = Spawn(_mainEffectPool, _positions[0]);
    return;
  }
  HideMainEffect();
  Platform::GameObject* const jump = Spawn(_jumpingEffectPool, _positions[index]);
  if (!jump) return;
  const Vector3 way = _positions[index] - _positions[index - 1];
  jump->Transform().SetLocalRotation(std::atan2(way.Y, way.X) * kDegrees);
  jump->Transform().SetLocalScale({Length(way) / _referenceScale, 1, 1});
}

Platform::GameObject* ItemJumping::Spawn(const Pool& pool, const Vector3& position) const {
  Platform::GameObject* const object = pool ? pool->GetOrCreate(&Object()) : nullptr;
  if (!object) return nullptr;
  object->Transform().SetPosition(position);
  object->SetActive(true);
  return object;
}

void ItemJumping::Cleanup() {
  for (const Pool& pool :
       {std::exchange(_mainEffectPool, {}), std::exchange(_jumpingEffectPool, {})}) {
    if (pool) pool->ReturnAll();
  }
}

void ItemOutline::Describe(Platform::Fields& fields) {
  SkillAnimationEffect::Describe(fields);
  fields.Optional(FIELDS(_effectTemplate));
}

void ItemOutline::InitInternal(const Flight& flight) {
  SetSpeed(flight.Speed);
  _effectsSpawned = false;
}

void ItemOutline::SetNormalizedPosition(float /*progress*/) {
  if (std::exchange(_effectsSpawned, true) || !Data() || !_effectTemplate) return;
  VanticGrid& grid = Controller().VanticGrid();
  auto color = Battle::ElementColor::Red;
  if (const auto slot = TargetSlot()) {
    const Battle::ItemBase* const item =
        grid.Grid().GetSlot(*slot)->GetTopItem({&Battle::ItemsGenerator::kClass});
    const auto* const tile = item ? item->As<Battle::ColorItem>() : nullptr;
    if (tile) color = tile->Color();
  }
  _pool = Controller().PrefabPoolsManager().GetPool(_effectTemplate.Get(),
                                                    static_cast<uint32_t>(CommandsCount()));
  for (const auto& command : *Data()->ChainedCommands) {
    const auto* const creation = command->As<Battle::CommandCreateItem>();
    Platform::GameObject* const outline =
        creation && _pool ? _pool->GetOrCreate(&Object()) : nullptr;
    if (!outline) continue;
    outline->Transform().SetPosition(grid.GetPosition(creation->Position));
    if (auto* const colors = outline->Get<Ui::MultiSwitch>()) colors->SetState(color);
    outline->SetActive(true);
  }
}

void ItemOutline::Cleanup() {
  if (const Pool pool = std::exchange(_pool, nullptr)) pool->ReturnAll();
}

void SkillEffect::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_animationEffect));
}

void SkillEffect::Setup(const SkillAnimationEffect::SkillData* skillData,
                        VanticSkillsManager& skillsManager) const {
  if (!_animationEffect) return;
  if (skillData) {
    _animationEffect->SetSkillData(*skillData, skillsManager);
  } else {
    _animationEffect->ClearSkillData();
  }
}

}  // namespace Brannick::BattleScene
