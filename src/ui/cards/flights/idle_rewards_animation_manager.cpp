/*
 * Turns a list of claimed rewards into flights of pictures and reports when the last one has
 * landed. `CreateAnimation` sorts the rewards by manager into an `Effect`, `Fly` starts its
 * flights one after another, and each landing raises a shared count until `Finish` closes the
 * effect. `_running` and `_effects` describe the same set of open effects, so they change
 * together. Several effects can be open at once, each with its own input block and callback.
 * Disabling the object closes all that are still open.
 */
#include "ui/cards/flights/idle_rewards_animation_manager.h"

#include <algorithm>

#include "app/contract/input_blocker.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "model/items/item_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<IdleRewardsAnimationManager> registered;

IInputBlocker* Blocker() {
  auto* const panels = SceneObject::Services().PanelsManager();
  return panels ? panels->InputBlocker() : nullptr;
}

}  // namespace

// One burst and the manager that plays it. `Fly` tests the handle again just before the start,
// because flights start at different times.
struct IdleRewardsAnimationManager::Flight {
  Platform::Handle<CurrencyAnimationManager> Manager;
  CurrencyAnimationConfig Config;
};

// The state of one call of `CreateAnimation`. Also owns the input block, which lasts until the
// animation has ended.
struct IdleRewardsAnimationManager::Effect : Base::Living {
  // In starting order: currencies first, then the heroes' burst, then the burst of other items.
  std::vector<Flight> Flights;
  // Landed flights, including those skipped because their manager was gone. The effect ends when
  // this equals the size of `Flights`.
  size_t Completed = 0;
  bool IsFinished = false;
  Base::Callback<void()> OnFinished;
};

IdleRewardsAnimationManager::Rewards IdleRewardsAnimationManager::GetRewards() {
  Rewards rewards;
  const auto& services = Services();
  for (const Tables::RewardEntry& entry : services.DataRoot()->Rewards().Collection())
    rewards.push_back(Model::RewardEntrySlot::From(entry, *services.DataRoot()));
  return rewards;
}

IdleRewardsAnimationManager::Rewards IdleRewardsAnimationManager::GetRewards(
    const FlatBuffersNetworkResponse& answer) {
  return answer.WasTypeUpdated<Tables::Rewards>() ? GetRewards() : Rewards();
}

// A currency counter takes precedence over the hero and item bursts, the same order in which
// `CreateAnimation` sorts rewards.
CurrencyAnimationManager* IdleRewardsAnimationManager::ManagerOf(
    const Model::RewardEntrySlot& reward) const {
  if (auto* const counter = CounterOf(reward)) return counter;
  return reward.HeroTemplateId != 0 ? _heroManager.Get() : _itemManager.Get();
}

// Null can mean an unknown template, an item that isn't a currency, or a currency whose counter
// isn't set. `CreateAnimation` treats all three alike, so gems without a gem counter fly in the
// items' burst.
CurrencyAnimationManager* IdleRewardsAnimationManager::CounterOf(
    const Model::RewardEntrySlot& reward) const {
  const auto item = Services().DataRoot()->ItemsTemplates().Find(reward.ItemTemplateId);
  if (!item) return nullptr;
  switch (item->Data().Type()) {
    case Tables::ItemType::Gem:
      return _gemManager.Get();
    case Tables::ItemType::Gold:
      return _goldManager.Get();
    case Tables::ItemType::Elixir:
      return _elixirManager.Get();
    case Tables::ItemType::Energy:
      return _energyManager.Get();
    default:
      return nullptr;
  }
}

void IdleRewardsAnimationManager::HoldCounters() const {
  for (const auto& manager : {_gemManager, _goldManager, _elixirManager, _energyManager})
    if (manager) manager->HoldCounter();
}

void IdleRewardsAnimationManager::ReleaseCounters() const {
  for (const auto& manager : {_gemManager, _goldManager, _elixirManager, _energyManager})
    if (manager) manager->ReleaseCounter();
}

// Uses a default spawn point and the layout's `_defaultValue` as the ratio.
void IdleRewardsAnimationManager::CreateAnimation(Base::Callback<void()> onFinished) {
  CreateAnimation(GetRewards(), {}, _defaultValue, std::move(onFinished));
}

