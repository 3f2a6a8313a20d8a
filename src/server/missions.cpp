/*
 * Draws random missions for a player and checks whether heroes meet a mission's requirements.
 * Filling, offering and replacing all end in `Add`, which draws one mission at a time, and differ
 * in how many they ask for and which ids they try to avoid. Missions taken off the offer are
 * marked as deleted rather than erased, and this must happen before the new ones are counted and
 * drawn.
 */
#include "server/missions.h"

#include <algorithm>
#include <array>
#include <span>

namespace Brannick::Server {
namespace {

// The building for missions can't be upgraded.
constexpr int kBuildingLevel = 1;

// Without a matching row, the number per day is 0 and `Add` does nothing.
std::optional<Tables::StaticMissionSettingEntity> SettingsOf(const World& world) {
  return FindRow(world.Data.Get<Tables::StaticMissionSettings>(),
                 [](const auto& row) { return row.Level() == kBuildingLevel; });
}

// Draws a mission by the chances for its number of stars. Leaves out missions that the player has,
// that are in `replaced`, or that his heroes can't do.
std::optional<Tables::StaticMissionEntity> DrawMission(
    World& world, const Account& account, const Tables::StaticMissionSettingEntity& settings,
    std::span<const std::uint32_t> replaced) {
  const std::array chances{settings.Star1Chance(), settings.Star2Chance(), settings.Star3Chance(),
                           settings.Star4Chance(), settings.Star5Chance(), settings.Star6Chance(),
                           settings.Star7Chance()};
  std::vector<const Records::PlayerHeroRefT*> heroes;  // including those on missions
  for (const auto& hero : account.Heroes) {
    if (!hero->IsDeleted) heroes.push_back(hero.get());
  }
  std::vector<Tables::StaticMissionEntity> missions;
  std::vector<double> weights;
  for (const auto& mission : world.Data.Get<Tables::StaticMissions>().Collection()) {
    // Deleted records don't count as missions that the player has. Those just taken off the offer
    // are thus kept out by `replaced` alone.
    const auto isIt = [&](const auto& record) {
      return record.MissionId == mission.Id() && !record.IsDeleted;
    };
    const std::size_t stars = mission.Quality();
    if (stars < 1 || stars > chances.size() || FindRecord(account.Missions, isIt) ||
        std::ranges::count(replaced, mission.Id()) != 0 || !CanDoMission(world, mission, heroes)) {
      continue;
    }
    missions.push_back(mission);
    // The weight applies to each mission, not to its number of stars as a whole. A chance of 30
    // and a weight of 2 give 60, so that mission is drawn six times as often as one with 10 and 1.
    // Two missions with equal stars and weights double the share of their stars.
    weights.push_back(static_cast<double>(chances[stars - 1]) * mission.Weight());
  }
  // A distribution without weights yields 0, which would read past the end of the empty list.
  if (missions.empty()) return std::nullopt;
  return missions[std::discrete_distribution<std::size_t>(weights.begin(),
                                                          weights.end())(world.Random)];
}

void Add(World& world, Account& account, std::ptrdiff_t count,
         std::span<const std::uint32_t> replaced) {
  const auto settings = SettingsOf(world);
  if (!settings) return;
  // A count of 0 or less adds nothing, so callers may pass a difference without checking it. Each
  // record added here keeps its mission out of the next draw.
  for (; count > 0; --count) {
    auto mission = DrawMission(world, account, *settings, replaced);
    // If no other mission is left, a replaced one may come back, which is better than a shorter
    // list. If that fails too, the player gets fewer missions.
    if (!mission) mission = DrawMission(world, account, *settings, {});
    if (!mission) return;
    Records::PlayerMissionRefT record;
    record.MissionId = mission->Id();
    record.Status = Records::MissionStatus_New;
    AddRecord(account, account.Missions, record);
  }
}

std::ptrdiff_t MissionsPerDay(const World& world) {
  const auto settings = SettingsOf(world);
  return settings ? settings->MissionCount() : 0;
}

bool IsOnOffer(const Records::PlayerMissionRefT& mission) {
  return mission.Status == Records::MissionStatus_New && !mission.IsDeleted;
}

// Deletes the missions on offer that the player hasn't locked, and returns their ids.
std::vector<std::uint32_t> RemoveOfferedMissions(Account& account) {
  std::vector<std::uint32_t> taken;
  for (const auto& mission : account.Missions) {
    if (!IsOnOffer(*mission) || mission->IsLocked) continue;
    mission->IsDeleted = true;
    taken.push_back(mission->MissionId);
  }
  return taken;
}

}  // namespace

bool CanDoMission(const World& world, const Tables::StaticMissionEntity& mission,
                  const std::vector<const Records::PlayerHeroRefT*>& heroes) {
  // Each requirement is counted on its own, so one hero can serve several. If a mission needs two
  // heroes, one of a colour and one of a class, a hero with both and any second hero are enough,
  // provided the stars fit.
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
  // Counts every record, whatever its status. With 8 missions per day and 3 records, 5 are added.
  Add(world, account, MissionsPerDay(world) - std::ssize(account.Missions), {});
}

void OfferMissions(World& world, Account& account) {
  const auto taken = RemoveOfferedMissions(account);
  // After the removal, only locked missions are still on offer. With 10 per day, 2 locked and 3
  // started, 8 are added.
  const auto locked = std::ranges::count_if(
      account.Missions, [](const auto& mission) { return IsOnOffer(*mission); });
  Add(world, account, MissionsPerDay(world) - locked, taken);
}

void ReplaceMissions(World& world, Account& account) {
  const auto taken = RemoveOfferedMissions(account);
  // Adds as many as were removed, regardless of the number per day.
  Add(world, account, std::ssize(taken), taken);
}

void FinishMissions(Account& account, std::int64_t now) {
  for (const auto& mission : account.Missions) {
    // A mission that ends exactly at `now` is finished.
    if (mission->Status == Records::MissionStatus_Started && mission->MissionEndTs <= now) {
      mission->Status = Records::MissionStatus_Finished;
    }
  }
}

}  // namespace Brannick::Server
