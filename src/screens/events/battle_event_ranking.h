#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "platform/animation/tween.h"
#include "platform/frame/routine.h"
#include "screens/events/event_panel.h"
#include "ui/cards/rankings/ranking_rows.h"

namespace Brannick::Ui {

// Calls `onFinish` at once if the ranking is already known. With `sendRequest`, also calls it after
// the server has answered, with null if there is still no ranking.
void FindRanking(const EventPointer& event, const Model::RankingsCache::OnFinish& onFinish,
                 bool sendRequest);

// The whole ranking, with the player's own row pinned to the bottom.
class EventRankingList : public SceneObject {
 public:
  void ShowLoading() const;
  // An empty ranking doesn't change the rows.
  void Show(const std::shared_ptr<Model::Ranking>& ranking) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<RankingGridCollection> _grid;
  Platform::Handle<CurrentPlayerRankingSlotBehaviour> _playerSlot;
  Platform::Handle<MultiSwitch> _loading;
  Platform::Handle<MultiSwitch> _emptyRanking;
};

// Shows the first place, and the player between his neighbours. If his place has changed, he moves
// to the new one, past everybody in between.
class BattleEventRankingPreviewAnimation : public SceneObject {
 public:
  // Returns in which of the visible rows the player is. Rows and places count from 0. The place is
  // a fraction while he moves from one to the next.
  static float RowOfPlayer(float place, int32_t players);

  void Show(const std::shared_ptr<Model::Ranking>& ranking);
  // Shows the player at his previous place, and returns it.
  float ShowBefore(const std::shared_ptr<Model::Ranking>& ranking, int32_t lastPosition);
  // Moves the player from his previous place to the current one.
  void UpdateRanking(const std::shared_ptr<Model::Ranking>& ranking, int32_t lastPosition,
                     Base::Callback<void()> onFinish);
  bool IsAnimating() const { return _move.IsPlaying(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  void SetPlace(float place);
  void ShowRow(EventRankingSlotBehaviour& slot,
               const PlayerRankingSlotBehaviour::Position& position, float place, float row) const;

  Platform::Handle<EventRankingSlotBehaviour> _firstPlace;
  Platform::Handle<EventRankingSlotBehaviour> _playerSlot;
  std::vector<Platform::Handle<EventRankingSlotBehaviour>> _others;

  // Set at run time, not by layouts.
  // Kept during the whole move, because the server's next answer changes the ranking.
  PlayerRankingSlotBehaviour::Position _player;               // null if he has no place
  std::vector<PlayerRankingSlotBehaviour::Position> _rivals;  // everybody but the player
  float _place = 0;
  Platform::Tween _move;
};

class BattleEventRankingPreview : public SceneObject {
 public:
  void Setup(const EventPointer& event);
  // While this is true, the player is shown at his previous place, so that he only moves once he
  // can watch it.
  void SetHeld(bool isHeld);
  void ShowRanking();
  void OnApplicationFocus(bool hasFocus) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void UpdateRanking(bool sendRequest);
  void UpdateRankingPreview();

  Platform::Handle<BattleEventRankingPreviewAnimation> _animation;
  Platform::Handle<MultiSwitch> _loading;
  Platform::Handle<MultiSwitch> _emptyRanking;  // 0 if nobody is in the ranking

  // Set at run time, not by layouts.
  EventPointer _playerEvent;
  std::shared_ptr<Model::Ranking> _ranking;
  bool _waitingForResponse = false;
  bool _isAnswered = false;
  bool _isHeld = false;
};

}  // namespace Brannick::Ui
