// The start and the end of battles. The client plays the battle itself.
#include <algorithm>

#include "base/enum_names.h"
#include "data/tables/battle_fee.h"
#include "data/tables/formulas.h"
#include "data/tables/player/rewards_generated.h"
#include "server/answers/common.h"
#include "server/battle_setup.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/offers.h"
#include "server/progress.h"
#include "server/quests.h"
#include "server/rankings.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

BattlePlan ReadPlan(const Request& request) {
  const auto type = Base::ParseEnum<Tables::LevelType>(request.Text("type"));
  return {static_cast<Records::LevelType>(type.value_or(Tables::LevelType::None)),
          request.Get<std::uint16_t>("level_no"),
          std::clamp<std::size_t>(request.Get<std::size_t>("team_no"), 1, kTeamCount),
          request.Get<std::int64_t>("opponent_id")};
}

// Returns the number of the level that the player has reached, or null for types without progress.
std::uint16_t* ProgressIn(Records::PlayerT& player, Records::LevelType type) {
  switch (type) {
    case Records::LevelType_Campaign:
      return &player.NoCampaign;
    case Records::LevelType_ExpeditionElixir:
      return &player.NoExpeditionElixir;
    case Records::LevelType_ExpeditionGem:
      return &player.NoExpeditionGem;
    case Records::LevelType_ExpeditionGold:
      return &player.NoExpeditionGold;
    case Records::LevelType_ExpeditionBattleItems:
      return &player.NoExpeditionBattleItems;
    case Records::LevelType_ExpeditionHeroShards:
      return &player.NoExpeditionHeroShards;
    case Records::LevelType_Tower:
      return &player.NoTower;
    case Records::LevelType_TestingBlast:
      return &player.NoBlast;
    case Records::LevelType_GhostTower:
      return &player.NoGhostTower;
    default:
      return nullptr;
  }
}

bool IsExpedition(Records::LevelType type) {
  return type >= Records::LevelType_ExpeditionElixir &&
         type <= Records::LevelType_ExpeditionHeroShards;
}

Records::PlayerPvpRefT& TodaysArenaRecord(PlayerCall& call) {
  return ArenaRecordOf(call.World, call.Account, static_cast<std::uint32_t>(DayNumber(call.Now)));
}

// Chooses an opponent if a request for an arena fight doesn't name one.
void ChooseOpponent(PlayerCall& call, BattlePlan& plan) {
  if (plan.Type != Records::LevelType_PvP || plan.OpponentId != 0) return;
  plan.OpponentId = FirstOpponent(call.World, call.Account, call.Now);
}

// Fills free positions of a team with the heroes who have these positions in the first team. A
// position may be free because the previous level didn't allow its hero.
void FillTeam(Account& account, std::size_t team) {
  for (const auto& hero : account.Heroes) {
    const std::uint8_t position = hero->TeamPositions[0];
    const bool isTaken = std::ranges::any_of(
        account.Heroes, [&](const auto& other) { return other->TeamPositions[team] == position; });
    if (hero->TeamPositions[team] == 0 && !isTaken) hero->TeamPositions[team] = position;
  }
}

void TakeFee(PlayerCall& call, const Schema::BattleT& battle) {
  const auto level = LevelOf(call.World, battle.Type, battle.LevelNo);
  if (battle.EventId != 0) return TakeEventEnergy(call, battle, level);
  const Tables::BattleFee fee =
      Tables::FeeOf(level, nullptr, call.World.Data.Get<Tables::GameSettings>());
  if (battle.Type == Records::LevelType_PvP) {
    Pay(call, fee.ItemId, fee.Amount);
    ++TodaysArenaRecord(call).Attempts;
  } else {
    if (AmountOf(call.Account, fee.ItemId) < fee.Amount) throw Refusal("R_NO_ENERGY");
    TakeEnergy(call.World, call.Account, fee.Amount, call.Now);
  }
}

// Refuses heroes of a colour that the level's tiles lack, as on some floors of the tower.
void CheckColours(const PlayerCall& call, const BattlePlan& plan,
                  const Records::BattleSetupT& setup) {
  const auto colours = ColoursOf(call.World, LevelOf(call.World, plan.Type, plan.LevelNo));
  for (const auto& hero : setup.Attackers) {
    const std::string colour(Base::EnumText(static_cast<Tables::HeroColor>(hero->Color)));
    if (!colours.contains(colour)) {
      throw Refusal("R_FLOOR_LACKS_COLOUR", hero->Name);
    }
  }
}

