#pragma once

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

// No step of the track is taken, and its points are gone.
void RestartTrack(const World& world, Account& account, Tables::MilestoneType type);

// For a track that no season ends: it begins anew once every step is taken.
void RestartDoneTrack(const World& world, Account& account, Tables::MilestoneType type);

// Once every step of the event is taken, as often as it allows.
void ResetEventMilestones(PlayerCall& call, std::uint64_t eventId);

}  // namespace Brannick::Server
