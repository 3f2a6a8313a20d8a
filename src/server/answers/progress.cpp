// Rewards for quests and milestones, and the daily bonus.
#include "base/enum_names.h"
#include "base/text.h"
#include "server/milestones.h"

namespace Brannick::Server {
namespace {

void CollectQuest(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint16_t>("quest_id");
  auto* const record = FindRecord(
      call.Account.Quests, [&](const auto& each) { return each.QuestId == id && !each.IsDeleted; });
  const auto quest = FindById(call.World.Data.Get<Tables::StaticQuests>(), id);
  if (!record || !quest) throw Refusal("R_GONE");
  if (!record->IsFinished) throw Refusal("R_QUEST_NOT_DONE");
  if (record->IsCollected) throw Refusal("R_REWARD_TAKEN");
  record->IsCollected = true;
  // Main quests are deleted when their reward is collected, so that the next ones can be added.
  if (quest->Type() == Tables::QuestType::Quest) record->IsDeleted = true;
  Rewards rewards(call);
  rewards.AddItem(quest->RewardItem(), quest->RewardItemAmount());
  rewards.AddItem(quest->RewardItem2(), quest->RewardItemAmount2());
  rewards.AddItem(quest->RewardItem3(), quest->RewardItemAmount3());
  rewards.AddHeroes(quest->RewardHero(), quest->RewardHeroAmount());
  rewards.AddToAnswer();
}

// The request has a list of types and a list of numbers. The type and the number at the same index
// name one milestone.
void CollectMilestones(PlayerCall& call) {
  const std::string names = call.Request.Text("type");
  const auto types = Base::Split(names, ",");
  const auto numbers = call.Request.GetList<int>("nos");
  if (numbers.empty() || types.size() != numbers.size()) throw Refusal("R_GONE");
  const auto eventId = call.Request.Get<std::uint64_t>("event_id");
  Rewards rewards(call);
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    const auto type = Base::ParseEnum<Tables::MilestoneType>(types[i]);
    CollectMilestone(call, type.value_or(Tables::MilestoneType::None), numbers[i], eventId,
                     rewards);
  }
  // The player collects all rewards of an event at once and sees one total for each item. The total
  // includes the contents of chests.
  if (eventId != 0) rewards.MergeChestContents();
  rewards.AddToAnswer();
}

void ResetMilestones(PlayerCall& call) {
  ResetEventMilestones(call, call.Request.Get<std::uint64_t>("event_id"));
}

void ClaimDailyBonus(PlayerCall& call) {
  auto& player = *call.Account.Player;
  if (player.DailyBonusClaimedToday) throw Refusal("R_GIFT_TOMORROW");
  const auto find = [&](int no) {
    return FindRow(call.World.Data.Get<Tables::StaticDailyBonuses>(),
                   [&](const auto& row) { return row.BonusNo() == no; });
  };
  const auto next = find(player.LastClaimedDailyBonus + 1);
  const auto bonus = next ? next : find(1);
  if (!bonus) throw Refusal("R_GIFT_TOMORROW");
  player.DailyBonusClaimedToday = true;
  player.LastClaimedDailyBonus = bonus->BonusNo();
  Rewards rewards(call);
  rewards.AddItems(bonus->RewardItems());
  for (const std::uint16_t hero : bonus->RewardHeroes())
    rewards.AddHeroes(hero, 1);
  rewards.AddToAnswer();
}

}  // namespace

std::span<const PlayerRoute> ProgressRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/quests/collect", CollectQuest},
      {"api/items/collectmilestone", CollectMilestones},
      {"api/events/resetmilestones", ResetMilestones, Spends::Yes},
      {"api/dailybonus/claim", ClaimDailyBonus},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
