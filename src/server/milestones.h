#pragma once

#include <span>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Whether the player may take the rewards of this pass. A pass lasts for a season, which is a
// month.
bool HasPass(const World& world, const Account& account, Tables::MilestoneType type,
             std::int64_t now);

// Gives the rewards of step `no` of a track, or refuses the request. Steps of an event count the
// event's own points.
void CollectMilestone(PlayerCall& call, Tables::MilestoneType type, int no, std::uint64_t eventId,
                      Rewards& rewards);

// Restarts tracks that count the same points: the points are reset, and all steps can be taken
// again. Rewards that the player had reached but not taken wait for him.
void RestartTracks(const World& world, Account& account,
                   std::span<const Tables::MilestoneType> types, std::int64_t end);

// Keeps the rewards that the player has reached but not taken in an event that ends, including
// those of further rounds that his points allow.
void KeepEventRewards(const World& world, Account& account, const Tables::StaticEventEntity& event,
                      Records::PlayerEventRefT record);

// Restarts a track that doesn't end with a season, once all its steps are taken.
void RestartDoneTrack(const World& world, Account& account, Tables::MilestoneType type);

// Starts a new round of the event's steps. Refuses if a step isn't taken yet, or if the event
// allows no more rounds.
void ResetEventMilestones(PlayerCall& call, std::uint64_t eventId);

}  // namespace Brannick::Server
