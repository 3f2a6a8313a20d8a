// Summons, and items that the player uses up, such as shards.
#include <algorithm>
#include <array>

#include "base/enum_names.h"
#include "data/tables/formulas.h"
#include "server/answers/common.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/idle.h"
#include "server/quests.h"
#include "server/rewards.h"
#include "server/tutorials.h"

namespace Brannick::Server {
namespace {

constexpr std::uint32_t kMax = 10;  // most summons or merges in one request

std::uint32_t ReadTimes(const PlayerCall& call) {
  const auto times = call.Request.Get<std::uint32_t>("ntimes");
  if (times < 1 || times > kMax) throw Refusal("R_TOO_MANY");
  return times;
}

void CheckPlaces(const PlayerCall& call, std::uint32_t heroes) {
  if (!HasRoomForHeroes(call.Account, heroes)) {
    throw Refusal("R_NO_PLACE");
  }
}

std::uint32_t LootOf(const Tables::StaticSummonEntity& summon, Records::HeroColor color) {
  if (summon.Type() != Tables::SummonType::Elemental) return summon.Loot();
  const std::array<std::uint32_t, 5> loots{summon.LootRed(), summon.LootGreen(), summon.LootBlue(),
                                           summon.LootYellow(), summon.LootPurple()};
  return loots.at(static_cast<std::size_t>(std::max<int>(color, 0)));
}

void PaySummon(PlayerCall& call, const Tables::StaticSummonEntity& summon, std::uint32_t times) {
  const auto currency = call.Request.Get<std::uint16_t>("currency_id");
  auto& player = *call.Account.Player;
  if (currency == 0) {
    if (summon.Type() != Tables::SummonType::Daily || times != 1 ||
        call.Now < player.NextSummonDailyTs) {
      throw Refusal("R_FREE_SUMMON_LATER");
    }
    player.NextSummonDailyTs = NextDay(call.Now);
  } else if (currency == summon.Currency1ItemId()) {
    Pay(call, currency, times == 1 ? summon.Currency1Price() : summon.Currency1Pricex10());
  } else if (currency == summon.Currency2ItemId()) {
    Pay(call, currency, times == 1 ? summon.Currency2Price() : summon.Currency2Pricex10());
  } else {
    throw Refusal("T_SUMMON_CHANGED");
  }
}

// The hero of the month comes in addition to those that were paid for, and only once a month.
void AddHeroOfTheMonth(PlayerCall& call, const Tables::StaticSummonEntity& summon,
                       std::uint32_t times, Rewards& rewards) {
  auto& player = *call.Account.Player;
  if (!player.IsHeroOfTheMonthAvailable || !HasRoomForHeroes(call.Account, 1)) return;
  std::uniform_real_distribution<double> percent(0, 100);
  for (std::uint32_t i = 0; i < times; ++i) {
    if (percent(call.World.Random) >= summon.HeroOfTheMonthChance()) continue;
    player.IsHeroOfTheMonthAvailable = false;
    return rewards.AddHeroes(HeroOfTheMonth(call).Hero, 1);
  }
}

void Summon(PlayerCall& call) {
  const auto summon = FindById(call.World.Data.Get<Tables::StaticSummons>(),
                               call.Request.Get<std::uint64_t>("summon_id"));
  const std::uint32_t times = ReadTimes(call);
  if (!summon || (times != 1 && times != kMax)) throw Refusal("R_GONE");
  const auto color = call.Account.Player->SummonColor;
  const std::string expectedColor = call.Request.Text("expected_color");
  if (!expectedColor.empty() &&
      expectedColor != Base::EnumText(static_cast<Tables::HeroColor>(color))) {
    throw Refusal("T_SUMMON_CHANGED");
  }
  const auto expectedHero = call.Request.Get<std::uint16_t>("expected_hero_month_id");
  if (expectedHero != 0 && expectedHero != HeroOfTheMonth(call).Hero) {
    throw Refusal("T_SUMMON_CHANGED");
  }
  const auto eventId = call.Request.Get<std::uint64_t>("event_id");
  if (eventId != 0 && !IsEventOpen(call, eventId)) {
    throw EventEnded();
  }
  CheckPlaces(call, times);
  PaySummon(call, *summon, times);
  Rewards rewards(call);
  // In a tutorial, the free summon brings a fixed hero, because the next steps are about him.
  const bool isGuided = call.Request.Get<std::uint16_t>("currency_id") == 0 &&
                        !call.Request.Text("tutorial_type").empty();
  // A summon outside the tutorial shows that the player no longer needs the tutorial, so it is
  // marked as completed. The client may have ended before it could report this.
  if (!isGuided) CompleteTutorial(call.Account, "Initial2");
  for (std::uint32_t i = 0; i < times; ++i) {
    const auto drawn = DrawLoot(call.World, LootOf(*summon, color), call.World.Random);
    if (drawn) rewards.AddHeroes(isGuided ? call.World.OwnData.TutorialHero : drawn->HeroId(), 1);
  }
  if (!isGuided) AddHeroOfTheMonth(call, *summon, times, rewards);
  rewards.AddToAnswer();
  ScoreSummons(call, summon->Id(), times);
  CountDeed(call, Schema::Deed_Summon, times);
}

struct UsedItem {
  Records::PlayerItemRefT& Record;
  Tables::StaticItemEntity Kind;
};

UsedItem ReadItem(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint64_t>("item_id");
  auto* const record =
      FindRecord(call.Account.Items, [&](const auto& each) { return each.Id == id; });
  const auto kind =
      record ? FindById(call.World.Data.Get<Tables::StaticItems>(), record->ItemTpl) : std::nullopt;
  if (!kind) throw Refusal("R_NONE_LEFT");
  return {*record, *kind};
}

void MergeShards(PlayerCall& call) {
  const auto [record, kind] = ReadItem(call);
  const std::uint32_t times = ReadTimes(call);
  if (kind.Type() != Tables::ItemType::HeroShards) throw Refusal("R_NOT_USABLE");
  CheckPlaces(call, times);
  Pay(call, kind.Id(), std::int64_t{kind.RequiredShardsAmount()} * times);
  Rewards rewards(call);
  for (std::uint32_t i = 0; i < times; ++i) {
    const auto drawn = DrawLoot(call.World, kind.ShardsLoot(), call.World.Random);
    if (drawn) rewards.AddHeroes(drawn->HeroId(), 1);
  }
  rewards.AddToAnswer();
  CountDeed(call, Schema::Deed_ShardMerge, times);
}

void UseItem(PlayerCall& call) {
  const auto [record, kind] = ReadItem(call);
  const auto amount = call.Request.Get<std::int32_t>("ntimes");
  const bool isGold = kind.Type() == Tables::ItemType::IdleGold;
  if (!isGold && kind.Type() != Tables::ItemType::IdleElixir) {
    throw Refusal("R_NOT_USABLE");
  }
  if (amount < 1) throw Refusal("R_TOO_MANY");
  Pay(call, kind.Id(), amount);
  const auto idle = IdleRewardsOf(call.World, call.Account, call.Now);
  const std::size_t index = isGold ? 0 : 1;
  Rewards rewards(call);
  if (idle.ResourceItemsPerMin.size() > index) {
    rewards.AddItem(idle.ResourceItemsId[index],
                    static_cast<std::uint32_t>(Tables::IdleTokensValue(
                        idle.ResourceItemsPerMin[index], kind.Param1(), amount)));
  }
  rewards.AddToAnswer();
}

}  // namespace

std::span<const PlayerRoute> SummonRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/heroes/summon", Summon, Spends::Yes},
      {"api/items/mergeshards", MergeShards, Spends::Yes},
      {"api/items/useitem", UseItem, Spends::Yes},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
