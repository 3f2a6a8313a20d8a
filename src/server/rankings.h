#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/tables/player/rankings_generated.h"
#include "server/event_calendar.h"
#include "server/world.h"

// Rankings of the arena and of events. Nobody else plays on this server, so the other players in
// the rankings are made up. They stay the same after a restart, and their scores grow until the day
// or the event is over.
namespace Brannick::Server {

std::string NameOfOther(std::uint64_t number);

// Returns the player's record of an arena day. Adds it if there is none.
Records::PlayerPvpRefT& ArenaRecordOf(const World& world, Account& account, std::uint32_t day);
// Whether the opponent is one of today's, and the player hasn't beaten him yet.
bool CanFightInArena(const World& world, Account& account, std::int64_t opponentId,
                     std::int64_t now);

// Returns the weakest opponent whom the player hasn't beaten today, or 0 if there is none.
std::int64_t FirstOpponent(const World& world, Account& account, std::int64_t now);

// Returns the ranking of an arena day, including the player.
Records::RankingLadderT ArenaLadder(const World& world, Account& account, std::uint32_t day,
                                    std::int64_t now);

// Counts a victory for the day on which the fight began. If that day's award was already given but
// not taken, a new award replaces it. If the award was taken, the victory counts for today.
void CountArenaVictory(const World& world, Account& account, std::int64_t opponentId,
                       std::int64_t now);

// Gives the awards for arena days that are over and on which the player has fought. This may move
// him to another league.
void SettleArena(const World& world, Account& account, std::int64_t now);

// Returns the ranking of an event, including the player if he has points.
Records::RankingLadderT EventLadder(const World& world, const Account& account,
                                    const Records::PlayerEventRefT& record, std::int64_t now);
// Gives the award for the player's final rank, if he has enough points for the ranking.
void AwardEvent(const World& world, Account& account, const EventRound& round,
                const Records::PlayerEventRefT& record);

// Returns the player's rank, from 1 on.
std::size_t OwnPlace(const Records::RankingLadderT& ladder, const Account& account);

}  // namespace Brannick::Server
