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

// The ranking of one event, for whoever shows it. Answers at once with what is known, and then with
// what the server says; null when there is none.
void FindRanking(const EventPointer& event, const Model::RankingsCache::OnFinish& onFinish,
                 bool sendRequest);

// All places, with the player's own one pinned to the foot.
class EventRankingList : public SceneObject {
 public:
  void ShowLoading() const;
  // Without any place it keeps the rows that it has.
  void Show(const std::shared_ptr<Model::Ranking>& ranking) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<RankingGridCollection> _grid;
  Platform::Handle<CurrentPlayerRankingSlotBehaviour> _playerSlot;
  Platform::Handle<MultiSwitch> _loading;
  Platform::Handle<MultiSwitch> _emptyRanking;
};

// The first place, and the player between his neighbours. When his place has changed he moves
// there, past all whom he has overtaken.
class BattleEventRankingPreviewAnimation : public SceneObject {
 public:
  // On how many rows below the first one the player stands, of so many players. Places count from
  // 0; between two of them he is on his way.
  static float RowOfPlayer(float place, int32_t players);

  void Show(const std::shared_ptr<Model::Ranking>& ranking);
  // With him in the place where he was before; gives that place.
  float ShowBefore(const std::shared_ptr<Model::Ranking>& ranking, int32_t lastPosition);
  // From there.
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

  // At run time.
  // As they were when he set off: the ranking changes with the server's next answer.
  PlayerRankingSlotBehaviour::Position _player;               // null when he has no place
  std::vector<PlayerRankingSlotBehaviour::Position> _rivals;  // everybody but the player
  float _place = 0;
  Platform::Tween _move;
};

class BattleEventRankingPreview : public SceneObject {
 public:
  void Setup(const EventPointer& event);
  // His place changes once he can look at it.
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
  Platform::Handle<MultiSwitch> _emptyRanking;  // 0 when nobody is in it

  // At run time.
  EventPointer _playerEvent;
  std::shared_ptr<Model::Ranking> _ranking;
  bool _waitingForResponse = false;
  bool _isAnswered = false;
  bool _isHeld = false;
};

}  // namespace Brannick::Ui
