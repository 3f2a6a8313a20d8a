/*
 * Builds the account of a new player from one of two prepared players, then fills in what depends
 * on the token, the time and the static data. The steps build on each other: records get their ids
 * first, then heroes and their running missions are completed, and the free places are filled with
 * new missions. Level, offers and energy come last because they read what was set before.
 */
#include "base/digest.h"
#include "server/missions.h"
#include "server/offers.h"
#include "server/progress.h"
#include "server/tutorials.h"

namespace Brannick::Server {
namespace {

// Players see their id, so it is short.
std::uint64_t PlayerId(const std::string& token) {
  // Twelve hex digits are 48 bits, so the number fits. The remainder is below 900,000,000, which
  // gives ids from 100,000,000 to 999,999,999, all with nine digits. The same token gives the same
  // id.
  constexpr std::uint64_t kFirst = 100'000'000;
  return kFirst + std::stoull(Base::Sha1(token).substr(0, 12), nullptr, 16) % (9 * kFirst);
}

void AddStartHeroes(const World& world, Account& account) {
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  std::uint8_t position = 0;
  for (const int id : {settings.StartHero1(), settings.StartHero2(), settings.StartHero3(),
                       settings.StartHero4(), settings.StartHero5()}) {
    const auto hero =
        FindById(world.Data.Get<Tables::StaticHeroes>(), static_cast<std::uint64_t>(id));
    if (!hero) continue;
    // The position grows only for heroes that exist, so a missing one leaves no gap: if the second
    // id has no row, the third hero gets position 2, in every team.
    AddHero(account, *hero).TeamPositions.assign(kTeamCount, ++position);
    if (position == 1) account.Player->AvatarFile = hero->PlayerAvatarFile();
  }
}

// Completes the records of heroes that new players start with. If such a hero is on a mission, his
// record names the mission by its static id, and the player's record of the mission is added here.
void CompleteHeroes(const World& world, Account& account, std::int64_t now) {
  for (const auto& record : account.Heroes) {
    const auto hero = FindById(world.Data.Get<Tables::StaticHeroes>(), record->HeroTpl);
    if (hero) CompleteHero(*record, *hero);
    if (record->MissionRefId == 0) continue;
    const auto isIt = [&](const auto& each) { return each.MissionId == record->MissionRefId; };
    // Heroes on the same mission share one record: the first adds it and the others find it here.
    const auto* mission = FindRecord(account.Missions, isIt);
    if (!mission) {
      const auto kind = FindById(world.Data.Get<Tables::StaticMissions>(), record->MissionRefId);
      Records::PlayerMissionRefT started;
      started.MissionId = static_cast<std::uint32_t>(record->MissionRefId);
      started.Status = Records::MissionStatus_Started;
      // A mission without a row gets a duration of 0 and so ends at once.
      started.MissionEndTs = now + (kind ? kind->Duration() : 0);
      mission = &AddRecord(account, account.Missions, started);
    }
    // From here on the field holds a record's id, not a static id. Running this function twice on
    // an account would look up the wrong missions.
    record->MissionRefId = mission->Id;
  }
}

// Adds a record for each milestone track.
void AddMilestones(const World& world, Account& account) {
  for (const auto& milestone : world.Data.Get<Tables::StaticMilestones>().Collection()) {
    const auto type = static_cast<Records::MilestoneType>(milestone.Type());
    const auto isIt = [&](const auto& each) {
      return each.Type == type && each.Version == milestone.Version();
    };
    // The table has a row for each step, but steps of one type and version share a record.
    if (FindRecord(account.Milestones, isIt)) continue;
    Records::PlayerMilestoneRefT record;
    record.Type = type;
    record.Version = milestone.Version();
    AddRecord(account, account.Milestones, record);
  }
}

}  // namespace

Account NewAccount(World& world, std::string token, const Texts& texts) {
  const std::int64_t now = world.Now();
  Account account = world.IsVeteran ? *world.OwnData.VeteranPlayer : *world.OwnData.NewPlayer;
  // The ids run on across all lists, so no two records share one. Starting from 0, lists of 2 and
  // 3 records get 1 to 2 and 3 to 5. `CompleteHeroes` copies mission ids into heroes, so this must
  // come first.
  const auto number = [&](auto list) {
    for (const auto& record : account.*list)
      record->Id = ++account.LastRecordId;
  };
  std::apply([&](auto... lists) { (number(lists), ...); }, kRecordLists);
  account.Token = std::move(token);
  account.IdleSinceTs = now;
  auto& player = *account.Player;
  // Reads the account's token, because `token` has been moved from.
  player.Id = PlayerId(account.Token);
  player.CreatedTs = now;
  player.InviteCode = "BR" + std::to_string(player.Id);
  player.InviteFriendUri = "https://brannick.example/join?invite_code=" + player.InviteCode;
  player.Name = texts.Get(player.Name);
  for (const auto& message : account.Messages)
    message->CreatedAt = now;
  if (account.Heroes.empty()) AddStartHeroes(world, account);
  AddMilestones(world, account);
  CompleteHeroes(world, account, now);
  // Must follow `CompleteHeroes`, whose started missions count towards the first day's number.
  FillMissions(world, account);
  if (!world.HasTutorials) CompleteAllTutorials(world, account);
  UpdateLevel(world, account);
  UpdateOffers(world, account, now);
  // Fills the energy up to the maximum for the level, so the level must be up to date by now.
  ItemOf(account, world.Data.Get<Tables::GameSettings>().ItemEnergyId()).Amount =
      LevelRow(world, account).EnergyMax();
  player.LastEnergyRenew = now;
  return account;
}

}  // namespace Brannick::Server
