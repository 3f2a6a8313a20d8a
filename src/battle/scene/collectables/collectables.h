#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/hud/draw_order_changer.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/setup/kinds/battle_providers.h"
#include "battle/setup/records/combatant_data.h"
#include "platform/animation/curve.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/pools/pooled_views.h"

namespace Platform {
class RectTransform;
}
namespace Brannick::Ui {
class BumpBehaviour;
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticItemPicture;

// The counter for one kind of grid item that the player collects.
class Collectable : public SceneObject {
 public:
  void Init(const Setup::CollectableData& data, const VanticGameController& controller);
  void AddOne();
  const Setup::CollectedItems& Collected() const { return _collected; }
  Platform::Transform& ItemContainer() const;
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowCount() const;

  Platform::Handle<VanticItemPicture> _itemInstance;
  Platform::Handle<Ui::TextSetter> _counter;
  Platform::Handle<Ui::BumpBehaviour> _bump;

  // Set at run time, not by layouts.
  Setup::CollectedItems _collected;
};

// The counters for all items that can be collected in a battle. Collected items fly to their
// counter.
class CollectablesManager : public SceneObject, public IBattlePart, public IItemCollector {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  bool IsNeedAnimation(const Battle::ItemBase& item) const override { return GetCollectable(item); }
  Platform::RoutineHandle PlayAnimation(VanticItemBase& vanticItem) override;
  Platform::RoutineHandle PlayAnimation(Platform::GameObject& object, const Battle::ItemBase& item);
  std::vector<Setup::CollectedItems> Collected() const;
  void Describe(Platform::Fields& fields) override;

 private:
  Collectable* GetCollectable(const Battle::ItemBase& item) const;
  using Target = Platform::Handle<Collectable>;
  Platform::Routine Fly(Platform::Handle<Platform::Transform> object, Target target);

  Platform::Handle<Platform::RectTransform> _collectablesContainer;
  Platform::Handle<Ui::MultiSwitch> _hasCollectablesSwitch;
  int _drawOrderForAnimation = 12001;
  float _moveAnimationTime = 1;
  Platform::Curve _moveAnimationCurve = Platform::Curve::Linear();

  // Set at run time, not by layouts.
  Ui::PooledViews<Collectable> _collectables;
  BattleRoutines _routines;
};

// Returns the rewards that the server doesn't list: a medal in the arena, and collected keys in
// events.
std::vector<Model::RewardEntrySlot> CustomRewards(BattleScene::VanticGameController& controller);

// Shows the items that a dead enemy drops. Each pops up, and flies to its counter if it has one.
class EnemyDropManager : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void Describe(Platform::Fields& fields) override;

 private:
  bool HeroDie(const Battle::CommandHeroDie& command);
  Platform::Routine ShowDrop(Setup::EnemyDropData data, Platform::Vector3 start);

  float _showSeconds = 0.5F;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  std::vector<Platform::Handle<Platform::GameObject>> _enemyDropList;
  // These routines keep running while the defeat screen hides the battle. Otherwise, drops would
  // remain on the board.
  BattleRoutines _routines;
};

}  // namespace Brannick::BattleScene
