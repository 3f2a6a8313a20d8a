#include "server/quests.h"

#include <algorithm>

namespace Brannick::Server {
namespace {

constexpr std::size_t kMaxMainQuests = 4;  // open at the same time

// Calls the function with the progress of each open quest that counts the deed. Then limits the
// progress to the quest's goal, and finishes the quest if it is reached.
template <class Function>
void ForQuests(PlayerCall& call, Schema::Deed deed, Function&& function) {
  for (const auto& goal : call.World.OwnData.QuestGoals) {
    if (goal->Counts != deed) continue;
    const auto quest = FindById(call.World.Data.Get<Tables::StaticQuests>(), goal->Quest);
    for (const auto& record : call.Account.Quests) {
      if (!quest || record->QuestId != goal->Quest || record->IsDeleted || record->IsFinished) {
        continue;
      }
      function(record->Progress);
      record->Progress = std::min(record->Progress, quest->ProgressLimit());
      record->IsFinished = record->Progress == quest->ProgressLimit();
    }
  }
}

void RaiseProgress(PlayerCall& call, Schema::Deed deed, std::uint32_t reached) {
  ForQuests(call, deed, [&](std::uint32_t& progress) { progress = std::max(progress, reached); });
}

// Whether the player has unlocked the place where the quest is done, such as the arena.
bool IsOpen(const PlayerCall& call, const Tables::StaticQuestEntity& quest) {
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  const auto isReached = [&](int level) { return call.Account.Player->NoCampaign >= level; };
  using enum Tables::QuestPlace;
  switch (quest.Place()) {
    case Arena:
      return isReached(settings.FeatureUnlockLevelArena());
    case Missions:
      return isReached(settings.FeatureUnlockLevelMissions());
    case Portal:
      return isReached(settings.FeatureUnlockLevelPortal());
    case Tower:
      return isReached(settings.FeatureUnlockLevelTower());
    default:
      return true;
  }
}

// Returns how much of a main quest the player had done before he got it. Other quests start at 0.
std::uint32_t DoneBefore(const PlayerCall& call, const Tables::StaticQuestEntity& quest) {
  if (quest.Type() != Tables::QuestType::Quest) return 0;
  const auto& deeds = call.Account.Deeds;
  for (const auto& goal : call.World.OwnData.QuestGoals) {
    const auto deed = static_cast<std::size_t>(goal->Counts);
    if (goal->Quest == quest.Id() && deed < deeds.size()) return deeds[deed];
  }
  return 0;
}

// Adds new quests. Main quests come in order, and only a few are open at a time. If a main quest's
// place isn't unlocked yet, the quest isn't added, and no other quest is added instead.
void AddQuests(PlayerCall& call) {
  std::size_t open = 0;
  std::vector<Tables::StaticQuestEntity> more;
  for (const auto& quest : call.World.Data.Get<Tables::StaticQuests>().Collection()) {
    const bool isMain = quest.Type() == Tables::QuestType::Quest;
    const auto isIt = [&](const auto& record) { return record.QuestId == quest.Id(); };
    const auto* const record = FindRecord(call.Account.Quests, isIt);
    if (!record) {
      more.push_back(quest);
    } else if (isMain && !record->IsDeleted) {
      ++open;
    }
  }
  std::ranges::stable_sort(more, {}, [](const auto& quest) { return quest.DisplayOrder(); });
  for (const auto& quest : more) {
    if (quest.Type() == Tables::QuestType::Quest && ++open > kMaxMainQuests) continue;
    if (!IsOpen(call, quest)) continue;
    Records::PlayerQuestRefT record;
    record.QuestId = quest.Id();
    record.Progress = std::min(DoneBefore(call, quest), quest.ProgressLimit());
    record.IsFinished = record.Progress == quest.ProgressLimit();
    AddRecord(call.Account, call.Account.Quests, record);
  }
}

}  // namespace

void CountDeed(PlayerCall& call, Schema::Deed deed, std::uint32_t times) {
  auto& deeds = call.Account.Deeds;
  deeds.resize(std::max(deeds.size(), static_cast<std::size_t>(deed) + 1));
  deeds[static_cast<std::size_t>(deed)] += times;
  ForQuests(call, deed, [&](std::uint32_t& progress) { progress += times; });
}

void UpdateQuests(PlayerCall& call) {
  AddQuests(call);
  RaiseProgress(call, Schema::Deed_CampaignStage, call.Account.Player->NoCampaign);
  RaiseProgress(call, Schema::Deed_TowerFloor, call.Account.Player->NoGhostTower);
  if (call.Account.Player->TeamLevel > 1) RaiseProgress(call, Schema::Deed_TeamLevel, 1);
  // Trainers don't belong to the collection of heroes.
  const auto isHero = [heroes = call.World.Data.Get<Tables::StaticHeroes>()](std::uint16_t id) {
    const auto kind = FindById(heroes, id);
    return kind && !kind->IsTrainer();
  };
  RaiseProgress(
      call, Schema::Deed_HeroesFound,
      static_cast<std::uint32_t>(std::ranges::count_if(UpdateFoundHeroes(call.Account), isHero)));
}

// Replaces the records of the quests instead of resetting them, so that clients don't take the new
// quests for the old ones.
void RestartQuests(const World& world, Account& account, Tables::QuestType type) {
  std::vector<std::uint16_t> again;
  for (const auto& record : account.Quests) {
    const auto quest = FindById(world.Data.Get<Tables::StaticQuests>(), record->QuestId);
    if (!quest || quest->Type() != type || record->IsDeleted) continue;
    // Quests that the player has finished still give their points, even if he hasn't collected
    // them.
    if (record->IsFinished && !record->IsCollected) {
      for (const auto& [item, amount] : {std::pair(quest->RewardItem(), quest->RewardItemAmount()),
                                         {quest->RewardItem2(), quest->RewardItemAmount2()},
                                         {quest->RewardItem3(), quest->RewardItemAmount3()}}) {
        if (item != 0) ItemOf(account, item).Amount += amount;
      }
    }
    record->IsDeleted = true;
    again.push_back(record->QuestId);
  }
  for (const std::uint16_t id : again) {
    Records::PlayerQuestRefT record;
    record.QuestId = id;
    AddRecord(account, account.Quests, record);
  }
}

}  // namespace Brannick::Server
