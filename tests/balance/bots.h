#pragma once

#include <cstdint>

#include "battle/setup/records/battle_game_config.h"

// The ways in which bots play.
enum class Bot {
  Careless,  // taps any group, and seldom thinks of skills
  Average,   // taps the largest group, and uses skills late
  Careful,   // hits living enemies in the colour that hurts them, and uses skills at once
};

struct Outcome {
  bool IsWon = false;
  int Taps = 0;
  int Misses = 0;  // taps that hurt nobody
  int Dead = 0;    // heroes who have died
};

// Plays a new battle to its end. If `byColumn` is true, each tile of a group attacks the enemy
// above it. Otherwise the group attacks once, from the tapped slot.
Outcome Play(Brannick::Setup::VanticBattleGameConfig& battle, Bot bot, bool byColumn,
             uint32_t seed);
