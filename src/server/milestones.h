#pragma once

#include <span>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// A season of a pass is a month.
bool HasPass(const World& world, const Account& account, Tables::MilestoneType type,
             std::int64_t now);

// Gives what the step of the track brings, or refuses the request. Steps of an event count its own
// points.
void CollectMilestone(PlayerCall& call, Tables::MilestoneType type, int no, std::uint64_t eventId,
                      Rewards& rewards);

// Tracks that count the same points: no step is taken then, and the points are gone. What the
// player had reached until the end and not taken waits for him.
void RestartTracks(const World& world, Account& account,
                   std::span<const Tables::MilestoneType> types, std::int64_t end);

// The same for an event that ends, with the rounds that his points would have brought him.
void KeepEventRewards(const World& world, Account& account, const Tables::StaticEventEntity& event,
                      Records::PlayerEventRefT record);

// For a track that no season ends: it begins anew once every step is taken.
void RestartDoneTrack(const World& world, Account& account, Tables::MilestoneType type);

// Once every step of the event is taken, as often as it allows.
void ResetEventMilestones(PlayerCall& call, std::uint64_t eventId);

}  // namespace Brannick::Server