// Refuses fights that aren't allowed. Previews aren't checked, so players can still look at both
// sides.
void CheckFight(PlayerCall& call, const BattlePlan& plan, const Records::BattleSetupT& setup) {
  if (setup.Attackers.empty()) throw Refusal("T_ALERT_HEROES_TEAM_IS_EMPTY");
  const std::uint16_t* const progress = ProgressIn(*call.Account.Player, plan.Type);
  if (progress && plan.LevelNo > *progress) throw Refusal("R_NOT_THAT_FAR");
  if (IsExpedition(plan.Type) && std::ranges::count(OpenExpeditions(call.Now), plan.Type) == 0) {
    throw Refusal("T_ALERT_PORTAL_EXPEDITION_ENDED", {}, Records::AlertType_EventEnded);
  }
  if (plan.Type == Records::LevelType_PvP &&
      !CanFightInArena(call.World, call.Account, plan.OpponentId, call.Now)) {
    throw Refusal("R_OPPONENT");
  }
  if (plan.Type == Records::LevelType_GhostTower) CheckColours(call, plan, setup);
  const auto eventId = call.Request.Get<std::uint64_t>("event_id");
  if (eventId != 0) CheckEventTeam(call, eventId, setup);
}

// Clients first request a preview that shows both sides, and then the fight itself.
void BeginBattle(PlayerCall& call) {
  BattlePlan plan = ReadPlan(call.Request);
  ChooseOpponent(call, plan);
  const bool isPreview = call.Request.Text("is_preview") == "1";
  if (isPreview) FillTeam(call.Account, plan.TeamNo - 1);
  const auto setup = SetUpBattle(call.World, call.Account, plan, call.Texts());
  call.Answer.Add(setup);
  if (isPreview) return;
  CheckFight(call, plan, setup);
  Schema::BattleT battle;
  battle.Type = plan.Type;
  battle.LevelNo = plan.LevelNo;
  battle.Seed = setup.Seed;
  battle.EventId = call.Request.Get<std::uint64_t>("event_id");
  battle.OpponentId = plan.OpponentId;
  battle.IsReviveDisabled = setup.Params->DisableRevive;
  battle.BeganTs = call.Now;
  TakeFee(call, battle);
  call.Account.Battle = std::make_unique<Schema::BattleT>(battle);
  call.Account.NextSeed = 0;
}

void PreviewOpponent(PlayerCall& call) {
  BattlePlan plan = ReadPlan(call.Request);
  plan.Type = Records::LevelType_PvP;
  plan.LevelNo = 1;
  call.Answer.Add(SetUpBattle(call.World, call.Account, plan, call.Texts()));
}

void CheckReport(const Request& report, std::int32_t seed) {
  for (const std::string name : {"moves_no", "revives", "player_team_hp_left", "matches_counter_v2",
                                 "destroyed_grid_items"}) {
    if (report.Text("h_" + name) != Tables::HashParam(seed, report.Text(name))) {
      throw Refusal("R_BATTLE_OVER");
    }
  }
}

Schema::BattleT& RunningBattle(PlayerCall& call) {
  if (!call.Account.Battle) throw Refusal("R_BATTLE_OVER");
  return *call.Account.Battle;
}

// Takes the item at once, so that it is gone even if the battle is never finished.
void UseItem(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint64_t>("item");
  auto& battle = RunningBattle(call);
  auto* const item =
      FindRecord(call.Account.Items, [&](const auto& each) { return each.Id == id; });
  if (!item || item->Amount == 0) throw Refusal("R_NONE_LEFT");
  --item->Amount;
  battle.UsedItems.push_back(id);
}

// Takes the items that the report names, except for those that were already taken.
void TakeUsedItems(PlayerCall& call, const Schema::BattleT& battle) {
  const auto used = call.Request.GetList<std::uint64_t>("items");
  for (std::size_t i = 0; i + 1 < used.size(); i += 2) {
    const auto isIt = [&](const auto& item) { return item.Id == used[i]; };
    const auto* const item = FindRecord(call.Account.Items, isIt);
    const auto taken = static_cast<std::uint64_t>(std::ranges::count(battle.UsedItems, used[i]));
    if (item && used[i + 1] > taken) {
      TakeItem(call.Account, item->ItemTpl, static_cast<std::uint32_t>(used[i + 1] - taken));
    }
  }
}