// Starts one flight for each currency, even if several rewards contain it.
void IdleRewardsAnimationManager::CreateAnimation(const Rewards& rewards,
                                                  Platform::Vector3 spawnPoint, float ratio,
                                                  Base::Callback<void()> onFinished) {
  const auto effect = std::make_shared<Effect>();
  effect->OnFinished = std::move(onFinished);
  std::vector<uint64_t> heroes;
  std::vector<uint64_t> others;
  for (const Model::RewardEntrySlot& reward : rewards) {
    auto* const manager = CounterOf(reward);
    if (!manager) {
      (reward.HeroTemplateId != 0 ? heroes : others).push_back(PictureOf(reward));
    } else if (std::ranges::none_of(effect->Flights, [&](const Flight& flight) {
                 return flight.Manager.Get() == manager;
               })) {
      effect->Flights.push_back({manager, {.Ratio = ratio}});
    }
  }
  // One particle per picture: three heroes and two other items give two flights with 3 and 2
  // particles. A burst without pictures or without a manager is left out, so nothing waits for it.
  const auto add = [&](const auto& manager, const std::vector<uint64_t>& pictures) {
    if (pictures.empty() || !manager) return;
    effect->Flights.push_back(
        {manager, {.ParticlesCount = static_cast<int32_t>(pictures.size()), .Pictures = pictures}});
  };
  add(_heroManager, heroes);
  add(_itemManager, others);
  // Registered before the early exit below, because `Finish` lowers the count and erases the entry
  // in every case. Otherwise an effect without flights would take `_effects` from 0 to -1.
  ++_effects;
  _running.push_back(effect);
  // With nothing to play, `onFinished` runs before this method returns, so callers must be ready
  // for that.
  if (effect->Flights.empty() || !_animationRoot || !Object().IsActiveInHierarchy()) {
    return Finish(effect);
  }
  _animationRoot->SetPosition(spawnPoint);
  // The effect itself is the key of the block, so overlapping animations don't lift each other's.
  if (auto* const blocker = Blocker()) {
    blocker->Block(InputBlockReason::WaitingForAnimation, *effect);
  }
  StartRoutine(Fly(effect));
}

// Takes the pointer by value: the coroutine outlives the call, and a reference to the caller's
// pointer would dangle after the first wait.
Platform::Routine IdleRewardsAnimationManager::Fly(std::shared_ptr<Effect> effect) {
  for (const Flight& flight : effect->Flights) {
    // The count is raised before `self` is tested, and the handle covers a manager destroyed while
    // pictures are still in the air. With three flights, the third landing calls `Finish`.
    const auto onFlown = [self = Platform::Handle(this), effect] {
      if (++effect->Completed == effect->Flights.size() && self) self->Finish(effect);
    };
    if (flight.Manager) {
      flight.Manager->CreateAnimation(_animationRoot.Get(), flight.Config, onFlown);
    } else {
      // A missing manager counts as landed. Otherwise the count would stay short of the total and
      // input would stay blocked.
      onFlown();
    }
    co_await Platform::WaitSeconds(_animationSpawnOffset);
  }
}

void IdleRewardsAnimationManager::Finish(const std::shared_ptr<Effect>& effect) {
  // A flight can still land after `CustomOnDisable` has closed its effect. This test stops the
  // second call from lowering `_effects` again.
  if (std::exchange(effect->IsFinished, true)) return;
  --_effects;
  // Keeps the effect alive through the erase and the callback, whatever happens to the pointer
  // that `effect` refers to.
  const auto kept = effect;
  std::erase(_running, kept);
  if (auto* const blocker = Blocker()) blocker->Unblock(*kept);
  // Runs last, so that the callback finds the count lowered and the block lifted, and can start a
  // new animation.
  if (const auto finished = std::exchange(kept->OnFinished, {})) finished();
}

void IdleRewardsAnimationManager::CustomOnDisable() {
  // Iterates over a copy, because `Finish` erases from `_running`.
  const auto running = _running;
  for (const auto& effect : running)
    Finish(effect);
  SceneObject::CustomOnDisable();
}

void IdleRewardsAnimationManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_elixirManager, _goldManager, _gemManager, _energyManager, _heroManager,
                         _itemManager));
  fields.SameObject(FIELDS(_animationRoot));
  fields(FIELDS(_animationSpawnOffset, _defaultValue));
}

}  // namespace Brannick::Ui
