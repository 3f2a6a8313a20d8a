#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "data/tables/static/items.h"
#include "platform/frame/routine.h"
#include "screens/progress/quest_cards.h"
#include "ui/cards/rewards/milestones.h"

namespace Brannick::Model {
class ItemInstance;
}

namespace Brannick::Ui {

class CurrencyAnimationManager;
class GenericTimerBehaviour;

// The quests of one type, with a countdown to the next ones. While a quest is being claimed, the
// list doesn't change, so that its card can disappear first.
class GenericQuestsContainer : public SceneObject {
 public:
  using Card = Model::PlayerQuests::Card;
  using Cards = Model::PlayerQuests::Cards;

  virtual Tables::QuestType QuestType() const = 0;
  // Returns when new quests replace the current ones, in seconds of server time. 0 means never.
  virtual int64_t ReloadTimestamp() const = 0;
  virtual Cards Quests() const;
  virtual void MarkAsSeen() {}
  virtual void Refresh(bool animate);

  void Claim(GenericQuestSlotBehaviour& card);
  bool IsClaiming() const { return _isClaiming; }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;
  virtual ExtendableGridCollection<Model::QuestsScreenCardData>& Grid() const = 0;
  // Called once the card of a claimed quest has shrunk. Points can now start to fly.
  virtual void OnCardGone(GenericQuestSlotBehaviour& /*card*/) {}

 private:
  void CountToReload();
  void OnQuestsUpdated();
  Platform::Routine RefreshAtEndOfFrame();
  Platform::Routine RemoveCard(Platform::Handle<GenericQuestSlotBehaviour> card);
  void EndClaim();

  Platform::Handle<GenericTimerBehaviour> _timer;
  float _shrinkDuration = 0.2F;

  // Set at run time, not by layouts.
  bool _isClaiming = false;
};

class QuestsContainer : public GenericQuestsContainer {
 public:
  Tables::QuestType QuestType() const override { return Tables::QuestType::Quest; }
  int64_t ReloadTimestamp() const override { return 0; }
  void Refresh(bool animate) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  ExtendableGridCollection<Model::QuestsScreenCardData>& Grid() const override { return *_grid; }

 private:
  Platform::Handle<CollectionOf<QuestSlotBehaviour>> _grid;
  Platform::Handle<MultiSwitch> _noQuestsSwitch;
};

// The milestones of a track, positioned by their required points.
class QuestMilestonesBehaviour : public SceneObject {
 public:
  using List = Model::QuestMilestones::List;

  // Shows the milestones as if the player had this number of points.
  void Setup(List milestones, uint32_t points);
  const List& Milestones() const { return _milestones; }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Show(GridTypes<Model::QuestMilestone>::SlotConfigPointer config);
  void Place(const MilestonePointer& milestone, GridCollectionSlot<Model::QuestMilestone>& slot);

  Platform::Handle<Platform::RectTransform> _rectTransform;
  Platform::Handle<QuestMilestoneGridCollection> _grid;
  Platform::Vector2 _offset;
  bool _highlightHighestMilestone = true;

  // Set at run time, not by layouts.
  List _milestones;
};

// The daily or weekly quests, with a track for the points that they give.
class TemporaryQuestsContainer : public GenericQuestsContainer {
 public:
  virtual Tables::ItemType RequiredItemType() const = 0;
  virtual Tables::MilestoneType MilestoneType() const = 0;

  // Quests that were already claimed come last.
  Cards Quests() const override;
  void Refresh(bool animate) override;
  // Called when the first flying point arrives.
  void OnFirstReached();
  void Describe(Platform::Fields& fields) override;

 protected:
  ExtendableGridCollection<Model::QuestsScreenCardData>& Grid() const override { return *_grid; }
  void OnCardGone(GenericQuestSlotBehaviour& card) override;
  void CustomOnDisable() override;

 private:
  std::shared_ptr<Model::ItemInstance> PointsItem() const;
  void Show(uint32_t points);
  void AnimateProgress();
  void OnProgress();

  Platform::Handle<CollectionOf<PointsQuestSlotBehaviour>> _grid;
  Platform::Handle<QuestMilestonesBehaviour> _milestones;
  Platform::Handle<Platform::Label> _pointsAmount;
  Platform::Handle<DynamicProgressBar> _dynamicProgress;
  Platform::Handle<CurrencyAnimationManager> _animationManager;

  // Set at run time, not by layouts.
  bool _isFlying = false;
  bool _isAnimating = false;
  uint32_t _displayedAmountOfPoints = 0;
  uint32_t _currentAmountOfPoints = 0;
  uint32_t _pointsCap = 0;
  std::deque<uint32_t> _thresholds;  // points of milestones that the bar has yet to pass
};

class DailyQuestsContainer : public TemporaryQuestsContainer {
 public:
  Tables::QuestType QuestType() const override { return Tables::QuestType::DailyQuest; }
  int64_t ReloadTimestamp() const override;
  Tables::ItemType RequiredItemType() const override { return Tables::ItemType::QuestDailyPoints; }
  Tables::MilestoneType MilestoneType() const override { return Tables::MilestoneType::DailyQuest; }
  void MarkAsSeen() override;
};

class WeeklyQuestsContainer : public TemporaryQuestsContainer {
 public:
  Tables::QuestType QuestType() const override { return Tables::QuestType::WeeklyQuest; }
  int64_t ReloadTimestamp() const override;
  Tables::ItemType RequiredItemType() const override { return Tables::ItemType::QuestWeeklyPoints; }
  Tables::MilestoneType MilestoneType() const override {
    return Tables::MilestoneType::WeeklyQuest;
  }
  void MarkAsSeen() override;
};

}  // namespace Brannick::Ui
