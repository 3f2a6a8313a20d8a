#pragma once

#include <cstdint>
#include <memory>

#include "data/tables/static/items.h"
#include "model/events/milestones.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Ostrel::Vantic {
class EmptyGraphics;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class CurrencyAnimationManager;
class MultiSwitch;
class RewardEntryBehaviour;
class RewardsEntriesTooltipOpener;
class RewardsTooltipOpener;

using MilestonePointer = std::shared_ptr<Model::QuestMilestone>;

// Shows one of several milestones. The player gets rewards for reaching it.
class MilestoneGridItem : public SceneObject {
 public:
  // Shows whether the player's current points are enough for the milestone.
  virtual void Setup(const MilestonePointer& milestone) = 0;
  // Shows whether `points` are enough, for lists in which the points count up to the player's
  // current ones.
  virtual void Setup(const MilestonePointer& milestone, uint32_t points) = 0;
};

// Shows the milestone's rewards in a tooltip. Once the milestone is reached, a tap claims them.
class QuestMilestoneGridItem : public MilestoneGridItem {
 public:
  enum class State : int32_t { Locked, ToClaim, Claimed };

  void Setup(const MilestonePointer& milestone) override;
  void Setup(const MilestonePointer& milestone, uint32_t points) override;
  void OnClickMilestone();
  void SetHighlight(bool value) const;
  void SetAnimatorState() const;

  // For milestones of the type FriendsCount, this is the number of friends or of players whom the
  // player has invited, whichever is higher.
  uint32_t CurrentPoints() const;
  bool IsClaimed() const { return _isClaimed; }
  bool IsToClaim() const { return _isToClaim; }
  const MilestonePointer& Milestone() const { return _milestone; }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  void ShowRewards(const FlatBuffersNetworkResponse& answer) const;

  Platform::Handle<Platform::Label> _amount;
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<RewardsTooltipOpener> _rewards;
  Platform::Handle<RewardsEntriesTooltipOpener> _rewardsEntriesTooltipOpener;
  Platform::Handle<Ostrel::Vantic::EmptyGraphics> _tooltipGraphics;
  Platform::Handle<MultiSwitch> _switchHighlight;
  Platform::Handle<CurrencyAnimationManager> _currencyAnimationManager;
  float _currencyAnimationRatioDivider = 40;
  Tables::ItemType _itemTypeToAnimate = Tables::ItemType::QuestPassPoints;
  bool _runSetupOnMilestoneCollect = true;

  // Set at run time, not by layouts.
  MilestonePointer _milestone;
  bool _waitingForResponse = false;
  bool _setupComplete = false;
  bool _isClaimed = false;
  bool _isToClaim = false;
};

class QuestMilestoneGridCollectionSlot : public BasicGridCollectionSlot<Model::QuestMilestone> {
 public:
  // Makes the list's milestones use these points instead of those that the player has.
  struct CustomCurrentPointsConfig : GridTypes<Model::QuestMilestone>::SlotConfig {
    uint32_t CurrentAmountOfPoints = 0;
  };

  MilestoneGridItem* Milestone() const { return _questMilestoneGridItem.Get(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<MilestoneGridItem> _questMilestoneGridItem;
};
using QuestMilestoneGridCollection = ShortCollectionOf<QuestMilestoneGridCollectionSlot>;

}  // namespace Brannick::Ui
