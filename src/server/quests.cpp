#include "server/quests.h"

#include <algorithm>
#include <set>

namespace Brannick::Server {
namespace {

constexpr std::size_t kMainQuests = 4;  // at a time

// Calls the function with each open quest that counts the deed, and how much it asks for.
template <class Function>
void ForQuests(PlayerCall& call, Schema::Deed deed, Function&& function) {
  for (const auto& goal : call.World.Own.QuestGoals) {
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

void Reach(PlayerCall& call, Schema::Deed deed, std::uint32_t place) {
  ForQuests(call, deed, [&](std::uint32_t& progress) { progress = std::max(progress, place); });
}

std::uint32_t CountKindsOfHeroes(const Account& account) {
  std::set<std::uint16_t> kinds;
  for (const auto& hero : account.Heroes)
    kinds.insert(hero->HeroTpl);
  return static_cast<std::uint32_t>(kinds.size());
}

void AddMainQuests(PlayerCall& call) {
  const auto& quests = call.World.Data.Get<Tables::StaticQuests>();
  std::size_t open = 0;
  std::vector<Tables::StaticQuestEntity> more;
  for (const auto& quest : quests.Collection()) {
    if (quest.Type() != Tables::QuestType::Quest) continue;
    const auto isIt = [&](const auto& record) { return record.QuestId == quest.Id(); };
    const auto* const record = FindRecord(call.Account.Quests, isIt);
    if (!record) {
      more.push_back(quest);
    } else if (!record->IsDeleted) {
      ++open;
    }
  }
  std::ranges::stable_sort(more, {}, [](const auto& quest) { return quest.DisplayOrder(); });
  for (std::size_t i = 0; i < more.size() && open + i < kMainQuests; ++i) {
    Records::PlayerQuestRefT record;
    record.QuestId = more[i].Id();
    AddRecord(call.Account, call.Account.Quests, record);
  }
}

}  // namespace

void CountDeed(PlayerCall& call, Schema::Deed deed, std::uint32_t times) {
  ForQuests(call, deed, [&](std::uint32_t& progress) { progress += times; });
}

void UpdateQuests(PlayerCall& call) {
  AddMainQuests(call);
  Reach(call, Schema::Deed_CampaignStage, call.Account.Player->NoCampaign);
  Reach(call, Schema::Deed_TowerFloor, call.Account.Player->NoGhostTower);
  Reach(call, Schema::Deed_HeroesFound, CountKindsOfHeroes(call.Account));
}

void RestartQuests(const World& world, Account& account, Tables::QuestType type) {
  for (const auto& record : account.Quests) {
    const auto quest = FindById(world.Data.Get<Tables::StaticQuests>(), record->QuestId);
    if (!quest || quest->Type() != type) continue;
    record->Progress = 0;
    record->IsFinished = record->IsCollected = record->IsDeleted = false;
  }
}

}  // namespace Brannick::Server
