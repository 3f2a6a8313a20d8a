#pragma once

#include <span>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Whether the player may take the rewards of this pass. A pass lasts for a season, which is a
// month.
bool HasPass(const World& world, const Account& account, Tables::MilestoneType type,
             std::int64_t now);

// Gives the rewards for step `no` of a reward track, or refuses the request. The steps of an
// event's track are reached with the event's own points.
void CollectMilestone(PlayerCall& call, Tables::MilestoneType type, int no, std::uint64_t eventId,
                      Rewards& rewards);

// Restarts reward tracks that count the same points. The points are reset, and the rewards of all
// steps can be earned again. Rewards that the player had reached but not taken are kept for him.
void RestartTracks(const World& world, Account& account,
                   std::span<const Tables::MilestoneType> types, std::int64_t end);

// When an event ends, keeps the rewards that the player has reached but not taken. If he has enough
// points to complete the event's steps several times, this includes the rewards of each further
// round.
void KeepEventRewards(const World& world, Account& account, const Tables::StaticEventEntity& event,
                      Records::PlayerEventRefT record);

// Restarts a reward track if the player has taken the rewards of all its steps. For tracks that
// don't restart with each season.
void RestartDoneTrack(const World& world, Account& account, Tables::MilestoneType type);

// Starts a new round of the event's steps. Refuses if a step isn't taken yet, or if the event
// allows no more rounds.
void ResetEventMilestones(PlayerCall& call, std::uint64_t eventId);

}  // namespace Brannick::Server
