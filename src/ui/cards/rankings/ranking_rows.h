#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "model/events/rankings.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Platform {
class Label;
}

// The rows of all rankings in the game.
namespace Brannick::Ui {

class MultiSwitch;
class PlayerAvatarBehaviour;
class SmallRewardEntryBehaviour;
class TextSetter;

class RankingSlotBehaviour : public SceneObject {};

// Shows a player with his position and score. Each kind of ranking has a subclass for its rows.
class PlayerRankingSlotBehaviour : public RankingSlotBehaviour {
 public:
  using Position = std::shared_ptr<Model::PlayerRankingSlotData>;

  // Null empties the row.
  virtual void Setup(const Position& position);
  // Shows another position for the same player.
  void SetupPosition(int32_t position) const;
  void SetupScore(uint64_t score) const;
  const Position& PlayerRankingSlotData() const { return _shown; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<MultiSwitch> _isActiveSwitch;
  Platform::Handle<MultiSwitch> _isCurrentPlayerSwitch;
  Platform::Handle<MultiSwitch> _positionSwitch;  // states 1 to 3 show medals; 0 for other players
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<Platform::Label> _position;
  Platform::Handle<TextSetter> _formattedPosition;
  Platform::Handle<PlayerAvatarBehaviour> _avatar;

  // Set at run time, not by layouts.
  Position _shown;
};

// Also shows the rewards for the position in the event that the player is playing.
class EventRankingSlotBehaviour : public PlayerRankingSlotBehaviour {
 public:
  void Setup(const Position& position) override;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
};

class BattleEventRankingGridCollectionSlot
    : public BasicGridCollectionSlot<Model::RankingSlotData> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<EventRankingSlotBehaviour> _slot;
};

// A ranking, starting with the first position:
//
//   _grid->Setup(RankingItems(*ranking));
using RankingGridCollection = CollectionOf<BattleEventRankingGridCollectionSlot>;
RankingGridCollection::Items RankingItems(const Model::Ranking& ranking);

// The player's own row. It is pinned to the bottom of a ranking while his position is further down,
// or if he has none.
class CurrentPlayerRankingSlotBase : public SceneObject {
 public:
  // `list` must already show the ranking. A null `ranking` means that there is none.
  void Setup(const std::shared_ptr<Model::Ranking>& ranking, LoopGrid& list);

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  virtual PlayerRankingSlotBehaviour& PlayerSlot() const = 0;

 private:
  void UpdatePlayerSlot();
  bool IsPlayerBelowView() const;
  void OnListChanged(const Ostrel::Core::EventArgs&) { _isListKnown = false; }

  Platform::Handle<MultiSwitch> _playerSlotSwitch;

  // Set at run time, not by layouts.
  Platform::Handle<LoopGrid> _list;
  bool _isListKnown = true;
  std::vector<Platform::Handle<PlayerRankingSlotBehaviour>> _rows;  // the rows in the list
};

// The player's own row, with the same class as the other rows of its ranking.
template <class Row>
class CurrentPlayerRankingSlot : public CurrentPlayerRankingSlotBase {
 public:
  void Describe(Platform::Fields& fields) override {
    CurrentPlayerRankingSlotBase::Describe(fields);
    fields(FIELDS(_playerSlot));
  }

 protected:
  PlayerRankingSlotBehaviour& PlayerSlot() const override { return *_playerSlot; }

 private:
  Platform::Handle<Row> _playerSlot;
};
using CurrentPlayerRankingSlotBehaviour = CurrentPlayerRankingSlot<EventRankingSlotBehaviour>;

}  // namespace Brannick::Ui