// Each revive in a battle costs twice as much as the one before.
void Revive(PlayerCall& call) {
  constexpr std::uint32_t kMaxDoublings = 16;
  auto& battle = RunningBattle(call);
  if (battle.IsReviveDisabled) throw Refusal("R_NO_REVIVAL");
  if (battle.EventId != 0 && !WasEventOpen(call, battle)) throw EventEnded();
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  const auto costOf = [&](std::uint32_t revive) {
    return std::uint32_t{settings.GameSettingsCampaignReviveCost()}
           << std::min(revive, kMaxDoublings);
  };
  Pay(call, settings.ItemGemsId(), costOf(battle.Revives));
  ++battle.Revives;
  Records::NextReviveCostT next;
  next.Cost = costOf(battle.Revives);
  call.Answer.Add(next);
}

bool GivesRewards(const PlayerCall& call, const Schema::BattleT& battle) {
  return battle.Type != Records::LevelType_Campaign ||
         call.Account.Player->NoCampaignReward < battle.LevelNo;
}

void GiveFirstWinRewards(PlayerCall& call, const Schema::BattleT& battle,
                         const Tables::StaticLevelEntity& level, Rewards& rewards) {
  auto& player = *call.Account.Player;
  if (battle.Type == Records::LevelType_Campaign && player.NoCampaignReward < battle.LevelNo) {
    player.NoCampaignReward = battle.LevelNo;
    rewards.AddItem(level.RewardExtraItem(), level.RewardExtraItemAmount());
    // The player can get these heroes only once, so they are added even if he has no room for them.
    rewards.AddHeroes(level.RewardExtraHero(), level.RewardExtraHeroAmount());
    if (!FindLevel(call.World, battle.Type, battle.LevelNo + 1)) {
      SendMessage(call.Account, *call.World.OwnData.VictoryMessage, call.Now);
      AddUnreadMessages(call.Account, call.Answer);
    }
  }
  if (level.ExpeditionFirstWinRewardItem() == 0) return;
  auto& record = RecordOfLevel(call.Account, battle);
  if (!record.IsFirstWinExpeditionRewardTaken) {
    record.IsFirstWinExpeditionRewardTaken = true;
    rewards.AddItem(level.ExpeditionFirstWinRewardItem(), level.ExpeditionFirstWinRewardAmount());
  }
}

void GiveRewards(PlayerCall& call, const Schema::BattleT& battle,
                 const Tables::StaticLevelEntity& level, Rewards rewards) {
  if (!GivesRewards(call, battle)) return rewards.AddToAnswer();
  if (battle.EventId == 0) rewards.AddItems(level.RewardItems());
  for (const std::uint16_t loot : level.RewardLootIds())
    rewards.AddLoot(loot);
  rewards.AddItems(level.ExpeditionRewardItems());
  rewards.AddLoot(level.ExpeditionRewardLoot());
  for (std::uint32_t i = 0; i < level.ExpeditionRewardHeroAmount(); ++i)
    rewards.AddHero(level.ExpeditionRewardHero());
  rewards.AddItems(level.TowerRewardItems());
  GiveFirstWinRewards(call, battle, level, rewards);
  if (battle.EventId != 0) EndEventBattle(call, battle, level, rewards);
  if (battle.Type == Records::LevelType_PvP) {
    rewards.AddItemSilently(call.World.Data.Get<Tables::GameSettings>().PvpMedalItemId(), 1);
    CountArenaVictory(call.World, call.Account, battle.OpponentId, call.Now);
  }
  rewards.MergeChestContents();
  rewards.AddToAnswer();
}

void AdvanceProgress(PlayerCall& call, const Schema::BattleT& battle) {
  std::uint16_t* const progress = ProgressIn(*call.Account.Player, battle.Type);
  if (!progress || *progress != battle.LevelNo) return;
  const auto next = static_cast<std::uint16_t>(battle.LevelNo + 1);
  // The player stays on the last level of the campaign and can play it again and again. Other types
  // of levels are completed after their last one.
  const bool hasNext = FindLevel(call.World, battle.Type, next).has_value();
  if (hasNext || battle.Type != Records::LevelType_Campaign) ++*progress;
  JoinEvents(call.World, call.Account, call.Now);
  UpdateOffers(call.World, call.Account, call.Now);
}

