#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "app/contract/panel_type.h"
#include "base/ordered_map.h"
#include "data/root/data_cache.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/arena_and_spins.h"
#include "model/events/event_data.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A prize wheel.
class Spin final : public RowWrapper<Spin, Tables::StaticSpinEntity> {
 public:
  Tables::Vector<Tables::SpinSlot> Rewards() const { return Data().SpinSlots(); }
};

class SpinsCache final
    : public Data::ArrayDataCache<Tables::StaticSpins, Spin, &Tables::StaticSpinEntity::Id> {
 public:
  explicit SpinsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is none.
  std::shared_ptr<Spin> GetSpin(uint32_t spinId) { return Find(spinId); }
};

// The server's last answer about a prize wheel.
class SpinResultData final {
 public:
  void Update(const Tables::SpinResult& result) { _result = result; }

  uint32_t Jackpot() const { return _result.JackPot(); }
  // The latest winners of the jackpot.
  Tables::Vector<Tables::JackPotLog> Logs() const { return _result.JackPotLogs(); }

  // The last jackpot that the player has seen during this run of the game.
  std::optional<Tables::JackPotLog> LastSeenJackpotWon;

 private:
  Tables::SpinResult _result;
};

class SpinsResultCache final : public Base::Living {
 public:
  explicit SpinsResultCache(Data::DataRoot& dataRoot);

  // Never null. Returns a new empty result if the server hasn't sent any for this wheel.
  std::shared_ptr<SpinResultData> GetSpinResult(uint32_t id) const;

 private:
  void OnDataUpdated();

  Data::DataRoot& _dataRoot;
  Base::OrderedMap<uint32_t, std::shared_ptr<SpinResultData>> _results;
};

// An event in which the player spins a prize wheel.
class SpinEventData final : public EventData {
 public:
  explicit SpinEventData(EventSource event) : EventData(std::move(event)) {}

  Brannick::PanelType PanelType() const override { return Brannick::PanelType::SpinEventPanel; }
  Components GetComponents() const override { return {}; }

  // Null if there is no such wheel.
  std::shared_ptr<Model::Spin> Spin() const { return Root().SpinsCache().GetSpin(Row().SpinId()); }
};

}  // namespace Brannick::Model
