#pragma once

#include <cstdint>

#include "server/world.h"

// The player's level, his energy and messages, and the start of new days.
namespace Brannick::Server {

// Something that grows over time up to a limit, such as the player's energy.
struct Stock {
  std::uint32_t Amount = 0;
  std::int64_t LastGainTs = 0;

  std::uint32_t Limit = 0;
  std::int64_t Period = 0;  // in seconds
  std::uint32_t Gain = 1;   // after each period

  void Refill(std::int64_t now);
  // Takes at most the amount that is there.
  void Take(std::uint32_t amount, std::int64_t now);
};

Tables::StaticPlayerExpEntity LevelRow(const World& world, const Account& account);
// Sets the player's level by his experience, and the values that depend on the level.
void UpdateLevel(const World& world, Account& account);

void RefillEnergy(const World& world, Account& account, std::int64_t now);
void TakeEnergy(const World& world, Account& account, std::uint32_t amount, std::int64_t now);

// Adds the message to the player's mailbox, unless that is full.
void SendMessage(Account& account, Records::PlayerMessageRefT message, std::int64_t now);

// Starts a new day if one is due, and with it a new week or season. Renews quests, tracks, missions
// and all else that lasts for such a time.
void StartDay(World& world, Account& account, std::int64_t now);

}  // namespace Brannick::Server
