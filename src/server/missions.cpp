#include "server/missions.h"

#include <algorithm>
#include <array>
#include <span>

namespace Brannick::Server {
namespace {

// The building can't be raised.
constexpr int kBuildingLevel = 1;

// Among those of as many stars as chance wants, and that the player neither has nor had just now.
std::optional<Tables::StaticMissionEntity> DrawMission(
    World& world, const Account& account, const Tables::StaticMissionSettingEntity& settings,
    std::span<const std::uint32_t> replaced) {
  const std::array chances{settings.Star1Chance(), settings.Star2Chance(), settings.Star3Chance(),
                           settings.Star4Chance(), settings.Star5Chance(), settings.Star6Chance(),
                           settings.Star7Chance()};
  std::vector<const Records::PlayerHeroRefT*> heroes;  // at home or not
  for (const auto& hero : account.Heroes) {
    if (!hero->IsDeleted) heroes.push_back(hero.get());
  }
  std::vector<Tables::StaticMissionEntity> missions;
  std::vector<double> weights;
  for (const auto& mission : world.Data.Get<Tables::StaticMissions>().Collection()) {
    const auto isIt = [&](const auto& record) {
      return record.MissionId == mission.Id() && !record.IsDeleted;
    };
    const std::size_t stars = mission.Quality();
    if (stars < 1 || stars > chances.size() || FindRecord(account.Missions, isIt) ||
        std::ranges::count(replaced, mission.Id()) != 0 || !CanDoMission(world, mission, heroes)) {
      continue;
    }
    missions.push_back(mission);
    weights.push_back(static_cast<double>(chances[stars - 1]) * mission.Weight());
  }
  if (missions.empty()) return std::nullopt;
  return missions[std::discrete_distribution<std::size_t>(weights.begin(),
                                                          weights.end())(world.Random)];
}

void Fill(World& world, Account& account, std::span<const std::uint32_t> replaced) {
  const auto settings = FindRow(world.Data.Get<Tables::StaticMissionSettings>(),
                                [](const auto& row) { return row.Level() == kBuildingLevel; });
  if (!settings) return;
  auto open = std::ranges::count(account.Missions, false,
                                 [](const auto& mission) { return mission->IsDeleted; });
  for (; open < settings->MissionCount(); ++open) {
    auto mission = DrawMission(world, account, *settings, replaced);
    if (!mission) mission = DrawMission(world, account, *settings, {});
    if (!mission) return;
    Records::PlayerMissionRefT record;
    record.MissionId = mission->Id();
    record.Status = Records::MissionStatus_New;
    AddRecord(account, account.Missions, record);
  }
}

}  // namespace

bool CanDoMission(const World& world, const Tables::StaticMissionEntity& mission,
                  const std::vector<const Records::PlayerHeroRefT*>& heroes) {
  int all = 0;
  int ofColour = 0;
  int ofStars = 0;
  int ofClass = 0;
  for (const auto* const hero : heroes) {
    const auto kind = FindById(world.Data.Get<Tables::StaticHeroes>(), hero->HeroTpl);
    if (!kind || kind->IsTrainer()) continue;
    ++all;
    ofColour += kind->Color() == mission.ReqColor();
    ofStars += hero->Stars >= mission.ReqMinStars();
    ofClass += kind->Class() == mission.ReqClass();
  }
  return all >= mission.ReqHeroCount() &&
         (mission.ReqColor() == Tables::HeroColor::None || ofColour >= mission.ReqColorCount()) &&
         ofStars >= mission.ReqMinStarsCount() &&
         (mission.ReqClass() == Tables::HeroClass::None || ofClass >= mission.ReqClassCount());
}

void FillMissions(World& world, Account& account) {
  Fill(world, account, {});
}

void RenewMissions(World& world, Account& account) {
  std::vector<std::uint32_t> replaced;
  for (const auto& mission : account.Missions) {
    if (mission->Status == Records::MissionStatus_New && !mission->IsLocked &&
        !mission->IsDeleted) {
      mission->IsDeleted = true;
      replaced.push_back(mission->MissionId);
    }
  }
  Fill(world, account, replaced);
}

void FinishMissions(Account& account, std::int64_t now) {
  for (const auto& mission : account.Missions) {
    if (mission->Status == Records::MissionStatus_Started && mission->MissionEndTs <= now) {
      mission->Status = Records::MissionStatus_Finished;
    }
  }
}

}  // namespace Brannick::Server
