/*
 * Counts the items that the player collects in a battle and shows what dead enemies drop.
 * CollectablesManager builds one counter view per configured item kind, matches items to counters,
 * and flies an object to its counter. A count goes up when the flight ends, not when it starts, so
 * the counts that CustomRewards passes on leave out items still in the air. EnemyDropManager
 * reacts to hero deaths, creates a picture for each drop, and asks CollectablesManager, found
 * through the controller, to fly it.
 */
#include "battle/scene/collectables/collectables.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "battle/engine/grid/constructor_data.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<Collectable, CollectablesManager, EnemyDropManager> registered;

}  // namespace

void Collectable::Init(const Setup::CollectableData& data, const VanticGameController& controller) {
  // The count restarts at zero, so a view that is set up again doesn't keep the count from its
  // previous use.
  _collected = {data, 0};
  ShowItem(*_itemInstance, *data.Item, controller);
  ShowCount();
}

void Collectable::AddOne() {
  ++_collected.CounterValue;
  ShowCount();
  _bump->Bump();
}

void Collectable::ShowCount() const {
  _counter->SetText({_collected.CounterValue});
}

Platform::Transform& Collectable::ItemContainer() const {
  return _itemInstance->Transform();
}

void Collectable::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_itemInstance, _counter, _bump));
}

void CollectablesManager::Init(BattleScene::VanticGameController& controller) {
  // Clears the earlier state first, because PreBattleInit also runs Init. A later Init then
  // rebuilds the counters from zero instead of adding a second set.
  ReturnToPool();
  const auto& kinds = controller.VanticBattleGameConfig().CollectablesData;
  _hasCollectablesSwitch->SetState(!kinds.empty());
  if (kinds.empty()) return;
  _collectables.SetPool(PoolOf(controller, "Collectable"));
  for (const Setup::CollectableData& data : kinds) {
    if (auto* const view = _collectables.Add(*_collectablesContainer)) view->Init(data, controller);
  }
}

void CollectablesManager::ReturnToPool() {
  // Fly uses its target counter after its wait, so the flights stop before the pool is taken away.
  _routines.Stop();
  _collectables.SetPool(nullptr);
}

Collectable* CollectablesManager::GetCollectable(const Battle::ItemBase& item) const {
  const auto found = std::ranges::find_if(_collectables.All(), [&](const auto& view) {
    const Battle::ItemBase& wanted = *view->Collected().CollectableData.Item;
    // The first counter whose item the comparer accepts is used. Without a match, the result is
    // null, which makes IsNeedAnimation false and PlayAnimation return an empty handle.
    return Battle::ItemEqualityComparer::Equals(&wanted, &item);
  });
  return found == _collectables.All().end() ? nullptr : found->Get();
}

Platform::RoutineHandle CollectablesManager::PlayAnimation(Platform::GameObject& object,
                                                           const Battle::ItemBase& item) {
  Collectable* const target = GetCollectable(item);
  if (!target) return {};
  return _routines.Start(Fly(&object.Transform(), target));
}

Platform::RoutineHandle CollectablesManager::PlayAnimation(VanticItemBase& vanticItem) {
  return PlayAnimation(vanticItem.Object(), *vanticItem.Item());
}

// The tween and the wait take the same time, so the counter rises as the object arrives. The
// target position is read once at the start, so the flight doesn't follow a counter that moves.
// Each flight has its own DrawOrderChanger, so ending one doesn't restore the draw order of
// another.
Platform::Routine CollectablesManager::Fly(Platform::Handle<Platform::Transform> object,
                                           Target target) {
  DrawOrderChanger lift;
  lift.ChangeDrawOrderForCanvas(&object->Object(),
                                {LayerOf(Object()), _drawOrderForAnimation, true});
  Platform::Tweens::Position(*object, target->ItemContainer().Position(), _moveAnimationTime)
      .SetEase(_moveAnimationCurve);
  co_await Platform::WaitSeconds(_moveAnimationTime);
  PlaySound(Sounds::Item);
  target->AddOne();
  lift.RestoreDrawOrder();
}

std::vector<Setup::CollectedItems> CollectablesManager::Collected() const {
  std::vector<Setup::CollectedItems> collected;
  for (const auto& view : _collectables.All())
    collected.push_back(view->Collected());
  return collected;
}

void CollectablesManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_collectablesContainer, _hasCollectablesSwitch, _drawOrderForAnimation,
                _moveAnimationTime, _moveAnimationCurve));
}

std::vector<Model::RewardEntrySlot> CustomRewards(BattleScene::VanticGameController& controller) {
  const auto& provider = controller.VanticBattleGameConfig().CustomRewardsProvider;
  const auto* const manager = controller.FindPart<CollectablesManager>();
  // Without a provider in the config or a manager among the parts, the result is an empty list.
  return provider && manager ? provider->GetCustomRewards(manager->Collected())
                             : std::vector<Model::RewardEntrySlot>();
}

void EnemyDropManager::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &EnemyDropManager::HeroDie);
}

void EnemyDropManager::ReturnToPool() {
  // The order matters: ShowDrop uses _controller and edits _enemyDropList after its waits, so the
  // routines stop before both are cleared.
  _routines.Stop();
  for (const auto& drop : std::exchange(_enemyDropList, {}))
    if (drop) Destroy(drop.Get());
  _controller = nullptr;
}

bool EnemyDropManager::HeroDie(const Battle::CommandHeroDie& command) {
  const auto* const data =
      _controller->VanticBattleGameConfig().BattleHeroesData.Find(command.Hero);
  const auto* const view = _controller->VanticEnemiesHeroes().GetVanticBattleHero(command.Hero);
  if (!command.Hero->AsEnemy() || !data || !view) return false;
  for (const Setup::EnemyDropData& drop : data->EnemyDropData)
    _routines.Start(ShowDrop(drop, view->DropStartPosition().Position()));
  return false;
}

// Takes its parameters by value, because the routine resumes after HeroDie has returned. With the
// default times, a drop pops up for 0.5 seconds and flies for 1 second, so its counter rises after
// about 1.5 seconds.
Platform::Routine EnemyDropManager::ShowDrop(Setup::EnemyDropData data, Platform::Vector3 start) {
  Platform::GameObject& drop =
      Platform::GameObject::Create("EnemyDrop", &_controller->AnimationsContainer());
  // The object may be destroyed during a wait, so later steps check this handle instead of using
  // the reference.
  const Platform::Handle<Platform::GameObject> handle(&drop);
  _enemyDropList.push_back(handle);
  drop.Transform().AsRectangle()->SetSize({64, 64});
  drop.Transform().SetPosition(start);
  ShowItem(drop.Add<VanticItemPicture>(), *data.Item, *_controller);
  drop.Transform().SetLocalScale({0.2F, 0.2F, 1});
  Platform::Tweens::Scale(drop.Transform(), 1, _showSeconds).SetEase(Platform::Ease::OutBack);
  co_await Platform::WaitSeconds(_showSeconds);
  auto* const manager = _controller->FindPart<CollectablesManager>();
  if (handle && manager && manager->IsNeedAnimation(*data.Item)) {
    const Platform::RoutineHandle flight = manager->PlayAnimation(*handle, *data.Item);
    // Waits for the flight to end, because the object that is flying is destroyed below.
    co_await Platform::WaitWhile([&flight] { return flight.IsRunning(); });
  }
  std::erase(_enemyDropList, handle);
  if (handle) Destroy(handle.Get());
}

void EnemyDropManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_showSeconds));
}

}  // namespace Brannick::BattleScene
