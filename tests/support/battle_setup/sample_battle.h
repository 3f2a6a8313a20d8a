#pragma once

#include <cstdint>
#include <vector>

#include "data/tables/player/battle_setup_generated.h"

// A battle of the sample game as a server would set it up: five heroes against three waves of three
// enemies, listed from the last wave to the first.
Brannick::Tables::Schema::BattleSetupT SampleBattle();
std::vector<std::uint8_t> BytesOf(const Brannick::Tables::Schema::BattleSetupT& battle);
