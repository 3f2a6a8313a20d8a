// The wheels of fortune, and rewards that wait for the player.
#include <algorithm>

#include "base/sort.h"
#include "data/tables/player/rewards_generated.h"
#include "server/answers/common.h"
#include "server/event_calendar.h"
#include "server/events.h"
#include "server/quests.h"
#include "server/rankings.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

// The length of a round in seconds. When it ends, a made-up player wins the jackpot, and a new
// jackpot begins.
constexpr std::int64_t kRound = 7 * 60 * 60;
constexpr std::uint32_t kFirstJackpot = 100;
constexpr std::ptrdiff_t kShownWins = 2;

std::int64_t RoundOf(std::int64_t now) {
  return now / kRound;
}

// Returns the amount that the player's own spins have added to the jackpot of this round.
std::uint32_t PaidInto(const Account& own, std::int64_t round) {
  const auto* const part =
      FindRecord(own.JackpotParts, [&](const auto& each) { return each.Round == round; });
  return part ? part->Paid : 0;
}

void PayInto(Account& own, std::int64_t round, std::uint32_t amount) {
  // Forgets older rounds, because only the last two winners are listed.
  std::erase_if(own.JackpotParts, [&](const auto& each) { return each->Round < round - 2; });
  const auto isIt = [&](const auto& each) { return each.Round == round; };
  auto* part = FindRecord(own.JackpotParts, isIt);
  if (!part) {
    part = own.JackpotParts.emplace_back(std::make_unique<Schema::JackpotPartT>()).get();
    part->Round = round;
  }
  part->Paid += amount;
}

// The jackpot grows from the start of the round, and starts again when the player wins it.
std::uint32_t JackpotAt(const Account& own, std::int64_t round, std::int64_t time) {
  constexpr std::int64_t kSecondsOfGem = 45;
  std::int64_t begin = round * kRound;
  for (const auto& win : own.JackpotWins)
    if (RoundOf(win->Ts) == round) begin = std::max(begin, win->Ts);
  // `round * 37 % 83` gives two winners in a row different amounts.
  return kFirstJackpot +
         static_cast<std::uint32_t>(round * 37 % 83 + (time - begin) / kSecondsOfGem) +
         PaidInto(own, round);
}

Tables::StaticSpinEntity SpinOf(PlayerCall& call) {
  const auto spin = FindById(call.World.Data.Get<Tables::StaticSpins>(),
                             call.Request.Get<std::uint64_t>("spin_id"));
  const auto isItsEvent = [&](const auto& record) {
    const auto event = FindEvent(call.World, record->EventId);
    return event && spin && event->Row.SpinId() == spin->Id() && IsEventOpen(call, record->EventId);
  };
  if (!std::ranges::any_of(call.Account.Events, isItsEvent)) {
    throw EventEnded();
  }
  return *spin;
}

// Adds the jackpot and its last two winners, the newest last. `slot` is the number of the slot on
// which the wheel has stopped, or 0.
void AddState(PlayerCall& call, const Tables::StaticSpinEntity& spin, std::size_t slot) {
  Records::SpinResultT result;
  result.Id = spin.Id();
  if (slot != 0) result.Slots.push_back(static_cast<std::uint8_t>(slot));
  const auto& own = call.Account;
  const std::int64_t current = RoundOf(call.Now);
  result.JackPot = JackpotAt(own, current, call.Now);
  auto& wins = result.JackPotLogs;
  for (const std::int64_t round : {current - 1, current}) {
    auto& win = *wins.emplace_back(std::make_unique<Records::JackPotLogT>());
    win.Player = NameOfOther(static_cast<std::uint64_t>(round) * 31);
    // The jackpot of the previous round is won at the moment when this round starts.
    win.TimeTs = round * kRound;
    win.Amount = JackpotAt(own, round - 1, win.TimeTs);
    const auto heroes = call.World.Data.Get<Tables::StaticHeroes>().Collection();
    win.AvatarFile = heroes[static_cast<std::size_t>(round) % heroes.size()]->PlayerAvatarFile();
  }
  for (const auto& each : own.JackpotWins) {
    auto& win = *wins.emplace_back(std::make_unique<Records::JackPotLogT>());
    win.Player = own.Player->Name;
    win.PlayerId = own.Player->Id;
    win.Amount = each->Amount;
    win.TimeTs = each->Ts;
    win.AvatarFile = own.Player->AvatarFile;
  }
  Base::StableSort(wins, [](const auto& a, const auto& b) { return a->TimeTs < b->TimeTs; });
  wins.erase(wins.begin(), wins.end() - kShownWins);
  call.Answer.Add(result);
}

void GetJackpot(PlayerCall& call) {
  AddState(call, SpinOf(call), 0);
}

void Spin(PlayerCall& call) {
  const auto spin = SpinOf(call);
  if (call.Request.Get<int>("ntimes") != 1) throw Refusal("R_TOO_MANY");
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Pay(call, spin.SpinCurrencyItem() != 0 ? spin.SpinCurrencyItem() : settings.ItemGemsId(),
      spin.SpinCost());
  auto& own = call.Account;
  const std::int64_t round = RoundOf(call.Now);
  PayInto(own, round,
          static_cast<std::uint32_t>(static_cast<float>(spin.SpinCost()) *
                                     spin.JackPotPercentage() / 100));

  const auto drawn = DrawSlot(spin, call.World.Random);
  const auto slot = *spin.SpinSlots()[drawn];
  Rewards rewards(call);
  if (slot.IsJackPot()) {
    const std::uint32_t jackpot = JackpotAt(own, round, call.Now);
    auto& win = *own.JackpotWins.emplace_back(std::make_unique<Schema::JackpotWinT>());
    win.Amount = jackpot;
    win.Ts = call.Now;
    if (std::ssize(own.JackpotWins) > kShownWins) own.JackpotWins.erase(own.JackpotWins.begin());
    std::erase_if(own.JackpotParts, [&](const auto& each) { return each->Round == round; });
    rewards.AddItem(slot.ItemId(), jackpot);
  } else if (slot.HeroId() != 0) {
    rewards.AddHeroes(slot.HeroId(), slot.Amount());
  } else {
    rewards.AddItem(slot.ItemId(), slot.Amount());
  }
  rewards.AddToAnswer();
  CountDeed(call, Schema::Deed_Spin);
  AddState(call, spin, drawn + 1);
}

void ClaimAwaiting(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint64_t>("reward_id");
  auto* const reward = FindRecord(call.Account.AwaitingRewards, [&](const auto& each) {
    return each.Id == id && !each.IsDeleted;
  });
  if (!reward) throw Refusal("R_REWARD_TAKEN");
  reward->IsDeleted = true;
  Rewards rewards(call);
  for (const std::uint32_t hero : reward->RewardHeroes)
    rewards.AddHeroes(hero, 1);
  for (const auto& item : reward->RewardItems)
    rewards.AddItem(item->ItemId, item->Amount);
  rewards.AddToAnswer();
}

}  // namespace

std::span<const PlayerRoute> SpinRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/spins/spin", Spin},
      {"api/spins/jpstate", GetJackpot},
      {"api/rewards/claimawaiting", ClaimAwaiting},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
