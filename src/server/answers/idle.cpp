// The chest that fills while the player is away.
#include "server/idle.h"
#include "server/quests.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

void PreviewIdleRewards(PlayerCall& call) {
  call.Answer.Add(IdleRewardsOf(call.World, call.Account, call.Now));
}

void CollectIdleRewards(PlayerCall& call) {
  const auto idle = IdleRewardsOf(call.World, call.Account, call.Now);
  Rewards rewards(call);
  for (std::size_t i = 0; i < idle.ResourceItemsAmount.size(); ++i)
    rewards.AddItem(idle.ResourceItemsId[i], idle.ResourceItemsAmount[i]);
  for (std::size_t i = 0; i < idle.ExtraItemsId.size(); ++i)
    rewards.AddItem(idle.ExtraItemsId[i], idle.ExtraItemsAmount[i]);
  for (const std::uint16_t hero : idle.Heroes)
    rewards.AddHeroes(hero, 1);
  rewards.AddToAnswer();
  EmptyIdleChest(call.Account, idle, call.Now);
  CountDeed(call, Schema::Deed_Harvest);
  PreviewIdleRewards(call);
}

}  // namespace

std::span<const PlayerRoute> IdleRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/idle/preview", PreviewIdleRewards},
      {"api/idle/collect", CollectIdleRewards},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
