#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/send.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "data/tables/player/rewards.h"
#include "model/records/reward_entry_slot.h"
#include "net/contract/network_request.h"

namespace Brannick::Setup {

// The one of the last run, if that ended before the player heard of its end.
struct LastBattle {
  bool IsWon = false;  // else it was cut short
  uint64_t EventId = 0;
  Tables::Rewards Answer;

  std::vector<Model::RewardEntrySlot> Rewards(const Data::DataRoot& data) const;
};

// Sees to it that no fight ends without a word. The server hears how it ended, if need be from the
// next run of the game, and the player what has become of one that the game's own end cut short.
class BattleReports final : public Base::Living {
 public:
  explicit BattleReports(const ServiceLocator& services) : _services(services) {}

  // The server has been paid for a fight, and waits for its report.
  void OnFightBegun();
  // The player has left it, with a report or without.
  void OnFightLeft() const;

  // The report lies on the device until the server has answered it.
  Sent Send(Net::RequestPointer report) const;

  // What the last run left behind. Before the login: until then the server knows a report that it
  // has answered already, and answers alike.
  void FinishLastBattle(Base::Callback<void()> finished);

  // Nothing when there is none that the player has to hear of.
  const std::optional<LastBattle>& News() const { return _news; }
  void OnTold() { _news.reset(); }

 private:
  const ServiceLocator& _services;
  std::optional<LastBattle> _news;
};

}  // namespace Brannick::Setup