// Gives the awards for arena days and events that ended while the player was fighting.
void SettleArenaAndEvents(PlayerCall& call) {
  SettleArena(call.World, call.Account, call.Now);
  JoinEvents(call.World, call.Account, call.Now);
}

void EndBattle(PlayerCall& call) {
  const auto battle = std::move(call.Account.Battle);
  const BattlePlan plan = ReadPlan(call.Request);
  if (!battle || battle->Type != plan.Type || battle->LevelNo != plan.LevelNo) {
    throw Refusal("R_BATTLE_OVER");
  }
  CheckReport(call.Request, battle->Seed);
  if (call.Request.Get<std::uint32_t>("revives") > battle->Revives) {
    throw Refusal("R_BATTLE_OVER");
  }
  TakeUsedItems(call, *battle);
  CountDeed(call, Schema::Deed_Battle);
  if (battle->Type == Records::LevelType_PvP) CountDeed(call, Schema::Deed_ArenaFight);
  const std::string result = call.Request.Text("result");
  if (result == "lost") return SettleArenaAndEvents(call);
  if (result != Tables::GetWinSeed(battle->Seed)) throw Refusal("This battle was not won");
  if (battle->Type == Records::LevelType_Campaign) CountDeed(call, Schema::Deed_CampaignVictory);
  if (IsExpedition(battle->Type)) CountDeed(call, Schema::Deed_ExpeditionVictory);
  GiveRewards(call, *battle, LevelOf(call.World, battle->Type, battle->LevelNo), Rewards(call));
  AdvanceProgress(call, *battle);
  SettleArenaAndEvents(call);
}

// Gives the rewards of a stage that the player has already won, without a fight.
void SkipExpedition(PlayerCall& call) {
  const BattlePlan plan = ReadPlan(call.Request);
  const auto level = LevelOf(call.World, plan.Type, plan.LevelNo);
  if (!IsExpedition(plan.Type) || std::ranges::count(OpenExpeditions(call.Now), plan.Type) == 0) {
    throw Refusal("T_ALERT_PORTAL_EXPEDITION_ENDED");
  }
  if (plan.LevelNo >= *ProgressIn(*call.Account.Player, plan.Type)) {
    throw Refusal("R_SKIP_NEEDS_VICTORY");
  }
  Pay(call, call.World.Data.Get<Tables::GameSettings>().ItemExpeditionSkipTicketId(), 1);
  Schema::BattleT battle;
  battle.Type = plan.Type;
  battle.LevelNo = plan.LevelNo;
  RecordOfLevel(call.Account, battle).IsFirstWinExpeditionRewardTaken = true;
  Rewards rewards(call);
  // Before a skip, clients don't warn players who have no room for more heroes. So heroes are added
  // even if there is no room.
  rewards.IgnoreHeroLimit();
  GiveRewards(call, battle, level, std::move(rewards));
  CountDeed(call, Schema::Deed_ExpeditionVictory);
}

void BuySkipTickets(PlayerCall& call) {
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  const auto amount = call.Request.Get<std::uint32_t>("amount");
  auto& bought = call.Account.Player->ExpeditionSkipTicketsDailyBought;
  if (amount < 1 || amount > settings.SmashBuyAmount() ||
      bought + amount > settings.SmashBuyAmount()) {
    throw Refusal("T_PORTAL_NO_TICKETS_LEFT");
  }
  Pay(call, settings.ItemGemsId(), Tables::SkipTicketsPrice(bought, amount, settings));
  bought += amount;
  Rewards rewards(call);
  rewards.AddItem(settings.ItemExpeditionSkipTicketId(), amount);
  rewards.AddToAnswer();
}

}  // namespace

std::span<const PlayerRoute> BattleRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/campaign/battlebegin", BeginBattle},
      {"api/campaign/battleend", EndBattle},
      {"api/campaign/battleitemuse", UseItem, Spends::Yes},
      {"api/campaign/revive", Revive, Spends::Yes},
      {"api/campaign/expeditionskip", SkipExpedition, Spends::Yes},
      {"api/campaign/expeditionskipticketbuy", BuySkipTickets, Spends::Yes},
      {"api/pvp/preview", PreviewOpponent},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
