#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/tables/player/rankings_generated.h"
#include "server/event_calendar.h"
#include "server/world.h"

// Nobody else plays here, so the others are made up. They are the same ones after a restart, and
// their scores grow until the day or the event is over.
namespace Brannick::Server {

std::string NameOfOther(std::uint64_t number);

// The player's record of an arena day.
Records::PlayerPvpRefT& ArenaRecordOf(const World& world, Account& account, std::uint32_t day);
// One of the day, whom the player hasn't beaten yet.
bool CanFightInArena(const World& world, Account& account, std::int64_t opponentId,
                     std::int64_t now);

// The weakest one whom the player hasn't beaten; 0 when there is nobody left.
std::int64_t FirstOpponent(const World& world, Account& account, std::int64_t now);

// With the player's own place.
Records::RankingLadderT ArenaLadder(const World& world, Account& account, std::uint32_t day,
                                    std::int64_t now);

// For the day on which the fight began, also when that one has brought its award meanwhile and the
// player hasn't taken it.
void CountArenaVictory(const World& world, Account& account, std::int64_t opponentId,
                       std::int64_t now);

// Days that are over bring an award, and another league, to whoever has fought.
void SettleArena(const World& world, Account& account, std::int64_t now);

// With the player's own place.
Records::RankingLadderT EventLadder(const World& world, const Account& account,
                                    const Records::PlayerEventRefT& record, std::int64_t now);
// What the player's place in the end brings, to whoever came that far.
void AwardEvent(const World& world, Account& account, const EventRound& round,
                const Records::PlayerEventRefT& record);

// The player's place, from 1 on.
std::size_t OwnPlace(const Records::RankingLadderT& ladder, const Account& account);

}  // namespace Brannick::Server
