// The player's teams and battle items.
#include <algorithm>
#include <set>
#include <vector>

#include "server/world.h"

namespace Brannick::Server {
namespace {

// Returns the number of the slot in which the request puts the record, from 1 on, or 0 if there is
// none.
std::uint8_t SlotNumberOf(const Request& request, std::uint64_t id, int slotCount) {
  for (int slot = 1; slot <= slotCount; ++slot) {
    if (request.Get<std::uint64_t>("slot" + std::to_string(slot)) == id) {
      return static_cast<std::uint8_t>(slot);
    }
  }
  return 0;
}

std::size_t TeamIndex(const Request& request) {
  const auto teamNo = request.Get<std::size_t>("team_no");
  if (teamNo < 1 || teamNo > kTeamCount) throw Refusal("R_GONE");
  return teamNo - 1;
}

bool IsSubsetOfTeam(const Account& account, std::size_t team, std::size_t first) {
  return std::ranges::all_of(account.Heroes, [&](const auto& hero) {
    const std::uint8_t slot = hero->TeamPositions[team];
    return slot == 0 || slot == hero->TeamPositions[first];
  });
}

// Changes to the first team also apply to each team that the player hasn't changed, so that a new
// hero fights everywhere. A team counts as changed if one of its heroes doesn't have the same
// position in the first team. A team that only lacks some heroes counts as unchanged, because a
// floor of the tower may not have allowed them.
void EditTeam(PlayerCall& call) {
  const std::size_t edited = TeamIndex(call.Request);
  std::vector<std::size_t> teams{edited};
  for (std::size_t other = 1; edited == 0 && other < kTeamCount; ++other)
    if (IsSubsetOfTeam(call.Account, other, edited)) teams.push_back(other);
  for (const auto& hero : call.Account.Heroes)
    for (const std::size_t team : teams)
      hero->TeamPositions[team] = SlotNumberOf(call.Request, hero->Id, kHeroesPerTeam);
}

void SetDefenceTeam(PlayerCall& call) {
  call.Account.Player->DefenceTeamNo = static_cast<std::uint8_t>(TeamIndex(call.Request) + 1);
}

void EditBattleSet(PlayerCall& call) {
  constexpr int kSlotCount = 4;
  constexpr std::array kSets{&Records::PlayerItemRefT::Set1Pos, &Records::PlayerItemRefT::Set2Pos,
                             &Records::PlayerItemRefT::Set3Pos};
  const auto setNo = call.Request.Get<std::size_t>("set_no");
  if (setNo < 1 || setNo > kSets.size()) throw Refusal("R_GONE");
  std::set<std::uint64_t> chosen;
  for (int slot = 1; slot <= kSlotCount; ++slot) {
    const auto id = call.Request.Get<std::uint64_t>("slot" + std::to_string(slot));
    if (id == 0) continue;
    const auto* const item =
        FindRecord(call.Account.Items, [&](const auto& each) { return each.Id == id; });
    const auto kind =
        item ? FindById(call.World.Data.Get<Tables::StaticItems>(), item->ItemTpl) : std::nullopt;
    if (!kind || kind->Type() != Tables::ItemType::BattleItem || !chosen.insert(id).second) {
      throw Refusal("R_BATTLE_SET");
    }
  }
  for (const auto& item : call.Account.Items) {
    std::uint8_t& slot = (*item).*kSets[setNo - 1];
    // An item that has run out keeps its slot, unless the player has put another item there.
    const bool isWaiting = item->Amount == 0 && slot != 0 && !chosen.contains(item->Id) &&
                           call.Request.Get<std::uint64_t>("slot" + std::to_string(slot)) == 0;
    if (!isWaiting) slot = SlotNumberOf(call.Request, item->Id, kSlotCount);
  }
}

}  // namespace

std::span<const PlayerRoute> TeamRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/heroes/teamedit", EditTeam},
      {"api/heroes/teamdefenceset", SetDefenceTeam},
      {"api/items/selectbattleset", EditBattleSet},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
