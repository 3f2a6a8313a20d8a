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

// A component of the battle screen that takes part in every battle. The battle panel's tree lists
// all parts. They are set up, and told about each step of the battle, in the order of this list.
class IBattlePart {
 public:
  virtual ~IBattlePart() = default;

  // The members of a group of parts, or null for a single part. A group forwards all calls to its
  // members.
  virtual const std::vector<Platform::Handle<IBattlePart>>* Parts() const { return nullptr; }

  // Called when the preview begins, in which the player sees both sides and chooses his team.
  virtual void PreBattleInit(BattleScene::VanticGameController& /*controller*/) {}
  // Called to set up the fight.
  virtual void Init(BattleScene::VanticGameController& /*controller*/) {}
  // Ends all routines and returns all views to their pools. The battle may be destroyed right
  // afterwards.
  virtual void ReturnToPool() {}

  // The fight doesn't begin while this returns true.
  virtual bool IsLoadingAssets() const { return false; }
  // Called when the transition into the fight has ended and the player may act.
  virtual void OnBattleStart() {}
  // Called when the player returns to the preview from another screen.
  virtual void ResumePreBattle() {}
  // Called when the screen is hidden or closed. Ends tooltips, drags and choices.
  virtual void OnHide() {}

  // Called when the player or auto battle taps the grid, or uses a skill or an item.
  virtual void OnPlayerAction() {}
  // Called when everything that has happened so far has been shown and the player can make his next
  // move.
  virtual void OnPlayerTurn() {}
  virtual void OnAutoBattleChanged(bool /*isOn*/) {}
  virtual void OnSkillUsed(VanticBattleHero& /*hero*/) {}

  // Returns where effects of the caster's skill begin, or null if this part doesn't show the
  // caster.
  virtual Platform::Transform* FindCaster(const Battle::ISkillCaster& /*caster*/) const {
    return nullptr;
  }
};

// A part of the battle screen with counters for collected items. Some kinds of tiles fly to their
// counter before they burst.
class IItemCollector {
 public:
  virtual ~IItemCollector() = default;
  virtual bool IsNeedAnimation(const Battle::ItemBase& item) const = 0;
  // Moves the view to its counter. The tile bursts when the routine has ended.
  virtual Platform::RoutineHandle PlayAnimation(VanticItemBase& vanticItem) = 0;
};

}  // namespace Brannick::BattleScene
