/*
 * Builds the ranking lists of the arena and of events, and turns the player's place in them into
 * rewards that wait to be collected. The other competitors are computed: their scores follow from
 * their number, the day or event and the time, so the same arguments give the same scores and
 * nothing about them needs storing. Each list is filled, sorted, and only then gets the player
 * inserted. SettleArena awards finished arena days, and CountArenaVictory can redo such an award
 * if a fight ends late.
 */
#include "server/rankings.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "base/enum_names.h"
#include "server/battle_setup.h"
#include "server/calendar.h"

namespace Brannick::Server {
namespace {

// An opponent's id is the day times this, plus a number from 1 to 19. Opponent 7 of day 20000 has
// the id 2000007, so the id alone tells the day on which a fight began.
constexpr std::int64_t kIdsOfDay = 100;

// The wins of each opponent at the end of a day, from the weakest to the strongest. A player who
// wins all ten fights is among the first five. With the player, there are as many ranks as in the
// leagues' tables.
constexpr std::array<int, 19> kWins{0, 1, 2, 2, 3, 4, 4, 5, 6, 7, 7, 8, 8, 9, 9, 10, 11, 11, 12};

std::uint64_t WinsUntil(std::size_t opponent, std::uint32_t day, std::int64_t now) {
  // No opponent wins in the last hour, so that the player's rank no longer changes before midnight.
  constexpr auto kSeconds = static_cast<double>(kDay - 60 * 60);
  // Limited to 0 before the day and 1 after its 23rd hour, so a finished day always gives the full
  // wins.
  const double passed = std::clamp(static_cast<double>(now - day * kDay) / kSeconds, 0.0, 1.0);
  // Some opponents win early, others late.
  const double haste = 0.7 + 0.1 * static_cast<double>((opponent * 7 + day) % 9);
  return static_cast<std::uint64_t>(kWins[opponent - 1] * std::pow(passed, haste));
}

// Leaves the score at its default. Callers set it before they insert the position.
std::unique_ptr<Records::LadderPositionT> OwnPosition(const World& world, const Account& account) {
  auto own = std::make_unique<Records::LadderPositionT>();
  own->PlayerId = account.Player->Id;
  own->PlayerName = account.Player->Name;
  own->AvatarFile = account.Player->AvatarFile;
  for (const auto* const hero : TeamOf(account, account.Player->DefenceTeamNo))
    own->PvpDefPower += PowerOfHero(world, account, *hero);
  own->TeamPower = own->PvpDefPower;
  return own;
}

void Sort(Records::RankingLadderT& ladder) {
  std::ranges::stable_sort(ladder.Ladder, std::greater(),
                           [](const auto& position) { return position->Score; });
}

// Inserts the player before others with the same score.
void Insert(Records::RankingLadderT& ladder, std::unique_ptr<Records::LadderPositionT> own) {
  // Needs a list that is already sorted from high to low. With scores 9, 7, 7, 4, a player with 7
  // takes the second place.
  const auto isBehind = [&](const auto& other) { return other->Score <= own->Score; };
  const auto place = std::ranges::find_if(ladder.Ladder, isBehind);
  ladder.Ladder.insert(place, std::move(own));
}

// Fills what arena and event rewards have in common. The caller adds the fields that tell where
// the reward comes from.
Records::PlayerAwaitingRewardRefT MakeAwaitingReward(const char* type, std::size_t rank,
                                                     std::uint64_t score,
                                                     const Tables::RankingReward& row) {
  Records::PlayerAwaitingRewardRefT reward;
  reward.Type = type;
  reward.Place = static_cast<std::uint16_t>(rank);
  reward.Score = score;
  for (const std::uint32_t hero : row.RewardHeroes())
    reward.RewardHeroes.push_back(hero);
  for (const auto& item : row.RewardItems()) {
    Records::ItemPairGpT pair;
    pair.ItemId = item.ItemId();
    pair.Amount = item.Amount();
    reward.RewardItems.push_back(std::make_unique<Records::ItemPairGpT>(pair));
  }
  return reward;
}

std::uint64_t StagesOf(const World& world, const Tables::StaticEventEntity& event) {
  // Levels of the first event for new players have the numbers from 101 on, those of the second
  // from 201 on.
  const int order = event.NewbieFixedOrder();
  // Order 0 counts the levels numbered below 100 of the general type; order 2 counts those from
  // 200 to 299 of the type for new players.
  const auto type =
      order == 0 ? Tables::LevelType::EventBestScore : Tables::LevelType::NewbieEventBestScore;
  const auto levels = world.Data.Get<Tables::StaticLevels>().Collection();
  return static_cast<std::uint64_t>(std::ranges::count_if(levels, [&](const auto& level) {
    return level.Type() == type && level.No() / 100 == order;
  }));
}

std::optional<Tables::StaticPvpLeagueEntity> LeagueOf(const World& world, const Account& account) {
  // An account without a league yet, stored as 0, plays in league 1.
  return FindById(world.Data.Get<Tables::StaticPvpLeagues>(),
                  std::max<std::uint32_t>(account.ArenaLeague, 1));
}

void Award(const World& world, Account& account, const Records::PlayerPvpRefT& day) {
  const auto league = LeagueOf(world, account);
  if (!league) return;
  // The start of the next day, when all opponents have their final wins. The rank is therefore the
  // same however late the day is settled.
  const std::int64_t end = (std::int64_t{day.PvpDay} + 1) * kDay;
  const std::size_t rank = OwnPlace(ArenaLadder(world, account, day.PvpDay, end), account);
  for (const auto& row : league->Rewards()) {
    if (rank < row.PlaceMin() || rank > row.PlaceMax()) continue;
    auto reward = MakeAwaitingReward("PvP", rank, day.Wins, row);
    // Names the league in which the day was played, before the move below. CountArenaVictory needs
    // it to undo that move, and finds the reward by its day in SourceId.
    reward.League = Base::EnumText(league->Type());
    reward.SourceId = day.PvpDay;
    AddRecord(account, account.AwaitingRewards, std::move(reward));
    account.ArenaLeague =
        static_cast<std::uint16_t>(league->Id() + row.Promotion() - row.Degradation());
    return;
  }
}

}  // namespace

std::string NameOfOther(std::uint64_t number) {
  constexpr std::array kNames{"Aldous",  "Branwen", "Corwin",  "Dagmar", "Edda", "Fenna", "Garrick",
                              "Hild",    "Ingo",    "Jorunn",  "Kendra", "Leif", "Mirko", "Nadja",
                              "Ottokar", "Pilar",   "Quentin", "Ronja",  "Svea", "Thilo", "Ursel",
                              "Viggo",   "Wanda",   "Ximena",  "Yorick", "Zora"};
  // Appended to make more names, because numbers fit any language.
  constexpr std::array kNumbers{"", "7", "21", "42", "99"};
  // The two lengths, 26 and 5, have no common divisor, so 130 numbers in a row give different
  // names. Changing the length of either list can make names repeat within one ranking.
  return std::string(kNames[number % kNames.size()]) + kNumbers[number % kNumbers.size()];
}

// Creates the record on the first request for a day, so even a mere look at the ladder can change
// the account.
Records::PlayerPvpRefT& ArenaRecordOf(const World& world, Account& account, std::uint32_t day) {
  const auto isIt = [&](const auto& record) { return record.PvpDay == day; };
  if (auto* const known = FindRecord(account.ArenaDays, isIt)) return *known;
  Records::PlayerPvpRefT record;
  record.PvpDay = day;
  // Opponents keep their teams all day, however strong the player becomes.
  account.ArenaTeamLevel = account.Player->TeamLevel;
  account.ArenaTeamPower = BestPower(world, account);
  return AddRecord(account, account.ArenaDays, std::move(record));
}

bool CanFightInArena(const World& world, Account& account, std::int64_t opponentId,
                     std::int64_t now) {
  const std::int64_t number = opponentId % kIdsOfDay;
  const auto& today = ArenaRecordOf(world, account, static_cast<std::uint32_t>(DayNumber(now)));
  // Refuses ids of other days, numbers outside the table and opponents already beaten today. The
  // lower bound also keeps WinsUntil from reading before the start of the table.
  return opponentId / kIdsOfDay == DayNumber(now) && number >= 1 && number <= std::ssize(kWins) &&
         std::ranges::count(today.Defeated, opponentId) == 0;
}

std::int64_t FirstOpponent(const World& world, Account& account, std::int64_t now) {
  for (std::int64_t number = 1; number <= std::ssize(kWins); ++number) {
    const std::int64_t id = DayNumber(now) * kIdsOfDay + number;
    if (CanFightInArena(world, account, id, now)) return id;
  }
  // All opponents of today are beaten. No opponent has the id 0, since their numbers start at 1.
  return 0;
}

Records::RankingLadderT ArenaLadder(const World& world, Account& account, std::uint32_t day,
                                    std::int64_t now) {
  Records::RankingLadderT ladder;
  ladder.Type = Records::RankingType_PvP;
  ladder.PvpDay = day;
  const auto league = LeagueOf(world, account);
  ladder.MainLeague = Base::EnumText(league ? league->Type() : Tables::PvpLeague::Wooden1);
  const auto& record = ArenaRecordOf(world, account, day);
  for (std::size_t i = 1; i <= kWins.size(); ++i) {
    const std::int64_t id = std::int64_t{day} * kIdsOfDay + static_cast<std::int64_t>(i);
    const Opponent opponent = MakeOpponent(world, account, id);
    auto position = std::make_unique<Records::LadderPositionT>();
    position->PlayerName = opponent.Name;
    position->AvatarFile = opponent.AvatarFile;
    position->AId = id;
    position->TeamPower = position->PvpDefPower = opponent.Power;
    position->Score = WinsUntil(i, day, now);
    ladder.Ladder.push_back(std::move(position));
  }
  Sort(ladder);
  auto own = OwnPosition(world, account);
  // The player's wins are those stored now, while the opponents' wins depend on the time passed
  // in.
  own->Score = record.Wins;
  Insert(ladder, std::move(own));
  return ladder;
}

void CountArenaVictory(const World& world, Account& account, std::int64_t opponentId,
                       std::int64_t now) {
  const auto began = static_cast<std::uint32_t>(opponentId / kIdsOfDay);
  auto* const award = FindRecord(account.AwaitingRewards, [&](const auto& reward) {
    return reward.Type == "PvP" && reward.SourceId == began && !reward.IsDeleted;
  });
  const bool isKnown =
      FindRecord(account.ArenaDays, [&](const auto& day) { return day.PvpDay == began; });
  // A settled day can still take the win if its reward hasn't been deleted and its record exists.
  // Without the record, a new one would start at no wins and spoil the rank. In all other cases,
  // the win counts for today.
  const bool isTooLate = began <= account.ArenaSettledDay && !(award && isKnown);
  auto& day =
      ArenaRecordOf(world, account, isTooLate ? static_cast<std::uint32_t>(DayNumber(now)) : began);
  ++day.Wins;
  day.Defeated.push_back(opponentId);
  if (!award || isTooLate) return;
  // Settling has already moved the player, say from league 3 to 4. The league must go back to 3
  // before the day is awarded again, or he would move twice and be ranked by the wrong table.
  for (const auto& league : world.Data.Get<Tables::StaticPvpLeagues>().Collection()) {
    if (Base::EnumText(league.Type()) == award->League) account.ArenaLeague = league.Id();
  }
  award->IsDeleted = true;
  Award(world, account, day);
}

void SettleArena(const World& world, Account& account, std::int64_t now) {
  const auto today = static_cast<std::uint32_t>(DayNumber(now));
  std::vector<Records::PlayerPvpRefT> days;
  for (const auto& day : account.ArenaDays)
    days.push_back(*day);
  // The records may not be in the order of their days, since the clock may have been set back.
  std::ranges::stable_sort(days, {}, &Records::PlayerPvpRefT::PvpDay);
  for (const auto& day : days) {
    // Today isn't over yet, and settled days must not pay twice. Since the settled day only moves
    // forward, an earlier day that came after a later one would be skipped, which is why the
    // copies are sorted.
    if (day.PvpDay >= today || day.PvpDay <= account.ArenaSettledDay) continue;
    account.ArenaSettledDay = day.PvpDay;
    if (day.Attempts > 0) Award(world, account, day);
  }
}

Records::RankingLadderT EventLadder(const World& world, const Account& account,
                                    const Records::PlayerEventRefT& record, std::int64_t now) {
  constexpr std::size_t kOthers = 99;
  Records::RankingLadderT ladder;
  ladder.Type = Records::RankingType_Event;
  ladder.EventId = record.EventId;
  const auto round = FindEvent(world, record);
  if (!round) return ladder;
  const double passed = std::clamp(static_cast<double>(now - round->StartTs) /
                                       static_cast<double>(round->EndTs - round->StartTs),
                                   0.0, 1.0);
  const std::uint64_t stages = StagesOf(world, round->Row);
  const auto heroes = world.Data.Get<Tables::StaticHeroes>().Collection();
  for (std::size_t i = 0; i < kOthers; ++i) {
    // Falls from 1 for the first competitor to 0.02 for the last, and is squared below. With a
    // best score of 100000, number 50 has 0.5 and ends at 25000.
    const double best = 1 - static_cast<double>(i) / (kOthers + 1);
    const double haste = 0.7 + 0.1 * static_cast<double>((i * 7 + record.EventId) % 9);
    auto position = std::make_unique<Records::LadderPositionT>();
    position->PlayerName = NameOfOther(record.EventId / 1000 * 13 + i);
    position->AvatarFile = heroes[(i * 11 + record.EventId) % heroes.size()]->PlayerAvatarFile();
    position->Score = static_cast<std::uint64_t>(static_cast<double>(round->BestScore) * best *
                                                 best * std::pow(passed, haste));
    if (round->Row.Type() == Tables::EventType::BestScore) {
      // Points come from whole victories, and everybody in the list has at least one.
      const std::uint64_t victory = 2000 + (i * 37 + record.EventId) % 900;
      // For number 50 in event 5, a victory is worth 2055 points. A score of 25000 makes 12
      // victories; if there are only 10 stages, the result is 20550.
      const auto victories = std::min(position->Score / victory, stages);
      position->Score = std::max<std::uint64_t>(victories, 1) * victory;
    } else if (const std::uint64_t least = round->Row.RankingThreshold(); least != 0) {
      // Everybody in the list has reached the score that opens the ranking.
      position->Score = std::max(position->Score, least + (i * 37 + record.EventId) % 13);
    }
    ladder.Ladder.push_back(std::move(position));
  }
  // The adjustments above can change the order, so sorting has to wait until all scores are final.
  Sort(ladder);
  if (record.Score == 0) return ladder;  // players without points aren't listed
  auto own = OwnPosition(world, account);
  own->Score = record.Score;
  Insert(ladder, std::move(own));
  return ladder;
}

void AwardEvent(const World& world, Account& account, const EventRound& round,
                const Records::PlayerEventRefT& record) {
  if (record.Score == 0 || record.Score < round.Row.RankingThreshold()) return;
  // The end of the round is passed as the time, so the others have their final scores whenever
  // this is called.
  const std::size_t rank = OwnPlace(EventLadder(world, account, record, round.EndTs), account);
  for (const auto& row : round.Row.Rewards()) {
    if (rank < row.PlaceMin() || rank > row.PlaceMax()) continue;
    auto reward = MakeAwaitingReward("Event", rank, record.Score, row);
    reward.EntityId = record.EventId;
    reward.HeaderId = round.Row.HeaderId();
    AddRecord(account, account.AwaitingRewards, std::move(reward));
    return;
  }
}

// Counts from 1. If the player isn't listed, the result is one more than the length of the list,
// such as 100 for 99 others.
std::size_t OwnPlace(const Records::RankingLadderT& ladder, const Account& account) {
  const auto isOwn = [&](const auto& position) { return position->PlayerId == account.Player->Id; };
  return static_cast<std::size_t>(std::ranges::find_if(ladder.Ladder, isOwn) -
                                  ladder.Ladder.begin()) +
         1;
}

}  // namespace Brannick::Server
