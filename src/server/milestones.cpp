/*
 * Checks which steps of reward tracks a player has reached, pays out each step once per round, and
 * restarts tracks. Progress comes from the account (an item, a quest or invited friends) or, for
 * events, from the event's record. Collecting a step and keeping it for later set the same bit in
 * the track's `TakenBits`, so a step paid one way isn't paid again the other way until the bits
 * are cleared. Functions that clear bits or points must therefore first make sure that reached
 * rewards are kept or taken.
 */
#include "server/milestones.h"

#include <algorithm>

#include "server/event_calendar.h"
#include "server/offers.h"

namespace Brannick::Server {
namespace {

using Milestone = Tables::StaticMilestoneEntity;
using MilestoneType = Tables::MilestoneType;

bool IsPremium(MilestoneType type) {
  return type == MilestoneType::QuestPass || type == MilestoneType::MissionPass;
}

// Throws instead of returning an empty result, so callers can use the row without a check.
Tables::StaticEventEntity EventRow(const World& world, std::uint64_t eventId) {
  const auto event = FindEvent(world, eventId);
  if (!event) throw EventEnded();
  return event->Row;
}

// Returns a reference into the account, so changes to the result change the player's record. A
// deleted record counts as if the event had ended.
Records::PlayerEventRefT& EventRecord(Account& account, std::uint64_t eventId) {
  auto* const record = FindRecord(
      account.Events, [&](const auto& each) { return each.EventId == eventId && !each.IsDeleted; });
  if (!record) throw EventEnded();
  return *record;
}

// Returns the player's record of the reward track to which the milestone belongs. Adds it if there
// is none. Compares the version, too, because the tracks of all events have the same type.
Records::PlayerMilestoneRefT& TrackOf(Account& account, const Milestone& milestone) {
  // Tables and records have separate enums for the type. The cast relies on both using the same
  // numbers.
  const auto type = static_cast<Records::MilestoneType>(milestone.Type());
  auto* const record = FindRecord(account.Milestones, [&](const auto& each) {
    return each.Type == type && each.Version == milestone.Version();
  });
  if (record) return *record;
  Records::PlayerMilestoneRefT added;
  added.Type = type;
  added.Version = milestone.Version();
  return AddRecord(account, account.Milestones, added);
}

// Step numbers start at 1, so step 1 has bit 0 and step 64 has bit 63. The remainder keeps the
// shift below the width of the integer. Steps whose numbers differ by 64 share a bit, so one
// record can tell at most 64 steps apart.
std::uint64_t BitOf(const Milestone& step) {
  return std::uint64_t{1} << ((step.No() - 1u) % 64);
}

bool IsTaken(const Records::PlayerMilestoneRefT& track, const Milestone& step) {
  return (track.TakenBits & BitOf(step)) != 0;
}

// Keeps the order of the event's list, which matters because `BeginNewRound` takes the last step's
// points as the goal of the round. Ids without a row are skipped.
std::vector<Milestone> StepsOf(const World& world, const Tables::StaticEventEntity& event) {
  std::vector<Milestone> steps;
  for (const std::uint32_t id : event.Milestones()) {
    if (const auto step = FindById(world.Data.Get<Tables::StaticMilestones>(), id)) {
      steps.push_back(*step);
    }
  }
  return steps;
}

// For events, searches the event's own steps, since a type and number alone don't tell apart the
// tracks of different events.
Milestone FindStep(const PlayerCall& call, MilestoneType type, int no, std::uint64_t eventId) {
  if (type == MilestoneType::Event) {
    for (const auto& step : StepsOf(call.World, EventRow(call.World, eventId))) {
      if (step.No() == no) return step;
    }
    throw Refusal("R_GONE");
  }
  // The player's record decides which version of the track he plays. Without a record, version 0
  // is used.
  const auto* const track = FindRecord(call.Account.Milestones, [&](const auto& each) {
    return each.Type == static_cast<Records::MilestoneType>(type);
  });
  const auto step = FindRow(call.World.Data.Get<Tables::StaticMilestones>(), [&](const auto& row) {
    return row.Type() == type && row.No() == no && row.Version() == (track ? track->Version : 0);
  });
  if (!step) throw Refusal("R_GONE");
  return *step;
}

// Tests one source of progress per step: friends first, then the quest if one is set, and
// otherwise the amount of an item. A quest without a record counts as unfinished.
bool IsReached(const Account& account, const Milestone& step) {
  if (step.Type() == MilestoneType::FriendsCount) {
    return account.Player->InvitedNumber >= step.RequiredPoints();
  }
  if (step.RequiredPointsQuest() != 0) {
    const auto* const quest = FindRecord(account.Quests, [&](const auto& each) {
      return each.QuestId == step.RequiredPointsQuest();
    });
    return quest && quest->IsFinished;
  }
  return AmountOf(account, step.RequiredPointsItem()) >= step.RequiredPoints();
}

bool IsReached(const Tables::StaticEventEntity& event, const Records::PlayerEventRefT& record,
               const Milestone& step) {
  if (event.Type() != Tables::EventType::CollectHero) {
    return record.Score >= step.RequiredPoints();
  }
  // Step numbers start at 1 and scores at index 0, so step 3 reads the third score at index 2. If
  // the record holds just two scores, the step isn't reached.
  const std::size_t index = step.No() - 1u;
  return index < record.CollectHeroScores.size() &&
         record.CollectHeroScores[index] >= event.CollectHeroAmount()[index];
}

// Returns the record of all milestone rewards that the player has reached but not taken. Adds it if
// there is none. These rewards wait for him on the main screen, like the awards of rankings.
Records::PlayerAwaitingRewardRefT& UntakenRewards(const World& world, Account& account) {
  auto* const known = FindRecord(account.AwaitingRewards, [](const auto& each) {
    return !each.IsDeleted && each.Type == "Event" && each.Place == 0;
  });
  if (known) return *known;
  Records::PlayerAwaitingRewardRefT added;
  added.Type = "Event";
  added.HeaderId = world.OwnData.UntakenHeader;
  return AddRecord(account, account.AwaitingRewards, std::move(added));
}

// Calling this again for the same step does nothing, because the bit is set on the first call.
// That lets callers pass every reached step without sorting out those already taken.
void KeepReward(const World& world, Account& account, const Milestone& step) {
  auto& track = TrackOf(account, step);
  if (IsTaken(track, step)) return;
  track.TakenBits |= BitOf(step);
  auto& left = UntakenRewards(world, account);
  if (step.RewardHero() != 0) left.RewardHeroes.push_back(step.RewardHero());
  for (const auto& item : step.RewardItems()) {
    const auto isIt = [&](const auto& known) { return known->ItemId == item.ItemId(); };
    auto entry = std::ranges::find_if(left.RewardItems, isIt);
    // Amounts of the same item are added up in one entry. Inserting may move the list's storage,
    // so `entry` must be replaced by the iterator that `insert` returns.
    if (entry == left.RewardItems.end()) {
      entry = left.RewardItems.insert(entry, std::make_unique<Records::ItemPairGpT>());
      (*entry)->ItemId = item.ItemId();
    }
    (*entry)->Amount += item.Amount();
  }
}

// The account isn't const because `TrackOf` may add a missing record, whose steps then count as
// not taken. An empty list gives true.
bool AreAllTaken(Account& account, const std::vector<Milestone>& steps) {
  return std::ranges::all_of(
      steps, [&](const Milestone& step) { return IsTaken(TrackOf(account, step), step); });
}

// Points beyond the last step count for the new round.
void BeginNewRound(Account& account, const std::vector<Milestone>& steps,
                   Records::PlayerEventRefT& record) {
  for (const Milestone& step : steps)
    TrackOf(account, step).TakenBits = 0;
  // With a last step at 100 points, a score of 250 becomes 150. The minimum makes a score of 80
  // become 0 instead of falling below it.
  const std::uint64_t goal = steps.empty() ? 0 : steps.back().RequiredPoints();
  record.Score -= std::min<std::uint64_t>(record.Score, goal);
  ++record.MilestonesResetCount;
}

// Clears the bits in the records of all versions of this type and sets the items that serve as
// points to 0. Finished quests and the number of invited friends stay as they are.
void RestartTrack(const World& world, Account& account, MilestoneType type) {
  for (const auto& track : account.Milestones) {
    if (track->Type == static_cast<Records::MilestoneType>(type)) track->TakenBits = 0;
  }
  for (const auto& step : world.Data.Get<Tables::StaticMilestones>().Collection()) {
    if (step.Type() != type || step.RequiredPointsItem() == 0) continue;
    ItemOf(account, step.RequiredPointsItem()).Amount = 0;
  }
}

}  // namespace

// Returns true if the player has bought the pass. Also returns true if the pass isn't offered to
// him, since he may take its rewards for free then. In the second in which it ends, a pass still
// counts as offered, but no longer as bought.
bool HasPass(const World& world, const Account& account, MilestoneType type, std::int64_t now) {
  bool isAnyOnOffer = false;
  for (const auto& record : account.Offers) {
    const auto offer = FindById(world.Data.Get<Tables::StaticOffers>(), record->Offer);
    const bool isOnOffer = offer && offer->Type() == Tables::OfferType::GamePass &&
                           offer->PremiumMilestone() == type &&
                           (record->ExpireTs == 0 || record->ExpireTs >= now);
    // For a bought pass with `ExpireTs` 1000, this is true at 999. At 1000 the pass still sets
    // `isAnyOnOffer`, so without another bought record the result is false.
    if (isOnOffer && record->Count != 0 && record->ExpireTs > now) return true;
    isAnyOnOffer |= isOnOffer;
  }
  return !isAnyOnOffer;
}

void CollectMilestone(PlayerCall& call, MilestoneType type, int no, std::uint64_t eventId,
                      Rewards& rewards) {
  const Milestone step = FindStep(call, type, no, eventId);
  if (IsPremium(type)) {
    // If a new season has begun, its pass must be on offer, or the player could take the rewards
    // without it.
    UpdateOffers(call.World, call.Account, call.Now);
    if (!HasPass(call.World, call.Account, type, call.Now)) throw Refusal("R_NEEDS_PASS");
  }
  const bool isReached =
      type == MilestoneType::Event
          ? IsReached(EventRow(call.World, eventId), EventRecord(call.Account, eventId), step)
          : IsReached(call.Account, step);
  // The step's bit is set after the last possible refusal, so a refused request doesn't use up the
  // reward.
  if (!isReached) throw Refusal("R_REWARD_NOT_REACHED");
  auto& track = TrackOf(call.Account, step);
  if (IsTaken(track, step)) throw Refusal("R_REWARD_TAKEN");
  track.TakenBits |= BitOf(step);
  rewards.AddItems(step.RewardItems());
  if (step.RewardHero() != 0) rewards.AddHeroes(step.RewardHero(), 1);
}

void RestartTracks(const World& world, Account& account, std::span<const MilestoneType> types,
                   std::int64_t end) {
  // Rewards of all tracks must be kept before the first track restarts. The tracks may count the
  // same item, and restarting one sets that item to 0, after which steps of the others would no
  // longer be reached.
  for (const auto& step : world.Data.Get<Tables::StaticMilestones>().Collection()) {
    // Asks about the second before `end`, because a pass that expires at `end` no longer counts as
    // bought in that second.
    const bool isOpen = std::ranges::count(types, step.Type()) != 0 &&
                        (!IsPremium(step.Type()) || HasPass(world, account, step.Type(), end - 1));
    if (isOpen && IsReached(account, step)) KeepReward(world, account, step);
  }
  for (const MilestoneType type : types)
    RestartTrack(world, account, type);
}

// Takes the record by value, so the rounds played through here use up points in a copy. The bits
// and the kept rewards do change in the account.
void KeepEventRewards(const World& world, Account& account, const Tables::StaticEventEntity& event,
                      Records::PlayerEventRefT record) {
  const auto steps = StepsOf(world, event);
  // With one step at 100 points, two resets allowed and a score of 250, the first pass keeps the
  // reward and leaves 150, the second keeps it again and leaves 50, and the third finds nothing
  // reached and returns. The loop ends at the latest when the resets are used up.
  while (true) {
    for (const Milestone& step : steps) {
      if (IsReached(event, record, step)) KeepReward(world, account, step);
    }
    if (steps.empty() || record.MilestonesResetCount >= event.MilestoneResetTimes()) return;
    if (!AreAllTaken(account, steps)) return;
    BeginNewRound(account, steps, record);
  }
}

void RestartDoneTrack(const World& world, Account& account, MilestoneType type) {
  // A step holds back the restart if the player has a record of its version and hasn't taken it.
  // Steps of versions without a record are ignored.
  const auto isOpen = [&](const Milestone& step) {
    const auto* const track = FindRecord(account.Milestones, [&](const auto& each) {
      return each.Type == static_cast<Records::MilestoneType>(type) &&
             each.Version == step.Version();
    });
    return step.Type() == type && track && !IsTaken(*track, step);
  };
  const auto steps = world.Data.Get<Tables::StaticMilestones>().Collection();
  if (std::ranges::none_of(steps, isOpen)) RestartTrack(world, account, type);
}

void ResetEventMilestones(PlayerCall& call, std::uint64_t eventId) {
  const auto event = EventRow(call.World, eventId);
  // A reference, unlike the copy in `KeepEventRewards`, because the new score and the number of
  // resets must stay in the account.
  auto& record = EventRecord(call.Account, eventId);
  if (record.MilestonesResetCount >= event.MilestoneResetTimes()) {
    throw Refusal("R_NO_NEW_ROUND");
  }
  const auto steps = StepsOf(call.World, event);
  if (!AreAllTaken(call.Account, steps)) throw Refusal("R_TAKE_ALL_FIRST");
  BeginNewRound(call.Account, steps, record);
}

}  // namespace Brannick::Server
