// Missions that keep heroes away for some hours.
#include "server/missions.h"

#include <algorithm>

#include "data/tables/formulas.h"
#include "server/answers/common.h"
#include "server/quests.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

using Mission = Records::PlayerMissionRefT;

// Returns the mission that the request names, or refuses the request if it doesn't have this
// status.
Mission& MissionOf(PlayerCall& call, Records::MissionStatus status, const char* refusal) {
  FinishMissions(call.Account, call.Now);
  const auto id = call.Request.Get<std::uint64_t>("mission_id");
  auto* const mission = FindRecord(call.Account.Missions, [&](const auto& each) {
    return each.Id == id && !each.IsDeleted && each.Status == status;
  });
  if (!mission) throw Refusal(refusal);
  return *mission;
}

// Returns nothing if the tables no longer have this mission.
std::optional<Tables::StaticMissionEntity> KindOf(const PlayerCall& call, const Mission& mission) {
  return FindById(call.World.Data.Get<Tables::StaticMissions>(), mission.MissionId);
}

void FreeHeroes(Account& account, const Mission& mission) {
  for (const auto& hero : account.Heroes) {
    if (hero->MissionRefId == mission.Id) hero->MissionRefId = 0;
  }
}

void Start(PlayerCall& call) {
  Mission& mission = MissionOf(call, Records::MissionStatus_New, "R_MISSION_GONE");
  const auto kind = KindOf(call, mission);
  if (!kind) throw Refusal("R_GONE");
  const auto ids = call.Request.GetList<std::uint64_t>("heroes");
  if (ids.size() != kind->ReqHeroCount()) {
    throw Refusal("R_MISSION_HEROES", kind->ReqHeroCount());
  }
  std::vector<const Records::PlayerHeroRefT*> heroes;
  for (const std::uint64_t id : ids) {
    auto& hero = HeroOf(call, id);
    if (hero.MissionRefId != 0) throw Refusal("T_HERO_ON_MISSION");
    hero.MissionRefId = mission.Id;  // so that no hero is sent twice
    heroes.push_back(&hero);
  }
  if (!CanDoMission(call.World, *kind, heroes)) {
    throw Refusal("T_ALERT_START_BUTTON_MISSION_REQUIREMENTS_NOT_MET");
  }
  mission.Status = Records::MissionStatus_Started;
  mission.MissionEndTs = call.Now + kind->Duration();
  auto& sent = call.Account.SentMissions;
  if (std::ranges::count(sent, mission.Id) != 0) return;
  sent.push_back(mission.Id);
  CountDeed(call, Schema::Deed_Mission);
}

void Get(PlayerCall& call) {
  FinishMissions(call.Account, call.Now);
  for (const auto& mission : call.Account.Missions) {
    if (!mission->IsDeleted) call.Answer.Add(*mission);
  }
}

void Claim(PlayerCall& call) {
  Mission& mission = MissionOf(call, Records::MissionStatus_Finished, "R_MISSION_NOT_OVER");
  // The heroes return even if the tables no longer have this mission.
  if (const auto kind = KindOf(call, mission)) {
    Rewards rewards(call);
    rewards.AddItems(kind->RewardItems());
    rewards.AddToAnswer();
  }
  FreeHeroes(call.Account, mission);
  mission.Status = Records::MissionStatus_Claimed;
  mission.IsDeleted = true;
}

void Cancel(PlayerCall& call) {
  Mission& mission = MissionOf(call, Records::MissionStatus_Started, "R_MISSION_OVER");
  FreeHeroes(call.Account, mission);
  mission.Status = Records::MissionStatus_New;
  mission.MissionEndTs = 0;
}

void Skip(PlayerCall& call) {
  Mission& mission = MissionOf(call, Records::MissionStatus_Started, "R_MISSION_OVER");
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Pay(call, settings.ItemGemsId(),
      Tables::GemCostForTime(static_cast<float>(mission.MissionEndTs - call.Now), settings));
  mission.MissionEndTs = call.Now;
  mission.Status = Records::MissionStatus_Finished;
}

void Lock(PlayerCall& call) {
  MissionOf(call, Records::MissionStatus_New, "R_MISSION_GONE").IsLocked =
      call.Request.Get<int>("set") > 0;
}

void Refresh(PlayerCall& call) {
  const auto old = std::ranges::count_if(call.Account.Missions, [](const auto& mission) {
    return mission->Status == Records::MissionStatus_New && !mission->IsLocked &&
           !mission->IsDeleted;
  });
  if (old == 0) throw Refusal("T_MISSIONS_NOTHING_TO_REFRESH");
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Pay(call, settings.ItemGemsId(), old * settings.GemMissionRefresh());
  ReplaceMissions(call.World, call.Account);
}

}  // namespace

std::span<const PlayerRoute> MissionRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/missions/start", Start},
      {"api/missions/get", Get},
      {"api/missions/claim", Claim},
      {"api/missions/cancel", Cancel},
      {"api/missions/skip", Skip, Spends::Yes},
      {"api/missions/lock", Lock},
      {"api/missions/refresh", Refresh, Spends::Yes},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
