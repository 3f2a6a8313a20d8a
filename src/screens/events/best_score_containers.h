#pragma once

#include <memory>
#include <vector>

#include "screens/events/best_score_event_panel.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/tabs/tabs.h"

// The pages of the best-score event.
namespace Brannick::Ui {

class EventRankingList;

class BestScoreEventTabButton : public TabButtonGeneric {};

class BestScoreEventContainer : public TabInstanceGeneric {
 public:
  virtual void Setup(const EventPointer& event);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  virtual void OnRankingsUpdated(const RankingUpdatedArgs& args) = 0;

  const EventPointer& PlayerEvent() const { return _playerEvent; }
  // Null if the event is of another kind.
  const std::shared_ptr<Model::BestScoreEventData>& EventData() const { return _eventData; }

 private:
  Platform::Handle<BestScoreEventPanel> _eventPanel;

  // Set at run time, not by layouts.
  EventPointer _playerEvent;
  std::shared_ptr<Model::BestScoreEventData> _eventData;
};

// A stage with the player's best score.
class BestScoreStagesGridCollectionSlot : public BasicGridCollectionSlot<Model::Level> {
 public:
  void OnClickFight() { _panel->Fight(*Item()); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& level) override;

 private:
  Platform::Handle<BestScoreEventPanel> _panel;
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<Platform::Label> _cost;
};
using BestScoreStagesGridCollection = CollectionOf<BestScoreStagesGridCollectionSlot>;

// The page with all stages, the player's total score, and his place in the ranking.
class BestScoreEventStagesContainer : public BestScoreEventContainer {
 public:
  using Stages = std::vector<std::shared_ptr<Model::Level>>;

  void Setup(const EventPointer& event) override;
  void Describe(Platform::Fields& fields) override;

  static Stages GetLevels(const Model::BestScoreEventData& event);

 protected:
  void OnRankingsUpdated(const RankingUpdatedArgs& args) override {
    RefreshRankingPosition(args.Ranking.get());
  }

 private:
  // No place, three places with medals, all others.
  static constexpr int32_t kPositionStateCount = 5;

  void ShowScore();
  void ScrollToCurrent(const Stages& stages) const;
  void RefreshRankingPosition(const Model::Ranking* ranking) const;

  Platform::Handle<BestScoreStagesGridCollection> _grid;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<MultiSwitch> _positionSwitch;
  Platform::Handle<Platform::Label> _position;

  // Set at run time, not by layouts.
  CounterAnimation _counterAnimation;
};

class BestScoreEventRankingContainer : public BestScoreEventContainer {
 public:
  void Setup(const EventPointer& event) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void OnRankingsUpdated(const RankingUpdatedArgs& args) override;

 private:
  Platform::Handle<EventRankingList> _ranking;
};

}  // namespace Brannick::Ui
