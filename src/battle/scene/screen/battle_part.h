#pragma once

#include <vector>

#include "battle/engine/core/forward.h"
#include "battle/scene/forward.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class Transform;
}

namespace Brannick::BattleScene {

// A view on the battle screen that takes part in each battle. The tree of the panel lists all of
// them: in this order they begin, and so they hear of records.
class IBattlePart {
 public:
  virtual ~IBattlePart() = default;

  // Those that it stands for, when it is a group; they are told by it.
  virtual const std::vector<Platform::Handle<IBattlePart>>* Parts() const { return nullptr; }

  // A look at both sides, in which the player chooses his team.
  virtual void PreBattleInit(BattleScene::VanticGameController& /*controller*/) {}
  // The fight.
  virtual void Init(BattleScene::VanticGameController& /*controller*/) {}
  // Ends its routines and gives back all views. The battle may be gone right after it.
  virtual void ReturnToPool() {}

  // The fight waits while this is so.
  virtual bool IsLoadingAssets() const { return false; }
  // The screen has turned into the fight, and the player may act.
  virtual void OnBattleStart() {}
  // He came back from another screen to the look at both sides.
  virtual void ResumePreBattle() {}
  // The screen is hidden or closes: tooltips, drags and choices end.
  virtual void OnHide() {}

  // He tapped the grid, or used a skill or an item.
  virtual void OnPlayerAction() {}
  // All has been played, and it is his move.
  virtual void OnPlayerTurn() {}
  virtual void OnAutoBattleChanged(bool /*isOn*/) {}
  virtual void OnSkillUsed(VanticBattleHero& /*hero*/) {}

  // Where effects of the caster's skill begin; null when it isn't shown here.
  virtual Platform::Transform* FindCaster(const Battle::ISkillCaster& /*caster*/) const {
    return nullptr;
  }
};

// A part to whose counters tiles of some kinds fly before they burst.
class IItemCollector {
 public:
  virtual ~IItemCollector() = default;
  virtual bool IsNeedAnimation(const Battle::ItemBase& item) const = 0;
  // Moves the view there; its burst waits for the routine.
  virtual Platform::RoutineHandle PlayAnimation(VanticItemBase& vanticItem) = 0;
};

}  // namespace Brannick::BattleScene
