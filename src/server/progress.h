#pragma once

#include <cstdint>

#include "server/world.h"

// How players come on: their level and what time brings them.
namespace Brannick::Server {

// A stock that grows each period, up to its limit.
struct Stock {
  std::uint32_t Amount = 0;
  std::int64_t LastGainTs = 0;

  std::uint32_t Limit = 0;
  std::int64_t Period = 0;  // in seconds
  std::uint32_t Gain = 1;   // after each period

  void Refill(std::int64_t now);
  // As much as there is.
  void Take(std::uint32_t amount, std::int64_t now);
};

Tables::StaticPlayerExpEntity LevelRow(const World& world, const Account& account);
// Sets the level that the player's experience stands for, and what depends on it.
void UpdateLevel(const World& world, Account& account);

void RefillEnergy(const World& world, Account& account, std::int64_t now);
void TakeEnergy(const World& world, Account& account, std::uint32_t amount, std::int64_t now);

// Into the player's mailbox, unless it is full.
void SendMessage(Account& account, Records::PlayerMessageRefT message, std::int64_t now);

// Begins the day, unless that has been done: all that is there for a day, a week or a season.
void StartDay(World& world, Account& account, std::int64_t now);

}  // namespace Brannick::Server
