/*
 * Plays the game day by day as a person might, with real requests to the server, and keeps
 * statistics about it. A day consists of three visits, and a visit alternates between fights and
 * care for heroes, gifts and shopping. Requests go through `Ask` or `Begin`, which wait for the
 * answer and then compare the inventory with the last count to learn what was earned or spent.
 * Battles are computed at once, and `Spend` then moves the server's clock by the time a person
 * would have needed. That time also uses up the current visit.
 */
#include "tests/support/application/simulated_player.h"

#include <algorithm>
#include <array>
#include <set>
#include <variant>

#include "app/contract/send.h"
#include "base/number_text.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/slot.h"
#include "battle/setup/kinds/battle_data.h"
#include "battle/setup/kinds/battle_providers.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/skills/skill_levels.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/formulas.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/battle_setup_generated.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/events/arena.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/event_milestones.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "model/events/rankings.h"
#include "model/events/spins.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_ascend_rules.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/items/shop_rows.h"
#include "model/levels/expeditions.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "model/mail/messages.h"
#include "model/missions/missions.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/player_records.h"
#include "model/quests/quests.h"
#include "model/records/mission_requirements.h"
#include "model/summons/summons.h"
#include "net/requests/battle_requests.h"
#include "net/requests/event_requests.h"
#include "net/requests/hero_requests.h"
#include "net/requests/progress_requests.h"
#include "net/requests/social_requests.h"
#include "net/requests/start_requests.h"
#include "tests/support/battle_setup/setup_services.h"

using namespace Brannick;
using Tables::LevelType;
using Tables::MilestoneType;

namespace {

constexpr size_t kTeamSize = 5;
constexpr int kSecondsAroundBattle = 15;  // to start it and to leave it
constexpr int kSecondsOfCare = 120;       // for gifts, heroes and the shop
constexpr int kHour = 60 * 60;

const Tables::GameSettings& Settings(const Data::DataRoot& data) {
  return data.GameSettings();
}

// Estimates how long a person would have played, from the recorded moves. Only taps on the grid
// count, so using an item costs no time. The product is cut down to whole seconds.
int SecondsOf(const Setup::VanticBattleGameConfig& battle) {
  const auto& recorder = battle.GameController->GameConfig().BattleMovesRecorder();
  const auto taps = std::ranges::count_if(recorder.BattleMovesDTO().Moves, [](const auto& move) {
    return std::holds_alternative<Core::Battle::GridClick>(move);
  });
  return static_cast<int>(SimulatedPlayer::kSecondsOfTap * static_cast<double>(taps));
}

// Returns the target for an item: the first enemy or free tile. If there is none, returns the hero
// with the least health, but only if he has lost more than half of it. Otherwise returns null.
Core::Battle::ISkillTarget* ChooseTarget(const Core::Battle::List<Core::Battle::ISkillTarget*>& all,
                                         Core::Battle::HeroSpan heroes) {
  constexpr double kHurt = 0.5;
  Core::Battle::ISkillTarget* hurt = nullptr;
  // Starting at one half makes the limit strict: a hero with exactly 50% is passed over. With
  // heroes at 40% and 30%, the second replaces the first.
  double least = kHurt;
  for (Core::Battle::ISkillTarget* const target : all) {
    const Core::Battle::Slot* const slot = target->AsSlot();
    const auto* const top = slot ? slot->GetTopItem({}) : nullptr;
    // Tiles must be sorted out before the check for heroes, because a tile is no hero of the
    // player's and would be returned there. One without a colour item on top is no target.
    if (slot && !(top && top->Is<Core::Battle::ColorItem>())) continue;
    Core::Battle::IBattleHero* const hero = target->AsHero();
    if (!hero || std::ranges::find(heroes, hero) == heroes.end()) return target;
    const double share = static_cast<double>(hero->Health().CurrentValue()) /
                         static_cast<double>(hero->Health().MaxValue());
    if (share >= least) continue;
    hurt = target;
    least = share;
  }
  return hurt;
}

// Uses all items that help now. Returns whether that has won the battle.
bool UseItems(Core::Battle::GameControllerBase& controller) {
  auto& config = controller.GameConfig();
  bool isWon = false;
  for (auto* const info : config.BattleConsumablesInfo().Items()) {
    // An earlier item in this loop may already have ended the battle.
    if (info->Count() == 0 || controller.IsGameEnded()) continue;
    // Heroes, wave and targets are looked up again for each item, since the one before may have
    // changed them.
    const auto heroes = config.BattlePlayerHeroes().Heroes();
    auto targets = info->Item().GetTargets(heroes, config.EnemiesWaves().CurrentWave().Heroes(),
                                           config.GridController().Grid());
    bool isUseful = true;
    for (auto& chain : targets) {
      for (auto& chosen : chain) {
        auto* const target = ChooseTarget(chosen.Targets, heroes);
        // Narrows the choice to a single target. If any link of a chain finds none, the whole item
        // is kept for later.
        if (target) chosen.Targets = {target};
        isUseful &= target != nullptr;
      }
    }
    if (!isUseful) continue;
    // One item can set off several commands, and the victory may be in any of them, so all their
    // texts are searched.
    for (const auto& command : *controller.UseBattleConsumableItem(info->Item(), targets))
      isWon |= IsWon(command->ToString());
  }
  return isWon;
}

// Alternates between using items and playing one move, for at most 300 rounds. If the items alone
// win, the move is skipped. A battle that is still open after the last round counts as not won.
bool PlayWithItems(Setup::VanticBattleGameConfig& battle) {
  constexpr int kMaxMoves = 300;
  bool isWon = false;
  for (int i = 0; i < kMaxMoves && !battle.GameController->IsGameEnded(); ++i)
    isWon |= UseItems(*battle.GameController) || IsWon(PlayByItself(battle, 1));
  return isWon;
}

}  // namespace

// The game must already have its services, since they are dereferenced here and kept by reference.
SimulatedPlayer::SimulatedPlayer(RunningGame& game)
    : _game(game), _services(*game.Services()), _data(*_services.DataRoot()) {
  CountItems("the beginning");
  // The first count books the whole starting inventory as earned. Clearing the day removes it from
  // the first day's statistics, while `_sources` still lists it under "the beginning".
  _today = {};
}

template <class Request, class... Values>
bool SimulatedPlayer::Ask(Values&&... values) {
  return Ask(std::make_shared<Request>(*_services.LoginManager(), std::forward<Values>(values)...));
}

// Runs the game until the server has answered and returns whether it agreed. Without an answer
// after 60 seconds the test fails, and the request counts as refused. What the inventory gained
// meanwhile is booked to `source`, or to the endpoint if `source` is empty.
bool SimulatedPlayer::Ask(const std::shared_ptr<const Net::INetworkRequest>& request,
                          const std::string& source) {
  // Empty means that no answer has come yet, which is different from a refusal.
  std::optional<bool> isDone;
  Send(_services, _services.Liveness(), request).Then([&] { isDone = true; }).Else([&] {
    isDone = false;
  });
  EXPECT_TRUE(_game.RunUntil([&] { return isDone.has_value(); }, 60)) << request->Endpoint();
  if (!isDone.value_or(false)) ++_refusals[request->Endpoint()];
  CountItems(source.empty() ? request->Endpoint() : source);
  return isDone.value_or(false);
}

// Compares the inventory with the previous count. Only the net change is visible: 30 gained and 10
// spent between two counts are booked as 20 earned. Hence the count after each request.
void SimulatedPlayer::CountItems(const std::string& source) {
  std::map<uint16_t, uint32_t> items;
  // Several entries may hold the same kind of item, so amounts are added up per template first.
  for (const auto& [id, item] : _data.CurrentPlayerItemsInventory().Data())
    items[item->Data().ItemTpl()] += item->Data().Amount();
  for (const auto& [item, amount] : items) {
    const uint32_t before = _items[item];
    if (amount <= before) continue;
    _today.Items[item].Earned += amount - before;
    _sources[item][source] += amount - before;
  }
  for (const auto& [item, before] : _items) {
    // An item that has vanished from the inventory gets an entry of 0 here. If there were 5
    // before, 5 are booked as spent.
    const uint32_t amount = items[item];
    if (amount < before) _today.Items[item].Spent += before - amount;
  }
  _items = std::move(items);
}

// Lets time pass for the server and for the player's visit alike. The rest of the visit may fall
// below zero, since a battle is only charged after it has ended.
void SimulatedPlayer::Spend(int seconds) {
  _game.ServerAhead += seconds;
  _playedSeconds += seconds;
  _today.Seconds += seconds;
  _secondsLeft -= seconds;
}

// Visits the game in the morning, 5 hours later and 12 hours later. The clock is set relative to
// the morning each time, so the length of a visit doesn't shift the next one, and the next day
// begins exactly 24 hours after this one. `_day` grows last, so it is 0 throughout the first day.
void SimulatedPlayer::PlayDay() {
  constexpr int kVisit = 20 * 60;
  _today = {};
  const int64_t morning = _game.ServerAhead;
  Visit(_day == 0 ? kHour : kVisit);
  _game.ServerAhead = morning + 5 * kHour;
  Visit(kVisit);
  _game.ServerAhead = morning + 12 * kHour;
  // Lets `Revive` spend gems. By the last visit it is known whether the day has brought a victory
  // in the campaign.
  _isEvening = true;
  Visit(kVisit);
  _isEvening = false;
  _game.ServerAhead = morning + 24 * kHour;
  ++_day;
}

// Plays for this many seconds, and begins with the activities that bring most.
void SimulatedPlayer::Visit(int seconds) {
  _secondsLeft = seconds;
  // The answers refresh the tables on which the steps below decide, such as the events and
  // missions.
  Ask<Net::DailyRefreshRequest>();
  Ask<Net::GetEnergy>();
  Ask<Net::GetEventsRequest>();
  Ask<Net::GetMissionsRequest>();
  // One round of care takes 60 seconds. Gifts, opened items and summons come first, so that their
  // heroes and materials are there when the team is strengthened. Shopping follows with what is
  // left, so items bought now are packed in the next round.
  const auto care = [&] {
    Spend(kSecondsOfCare / 2);
    TakeGifts();
    OpenBag();
    Summon();
    StrengthenTeam();
    GoShopping();
    SendOnMissions();
  };
  // Nothing has been played at the very first visit, so that one starts with a fight.
  if (_playedSeconds > 0) care();
  // Whether the player has won the current level of the campaign. The last level stays open after a
  // victory, but a second victory brings nothing.
  const auto isWon = [&] {
    // With level 41 open and the reward of level 40 taken, there is still something to win. Once
    // both numbers are equal, there isn't.
    return _data.CurrentPlayer().Get().NoCampaignReward() >= LevelNo(LevelType::Campaign);
  };
  // A round ends after five victories, so that their rewards strengthen the team before the next
  // one. Two defeats, missing energy or the end of the campaign stop the loop, but care still
  // follows.
  for (bool isStuck = isWon(); !isStuck && HasTime();) {
    isStuck = !FightThrough(LevelType::Campaign, {.Lost = 2, .Won = 5}) || isWon();
    care();
  }
  Within(5 * 60, [&] { FightInArena(); });
  Within(4 * 60, [&] { FightThrough(LevelType::GhostTower, {.Lost = 1, .Won = 10}); });
  FightInEvents();
  FightInPortal();
  care();
}

// Lets `play` use at most this many seconds, so that time is left for everything else.
void SimulatedPlayer::Within(int seconds, const std::function<void()>& play) {
  // Sets the surplus aside while `play` runs. With 900 seconds left and a limit of 300, 600 are
  // set aside. If `play` takes 340, the rest is -40, and 560 remain afterwards. If less than the
  // limit is left, nothing is set aside.
  const int later = std::max(0, _secondsLeft - seconds);
  _secondsLeft -= later;
  play();
  _secondsLeft += later;
}

uint16_t SimulatedPlayer::LevelNo(LevelType type) const {
  return _data.CurrentPlayer().GetLevelNo(type);
}

uint32_t SimulatedPlayer::Amount(uint16_t item) const {
  return _data.CurrentPlayerItemsInventory().GetTotalItemsAmount(item);
}

uint16_t SimulatedPlayer::TeamLevel() const {
  return _data.CurrentPlayer().Get().TeamLevel();
}

size_t SimulatedPlayer::HeroesCount() const {
  return _data.HeroesInventory().Data().size();
}

int64_t SimulatedPlayer::FreePlaces() const {
  // Signed, so the result is negative if there are more heroes than places.
  return _services.CurrentPlayer()->WholeHeroesCapacity() -
         std::ssize(_data.HeroesInventory().Data());
}

uint8_t SimulatedPlayer::HighestStars() const {
  uint8_t stars = 0;
  for (const Hero& hero : Strongest())
    stars = std::max(stars, hero->Stars());
  return stars;
}

// Adds up the five strongest heroes, whatever their colour or class. The team that `BestTeam`
// sends into a fight may be weaker.
int SimulatedPlayer::TeamPower() const {
  int power = 0;
  const auto heroes = Strongest();
  for (size_t i = 0; i < std::min(heroes.size(), kTeamSize); ++i)
    power += static_cast<int>(heroes[i]->Power());
  return power;
}

// Leaves out trainers and sorts by power, strongest first. The sort is stable, so equally strong
// heroes keep the order of the inventory. The caller gets a list of its own and can send requests
// while going through it.
std::vector<SimulatedPlayer::Hero> SimulatedPlayer::Strongest() const {
  std::vector<Hero> heroes;
  for (const auto& [id, hero] : _data.HeroesInventory().Data()) {
    if (!hero->Template()->Data().IsTrainer()) heroes.push_back(hero);
  }
  std::ranges::stable_sort(heroes, std::greater<>(),
                           [](const Hero& hero) { return hero->Power(); });
  return heroes;
}

void SimulatedPlayer::TakeGifts() {
  if (!_data.CurrentPlayer().Get().DailyBonusClaimedToday()) Ask<Net::ClaimDailyBonus>();
  if (Ask<Net::IdleRewardsClaimRequest>()) NoteFirstTime("idle chest");
  if (_data.UnreadMessagesCache().Count() > 0) {
    // The messages are fetched before their gifts are claimed.
    Ask<Net::GetMessagesRequest>();
    if (Ask<Net::ClaimMessagesRequest>(0, true)) NoteFirstTime("mail");
  }
  for (const auto& quest : _data.PlayerQuests().GetQuests()) {
    const bool isDone = quest->State == Model::QuestsScreenCardState::RewardToClaim;
    if (!isDone || quest->Quest->Data().IsCollected()) continue;
    if (Ask<Net::ClaimQuestRewardRequest>(quest->QuestId)) NoteFirstTime("quest");
  }
  TakeMilestones();
  TakeEventMilestones();
  // The numbers are collected first, since a claim may change the cache over which the loop would
  // still be running.
  std::vector<uint64_t> rewards;
  for (const auto& [id, reward] : _data.AwaitingRewardsCache().Data()) {
    rewards.push_back(id);
    ++_prizes[Base::Format("{0} {1} place {2}", reward->Data().Type().value_or(""),
                           reward->Data().League().value_or(""), reward->Data().Place())];
  }
  for (const uint64_t id : rewards) {
    if (Ask<Net::ClaimAwaitingRewardsRequest>(id, true)) NoteFirstTime("ranking's reward");
  }
}

void SimulatedPlayer::TakeMilestones() {
  using enum MilestoneType;
  for (const MilestoneType type : {DailyQuest, WeeklyQuest, Quest, Mission, DailyBonus, TowerKey}) {
    std::vector<int32_t> numbers;
    for (const auto& milestone : _data.QuestMilestones().GetMilestones(type)) {
      if (milestone->GetState() == Model::QuestMilestone::QuestMilestoneState::Available) {
        numbers.push_back(milestone->Data().No());
      }
    }
    if (numbers.empty() ||
        !Ask<Net::CollectMilestonesRequest>(std::vector(numbers.size(), type), numbers)) {
      continue;
    }
    for (const int32_t number : numbers)
      ++_prizes[Base::Format("{0} {1}", Base::EnumText(type), number)];
  }
}

// Collects the reached milestones of each active event with one request per event. Events about
// collecting heroes keep a separate score for each milestone, while others compare one common
// score with the points required.
void SimulatedPlayer::TakeEventMilestones() {
  for (const Event& event : _data.EventsCache().GetAllActive(_services.ProjectedServerTime())) {
    const auto heroes = std::dynamic_pointer_cast<Model::CollectHeroesEventData>(event->Data());
    const auto score = event->Data()->Progress()->CurrentScore();
    std::vector<int32_t> numbers;
    const auto take = [&](const auto& milestones, const auto& isReached) {
      for (const auto& milestone : milestones) {
        if (!milestone->IsCollected() && isReached(milestone->Data())) {
          numbers.push_back(milestone->Data().No());
        }
      }
    };
    if (heroes) {
      take(heroes->MilestonesData->Milestones(), [&](const auto& step) {
        const uint8_t no = step.No();
        return event->Data()->Progress()->GetCollectHeroesScore(no) >=
               heroes->MilestonesData->GetRequiredAmountForMilestone(no);
      });
    } else if (const auto track = event->GetComponent<Model::EventMilestonesData>()) {
      // A score of 250 reaches milestones at 100 and 200 points, but not one at 300.
      take(track->Milestones(), [&](const auto& step) { return step.RequiredPoints() <= score; });
    }
    if (numbers.empty()) continue;
    if (Ask<Net::CollectMilestonesRequest>(std::vector(numbers.size(), MilestoneType::Event),
                                           numbers, event->Id())) {
      _today.Milestones += static_cast<int>(numbers.size());
      for (const int32_t number : numbers)
        ++_prizes[Base::Format("{0} {1}", event->Data()->Name(), number)];
    }
  }
}

// Exchanges shards for heroes, and idle tokens for gold and elixir.
void SimulatedPlayer::OpenBag() {
  struct Used {
    uint64_t Id;
    bool AreShards;
    int32_t Times;
  };
  // What can be used is noted first, since using it changes the inventory that is being read.
  std::vector<Used> used;
  for (const auto& [id, item] : _data.CurrentPlayerItemsInventory().Data()) {
    if (!item->HaveRequiredAmount()) continue;
    const auto& kind = item->ItemTemplate()->Data();
    const bool areShards = kind.Type() == Tables::ItemType::HeroShards;
    // With 130 shards and 50 required, this gives 2. Tokens count singly. Either way the result is
    // limited to 10.
    const uint32_t times =
        areShards ? item->Data().Amount() / kind.RequiredShardsAmount() : item->Data().Amount();
    used.push_back({id, areShards, static_cast<int32_t>(std::min<uint32_t>(times, 10))});
  }
  for (const Used& item : used) {
    if (!item.AreShards) {
      if (Ask<Net::UseItemsRequest>(item.Id, item.Times)) NoteFirstTime("hours of work");
    } else if (!_services.CurrentPlayer()->IsHeroesDeckFull()) {
      // Merges one hero per round of care, whatever `Times` says. Shards wait while there is no
      // place for another hero.
      if (Ask<Net::MergeShardsRequest>(item.Id, 1)) NoteFirstTime("shards");
    }
  }
}

// Buys heroes and summon tokens with gold, but keeps some gold for raising the team. Buys
// everything that costs neither gold nor gems, but keeps the elixir for skills and the team.
void SimulatedPlayer::GoShopping() {
  const auto& settings = Settings(_data);
  for (const auto& [key, row] : _data.ShopItemsSlotsCache().Data()) {
    const Tables::StaticShopRowEntity goods = row->Data();
    const bool isForGold = goods.Currency() == settings.ItemGoldId();
    const bool makesStronger =
        goods.Hero() != 0 || goods.Item() == settings.ItemDailySummonTokenId();
    // Gems have a better use.
    if (goods.Currency() == settings.ItemGemsId() || (isForGold && !makesStronger)) continue;
    constexpr uint32_t kKeptElixir = 50'000;
    // At team level 20 the player keeps 2000 + 150 * 20 = 5000 gold, so goods for 1000 are only
    // bought with at least 6000. Currencies other than gold and elixir may be used up.
    const uint32_t kept = isForGold                                     ? 2000 + 150 * TeamLevel()
                          : goods.Currency() == settings.ItemElixirId() ? kKeptElixir
                                                                        : 0;
    // Takes at most five of a row per round. The conditions are checked before each purchase,
    // since the last one may have sold out the row, filled the deck or used up the money.
    for (int i = 0; i < 5 && !_data.PlayerShopRowsCache().IsSoldOut(*row) &&
                    !_services.CurrentPlayer()->IsHeroesDeckFull() &&
                    Amount(goods.Currency()) >= goods.Price() + kept;
         ++i) {
      if (!Ask<Net::BuyItemShopRequest>(goods.Type(), goods.No())) break;
      ++_today.Purchases;
      NoteFirstTime(goods.Currency() == settings.PvpMedalItemId() ? "arena's shop" : "shop");
    }
  }
}

// Makes all summons that tokens can pay for, and the free one of the day. Gems are only spent on
// epic summons.
void SimulatedPlayer::Summon() {
  for (const auto& summon : _services.CurrentPlayer()->SummonsCollection().AllSummons()) {
    const Tables::StaticSummonEntity row = summon->Entity();
    const auto buy = [&](uint16_t currency) {
      const bool isDone = Ask<Net::SummonHeroRequest>(Net::SummonHeroRequest::Arguments{
          .SummonId = row.Id(), .SummonSize = 1, .CurrencyId = currency});
      if (isDone) NoteFirstTime("summon");
      return isDone;
    };
    const bool isFree = summon->TimerType() == Model::SummonTimerType::Inactive;
    // The free summon is requested with currency 0.
    if (isFree && row.Type() == Tables::SummonType::Daily) buy(0);
    const std::array prices{std::pair(row.Currency1ItemId(), row.Currency1Price()),
                            std::pair(row.Currency2ItemId(), row.Currency2Price())};
    for (const auto& [currency, price] : prices) {
      const bool areGems = currency == Settings(_data).ItemGemsId();
      // A price of 0 means that this currency isn't accepted, not that the summon is free.
      if (price == 0 || (areGems && row.Type() != Tables::SummonType::Epic)) continue;
      // The work is done by `buy` in the condition. A refusal ends the loop, which would otherwise
      // repeat forever with an unchanged amount.
      while (Amount(currency) >= price && !_services.CurrentPlayer()->IsHeroesDeckFull() &&
             buy(currency)) {
      }
    }
  }
}

// Sends the weakest heroes that meet the requirements.
void SimulatedPlayer::SendOnMissions() {
  // Copies the list, because claiming and starting missions changes the cache.
  std::vector<std::shared_ptr<Model::MissionInstance>> missions;
  for (const auto& [id, mission] : _data.PlayerMissionsCache().Data())
    missions.push_back(mission);
  for (const auto& mission : missions) {
    const uint64_t id = mission->Data().Id();
    if (mission->Data().Status() == Tables::MissionStatus::Finished) {
      if (Ask<Net::ClaimMissionRequest>(id)) NoteFirstTime("mission's reward");
      continue;
    }
    if (mission->Data().Status() != Tables::MissionStatus::New) continue;
    // Built anew for each mission, so that heroes who have just been sent away are left out.
    // Reversing the order puts the weakest first.
    auto heroes = Strongest();
    std::ranges::reverse(heroes);
    std::erase_if(heroes, [](const Hero& hero) { return hero->OnMission(); });
    std::vector<std::shared_ptr<Model::IHeroInstance>> chosen;
    // Adds fitting heroes until `most` are chosen in total, not `most` more. Nobody is chosen
    // twice.
    const auto choose = [&](const auto& fits, size_t most) {
      for (const Hero& hero : heroes) {
        if (chosen.size() >= most) return;
        if (std::ranges::count(chosen, hero) == 0 && fits(*hero)) chosen.push_back(hero);
      }
    };
    const size_t size = mission->Template()->Data().ReqHeroCount();
    for (const auto& requirement : mission->Requirements()) {
      // Heroes chosen for earlier requirements count here, too. If two are needed and one of those
      // chosen fits, only one is added.
      const int missing = requirement->Amount() - requirement->CountValid(chosen);
      if (missing <= 0) continue;
      choose([&](const auto& hero) { return requirement->ValidateOne(hero); },
             std::min(size, chosen.size() + static_cast<size_t>(missing)));
    }
    // Fills the remaining places with the weakest of the others.
    choose([](const auto&) { return true; }, size);
    // The choice goes through the requirements one after another and may leave a later one unmet.
    // Such a mission is left for another time.
    const bool fits = std::ranges::all_of(mission->Requirements(), [&](const auto& requirement) {
      return requirement->Validate(chosen);
    });
    if (chosen.size() != size || !fits) continue;
    std::vector<uint64_t> ids;
    for (const auto& hero : chosen)
      ids.push_back(*hero->InstanceId());
    if (Ask<Net::StartMissionRequest>(id, ids, false)) NoteFirstTime("mission");
  }
}

// Chooses the items to take into battles. Prefers items of which the player has few, since these
// are worth most.
void SimulatedPlayer::PackItems() {
  constexpr size_t kSlotCount = 4;
  std::vector<std::shared_ptr<Model::ItemInstance>> items;
  for (const auto& [id, item] : _data.CurrentPlayerItemsInventory().Data()) {
    const bool isForBattles = item->ItemTemplate()->Data().Type() == Tables::ItemType::BattleItem;
    if (isForBattles && item->Data().Amount() > 0) items.push_back(item);
  }
  std::ranges::stable_sort(items, {}, [](const auto& item) { return item->Data().Amount(); });
  // Slots for which there is no item stay 0.
  std::vector<uint64_t> packed(kSlotCount);
  for (size_t i = 0; i < std::min(items.size(), kSlotCount); ++i)
    packed[i] = items[i]->Data().Id();
  // The set is only remembered if the server has accepted it, so a refused one is sent again in
  // the next round.
  if (packed != _packed && Ask<Net::EditBattleSetRequest>(1, packed, false)) _packed = packed;
}

// The order matters. Ascending uses up heroes and changes their power, so the team is chosen
// afterwards. The teams are saved before heroes are sacrificed, since `RaiseTeamLevel` spares only
// the members of saved teams.
void SimulatedPlayer::StrengthenTeam() {
  PackItems();
  Ascend();
  const auto team = BestTeam(LevelType::Campaign, [](const Hero&) { return true; });
  // The same heroes go into all teams. Otherwise, members of an outdated team would be spared from
  // the sacrifice.
  for (int32_t number = 1; number <= Model::HeroesTeams::kTeamsCount; ++number) {
    if (_data.HeroesTeams().HasTeamChanged(team, number)) {
      Ask<Net::EditTeamRequest>(number, team, true);
    }
  }
  RaiseTeamLevel();
  TrainSkills();
}

// First follows the game's own proposals, then looks for materials for the remaining heroes. After
// each success the lists are out of date and are fetched again.
void SimulatedPlayer::Ascend() {
  const auto ascend = [&](const Hero& hero, const std::vector<Hero>& used) {
    const auto id = [&](size_t slot) {
      // An empty or absent slot is sent as 0.
      return slot < used.size() && used[slot] ? *used[slot]->InstanceId() : 0;
    };
    const bool isDone =
        Ask<Net::HeroAscendRequest>(Net::HeroAscendRequest::Arguments{.HeroId = *hero->InstanceId(),
                                                                      .ComponentHero1Id = id(0),
                                                                      .ComponentHero2Id = id(1),
                                                                      .AscendId = "simulated"});
    if (isDone) NoteFirstTime("ascension");
    return isDone;
  };
  while (true) {
    const auto possibilities = _data.AscendAutoFill().GetPossibilities();
    if (possibilities.empty()) break;
    // Stops after a refusal, since the same proposal would come first again and the loop would
    // never end.
    if (!ascend(possibilities.front().MainHero, possibilities.front().Slots)) return;
  }
  // The game only proposes heroes with up to 5 stars. The player chooses the others himself.
  const auto heroes = Strongest();
  for (const Hero& hero : heroes) {
    if (!hero->CanBeAscended()) continue;
    std::vector<Hero> used;
    // Slots for materials start at 1. With a count of 3, slots 1 and 2 are filled, and they become
    // the first and second component of the request.
    for (int32_t slot = 1; slot < _data.HeroAscendRulesCache().GetSlotsCount(hero.get()); ++slot) {
      const auto rule = _data.HeroAscendRulesCache().GetPromoRuleByQuality(hero->Stars() + 1);
      // The heroes are sorted by power, so searching from the end finds the weakest one that fits.
      // Locked heroes and those already used for another slot are passed over.
      const auto weakest = std::find_if(heroes.rbegin(), heroes.rend(), [&](const Hero& other) {
        return other != hero && !other->IsLocked() && std::ranges::count(used, other) == 0 &&
               rule->CanBeUsedInSlot(hero.get(), other.get(), slot);
      });
      // Null marks a slot that nobody can fill, and then the ascension isn't tried.
      used.push_back(weakest == heroes.rend() ? nullptr : *weakest);
    }
    // Starts over after a success, because `heroes` still contains those that were used up. After
    // a refusal the loop goes on to the next hero.
    if (std::ranges::count(used, nullptr) == 0 && ascend(hero, used)) return Ascend();
  }
}

// Sacrifices all heroes except the strongest, and all trainers, a kind of hero that is meant for
// this. When a higher team level no longer makes the strongest hero stronger, the player keeps more
// heroes, since he needs them to ascend others.
void SimulatedPlayer::RaiseTeamLevel() {
  // Needs at least one hero who is no trainer, since `front` is taken unchecked.
  const bool isOfUse = TeamLevel() <= Strongest().front()->Level();
  const auto room = static_cast<size_t>(_services.CurrentPlayer()->WholeHeroesCapacity());
  // Half of the room means 50 heroes if there is place for 100.
  const size_t kept = _day == 0 ? 7 : isOfUse ? 12 : room / 2;
  std::vector<Hero> given;
  for (const auto& [id, hero] : _data.HeroesInventory().Data()) {
    if (hero->Template()->Data().IsTrainer()) given.push_back(hero);
  }
  const auto heroes = Strongest();
  // Trainers come first in the list, so they are used up before other heroes if gold or elixir
  // runs short. If there are fewer heroes than `kept`, none are added.
  given.insert(given.end(), heroes.begin() + std::min(kept, heroes.size()), heroes.end());
  uint32_t gold = Amount(Settings(_data).ItemGoldId());
  const uint32_t elixir = Amount(Settings(_data).ItemElixirId());
  int64_t experience = _data.CurrentPlayer().Get().TeamExp();
  std::vector<uint64_t> ids;
  for (const Hero& hero : given) {
    // A hero who costs too much gold is only skipped, since a later one may be cheaper.
    if (hero->IsLocked() || hero->OnMission() || _data.HeroesTeams().IsPartOfAnyTeam(hero) ||
        hero->SacrificeGold() > gold) {
      continue;
    }
    // All heroes are given with one request, so the outcome is worked out here with running
    // totals. The first hero whose experience would lead past the last level or cost more elixir
    // than there is ends the selection.
    const auto raised = Tables::RaiseTeamLevel(_data.StaticHeroExps(), TeamLevel(),
                                               experience + hero->SacrificeExp());
    if (!raised.HasNext || raised.ElixirCost > elixir) break;
    experience += hero->SacrificeExp();
    gold -= hero->SacrificeGold();
    ids.push_back(*hero->InstanceId());
  }
  if (!ids.empty() && Ask<Net::LevelUpTeamRequest>(ids)) NoteFirstTime("team level");
}

// Trains the heroes who fight in the campaign or the tower, and the cheapest skills first. Keeps
// the elixir that the team's next rank costs.
void SimulatedPlayer::TrainSkills() {
  // The best teams of both modes may share heroes, and the set keeps each of them once.
  std::set<uint64_t> fighters;
  for (const LevelType type : {LevelType::Campaign, LevelType::GhostTower})
    for (const uint64_t id : BestTeam(type, [](const Hero&) { return true; }))
      fighters.insert(id);
  auto heroes = Strongest();
  std::erase_if(heroes, [&](const Hero& hero) { return !fighters.contains(*hero->InstanceId()); });
  for (int i = 0; i < 10; ++i) {
    uint32_t kept = 0;
    for (const auto& row : _data.StaticHeroExps().Collection()) {
      // At team level 20 this adds up the costs of levels 21, 22 and 23.
      if (row.Level() > TeamLevel() && row.Level() <= TeamLevel() + 3) {
        kept += row.PromoteElixirCost();
      }
    }
    Hero next;
    uint32_t price = 0;
    for (const Hero& hero : heroes) {
      const auto step =
          _data.SkillLevelsCache().GetThreshold(static_cast<uint16_t>(hero->SkillLevel() + 1));
      // Passes over heroes who have reached their highest skill level, for whom no further step
      // exists, or who have too few stars for it.
      if (!step || hero->SkillLevel() >= hero->Template()->Data().MaxSkillLevel() ||
          step->Data().MinHeroStars() > hero->Stars()) {
        continue;
      }
      // The check of `next` lets the first candidate through, since `price` starts at 0. At equal
      // prices the stronger hero stays, because he comes first in the list.
      if (next && step->Data().RequiredElixir() >= price) continue;
      next = hero;
      price = step->Data().RequiredElixir();
    }
    // A step for 300 with 1000 to be kept needs 1300 elixir.
    if (!next || Amount(Settings(_data).ItemElixirId()) < price + kept) return;
    if (!Ask<Net::UpgradeSkillRequest>(*next->InstanceId())) return;
    NoteFirstTime("skill level");
  }
}

// Fights until time or one of the limits in `most` is reached. Returns false after too many
// defeats, or if the player couldn't fight.
bool SimulatedPlayer::FightThrough(LevelType type, Battles most) {
  Battles fought;
  while (HasTime() && fought.Lost < most.Lost && fought.Won < most.Won) {
    // The level is read again for each fight, since a victory may have opened the next one.
    const Result result = Fight(type, LevelNo(type));
    if (result == Result::None) return false;
    ++(result == Result::Won ? fought.Won : fought.Lost);
  }
  // Running out of time is no failure: the result is still true if the limit of defeats hasn't
  // been reached.
  return fought.Lost < most.Lost;
}

void SimulatedPlayer::FightInEvents() {
  auto* const clock = _services.ProjectedServerTime();
  for (const Event& event : _data.EventsCache().GetAllEventsToShow(clock)) {
    if (!event->HaveReference()) continue;
    NoteFirstTime("event " + event->Data()->Name());
    if (const auto wheel = std::dynamic_pointer_cast<Model::SpinEventData>(event->Data())) {
      const uint32_t price = wheel->Spin()->Data().SpinCost();
      // Spins the wheel once at each visit, for fun.
      if (Amount(Settings(_data).ItemGemsId()) >= price) {
        Ask<Net::SpinRequest>(wheel->Spin()->Data().Id(), 1);
      }
      continue;
    }
    const auto fights = std::dynamic_pointer_cast<Model::FightEventDataBase>(event->Data());
    if (!fights) continue;
    // While this is set, `Fight` doesn't ask for the campaign's energy. It must be cleared after
    // the event, or the fights in the portal would also count as battles of the event.
    _services.CurrentPlayer()->SetCurrentBattleEventId(event->Id());
    const auto best = std::dynamic_pointer_cast<Model::BestScoreEventData>(event->Data());
    for (int lost = 0; lost < 2 && HasTime();) {
      const auto levels = _data.Levels().GetLevelsByType(fights->LevelType());
      // Goes for the highest level the player can reach, but not beyond the last one: with 30
      // levels and a maximum of 31, it is level 30. Other events offer a random level for each
      // fight.
      const auto level = best ? levels->TryGetLevel(std::min<uint16_t>(
                                    best->MaxLevelNo(), levels->Data().back()->LevelNo()))
                              : levels->GetRandomLevel();
      const uint32_t cost = best ? level->Data().EnergyCost() : 1;
      // Events are paid with an item of their own, so its amount is checked here and not in
      // `Fight`.
      if (Amount(static_cast<uint16_t>(fights->EnergyItemId())) < cost) break;
      const Result result = Fight(fights->LevelType(), level->LevelNo());
      if (result == Result::None) break;
      if (result == Result::Lost) ++lost;
    }
    _services.CurrentPlayer()->SetCurrentBattleEventId({});
  }
}

// Challenges opponents as the "Challenge" button does, from the best one down, but each of them
// only once per visit.
void SimulatedPlayer::FightInArena() {
  const auto& settings = Settings(_data);
  if (LevelNo(LevelType::Campaign) < settings.FeatureUnlockLevelArena()) return;
  // Requests the ranking and then rebuilds the cached ladder from the answer.
  const auto look = [&] {
    Ask<Net::GetRankingRequest>(Tables::RankingType::PvP, std::nullopt, std::nullopt);
    return _data.RankingsCache().UpdateCache(_data.RankingLadder());
  };
  const auto today = _data.PlayerPvpDataCache().GetOrDefault(_data.WorldState().PvpDay());
  const auto ranking = look();
  int lost = 0;
  // Goes through the ranking as it was at the start of the visit. Places may change with each
  // victory, but this list doesn't, so nobody is challenged twice.
  for (const auto& opponent : ranking->AllPositions()) {
    if (lost == 2 || !HasTime()) break;
    if (Amount(static_cast<uint16_t>(settings.PvPCurrencyItemId())) < 1) break;
    if (opponent->IsCurrentPlayer() || (today && today->IsEnemyDefeated(opponent->PvPId())))
      continue;
    // The opponent is passed as a parameter of the battle, and the level number is the same for
    // all.
    const Result result = Fight(LevelType::PvP, 1, {Base::ToText(opponent->PvPId())});
    if (result == Result::None) break;
    if (result == Result::Lost) ++lost;
  }
  // Asks again, since the fights may have changed the player's place.
  _today.ArenaPlace = look()->CurrentPlayerPosition();
}

// Spends the energy that is left after the campaign.
void SimulatedPlayer::FightInPortal() {
  if (LevelNo(LevelType::Campaign) < Settings(_data).FeatureUnlockLevelPortal()) return;
  // Works on a copy, since the answers to fights may change the cache.
  for (const auto& expedition : std::vector(_data.ExpeditionsCache().GetExpeditions())) {
    if (!expedition.IsActive) continue;
    // After the last level has been won, the open number may lie beyond it. With 20 levels and
    // number 21, stage 20 is fought again.
    int stage =
        std::min<int>(LevelNo(expedition.Type), expedition.Levels->Data().back()->LevelNo());
    while (HasTime() && stage > 0) {
      const Result result = Fight(expedition.Type, static_cast<uint16_t>(stage));
      if (result == Result::None) break;
      stage = result == Result::Lost ? stage - 1
                                     : std::min<int>(LevelNo(expedition.Type),
                                                     expedition.Levels->Data().back()->LevelNo());
      if (result == Result::Lost) break;
    }
  }
}

// Sends the request for a battle or its preview and builds the battle from the answer. Returns
// null if the server refuses, which is counted by endpoint and type of level. Items are counted
// here because the request doesn't go through `Ask`.
SimulatedPlayer::Battle SimulatedPlayer::Begin(Setup::IBattleNetworkRequestProvider& request,
                                               LevelType type, uint16_t number, bool isPreview) {
  Battle battle;
  std::optional<bool> isDone;
  const auto asked = request.GetRequest();
  Send(_services, _services.Liveness(), asked)
      .Then([&](const auto& answer) {
        battle = _services.BattleDataFactory()->CreateBattle({type, number}, answer, isPreview);
        isDone = true;
      })
      .Else([&] { isDone = false; });
  EXPECT_TRUE(_game.RunUntil([&] { return isDone.has_value(); }, 60));
  if (!battle) ++_refusals[asked->Endpoint() + " " + std::string(Base::EnumText(type))];
  CountItems(asked->Endpoint());
  return battle;
}

// Estimates the chances at a level without starting a battle on the server. One preview provides
// the data, and each try only changes the seed. Ten tries use seeds 0 to 9, so the same sides
// always meet the same conditions.
int SimulatedPlayer::TryOut(LevelType type, uint16_t number, int tries) {
  const Sides sides = LookAt(type, number);
  int won = 0;
  for (int i = 0; i < tries; ++i)
    won += IsWon(PlayByItself(*Stage(sides, type, number, i)));
  return won;
}

// Asks for a preview of the battle, which contains all data that the battle itself needs.
SimulatedPlayer::Sides SimulatedPlayer::LookAt(LevelType type, uint16_t number,
                                               const Setup::BattleParameters& parameters) {
  const auto kind = _services.BattleDataFactory()->GetBattleConfig(type, parameters);
  const auto look = [&] {
    return Begin(*kind->GetBattleStartRequestProvider(number, true), type, number, true);
  };
  // The first preview tells which heroes are allowed. The second is needed because the first still
  // contains the team from before the change.
  if (const auto before = look()) ChooseTeam(*before, type);
  look();
  return CurrentSides();
}

SimulatedPlayer::Sides SimulatedPlayer::CurrentSides() const {
  Sides sides;
  // Unpacks the latest battle setup into plain objects that can be changed, unlike the received
  // buffer. `GetRoot` doesn't verify the bytes, so a setup must have been received before.
  flatbuffers::GetRoot<Tables::Schema::BattleSetup>(_data.BattleSetup().ByteBuffer().data())
      ->UnPackTo(&sides);
  return sides;
}

SimulatedPlayer::Battle SimulatedPlayer::Stage(Sides sides, LevelType type, uint16_t number,
                                               int32_t seed, double enemyStrength) {
  sides.Seed = seed;
  for (const auto& enemy : sides.Defenders) {
    for (auto* const stat : {&enemy->Atk, &enemy->Def, &enemy->Hp})
      *stat = static_cast<uint32_t>(enemyStrength * *stat);
  }
  // Replaces the setup from the server and must happen before the battle is created from it. From
  // now on `CurrentSides` returns the changed sides.
  EXPECT_TRUE(_data.Store(Tables::BattleSetup::TypeName, BytesOf(sides)));
  return _services.BattleDataFactory()->GetBattleConfig(type)->CreateBattleConfig(number, true,
                                                                                  false);
}

// Carries one battle through from the preview to the report of its result. The team is chosen
// between preview and start, because the preview knows the requirements and the start fixes the
// team. Returns `None` if the level doesn't exist, energy is missing or the server refuses. Only
// real battles cost time and enter the statistics.
SimulatedPlayer::Result SimulatedPlayer::Fight(LevelType type, uint16_t number,
                                               const Setup::BattleParameters& parameters) {
  const auto level = _data.Levels().TryGetLevel(type, number);
  if (!level) return Result::None;
  // The arena and events are paid with other items, which their callers check.
  const bool takesEnergy =
      type != LevelType::PvP && !_services.CurrentPlayer()->CurrentBattleEventId();
  if (takesEnergy && Amount(Settings(_data).ItemEnergyId()) < level->Data().EnergyCost()) {
    NoteFirstTime("out of energy");
    return Result::None;
  }
  const auto kind = _services.BattleDataFactory()->GetBattleConfig(type, parameters);
  const auto preview =
      Begin(*kind->GetBattleStartRequestProvider(number, true), type, number, true);
  if (!preview) return Result::None;
  ChooseTeam(*preview, type);
  const double strength = EnemyStrength ? EnemyStrength(type, number) : 1;
  auto battle = Begin(*preview->BattleStartRequest, type, number, false);
  if (!battle) return Result::None;
  if (strength != 1) {
    const Sides sides = CurrentSides();
    // The server has already begun the battle. Keeping its seed changes nothing but the strength
    // of the enemies.
    battle = Stage(sides, type, number, sides.Seed, strength);
  }
  // Items are scarce, so the player only uses them in a fight that he has lost before.
  const Level place(type, number);
  const auto play = [&] {
    return _lostAt.contains(place) ? PlayWithItems(*battle) : IsWon(PlayByItself(*battle));
  };
  bool isWon = play();
  // Each revival continues the same battle, so damage done so far isn't lost by building a new
  // one. The loop ends as soon as the player wins or `Revive` declines.
  while (!isWon && type == LevelType::Campaign && Revive(*battle))
    isWon = play();
  if (isWon) {
    _lostAt.erase(place);
  } else {
    _lostAt.insert(place);
    // Only defeats at the player's current level are counted, not those at other levels that he
    // fights again.
    if (number == LevelNo(type)) ++_defeats[place];
  }
  const auto& end =
      isWon ? battle->BattleEndWinProviderRequest : battle->BattleEndLoseProviderRequest;
  Ask(end->GetRequest(), "won in " + std::string(Base::EnumText(type)));
  Spend(kSecondsAroundBattle + SecondsOf(*battle));
  auto& fights = _today.Fights[type];
  ++(isWon ? fights.Won : fights.Lost);
  NoteFirstTime((isWon ? "won in " : "lost in ") + std::string(Base::EnumText(type)));
  return isWon ? Result::Won : Result::Lost;
}

// Pays for another try in the evening, if the player hasn't won a campaign level that day.
bool SimulatedPlayer::Revive(Setup::VanticBattleGameConfig& battle) {
  const auto& settings = Settings(_data);
  const auto revives = battle.GameController->RevivesTracker().Count();
  // The first revival has a fixed price. The price of later ones comes from a table of its own.
  const uint32_t cost = revives == 0 ? settings.GameSettingsCampaignReviveCost()
                                     : _data.Table<Tables::NextReviveCost>().Cost();
  const bool isWorthIt = _isEvening && _today.Fights[LevelType::Campaign].Won == 0;
  // The request comes last in the chain, so gems are only spent if everything else allows it. The
  // heroes are revived locally only after the server has agreed.
  if (!isWorthIt || !battle.CanUseReviveAfterDefeat || Amount(settings.ItemGemsId()) < cost ||
      !Ask<Net::ReviveAfterCampaignBattleLostRequest>()) {
    return false;
  }
  NoteFirstTime("revival");
  battle.GameController->ReviveAll(settings.GameSettingsCamapignReviveHpPct());
  return true;
}

// Saves the best allowed team for this battle. Without requirements, all heroes are allowed.
// Nothing is sent if the saved team is already the same.
void SimulatedPlayer::ChooseTeam(const Setup::VanticBattleGameConfig& battle, LevelType type) {
  const auto& requirements = battle.BattleStartRequirementsProvider;
  const auto team = BestTeam(type, [&](const Hero& hero) {
    return !requirements || requirements->IsHeroInstanceAllowedInCurrentBattle(
                                battle.GameController->GameConfig().GridController().Grid(), *hero);
  });
  if (_data.HeroesTeams().HasTeamChanged(team, battle.TeamNo)) {
    Ask<Net::EditTeamRequest>(battle.TeamNo, team, true);
  }
}

// Takes the strongest hero of each colour first, since tiles only make heroes of their own colour
// attack. The strongest others follow. Only skills hurt the tower's ghosts, so no others go there
// as long as the player has enough attackers and mages. Attackers are better there, since mages
// spread their damage over several enemies and a ghost comes alone.
std::vector<uint64_t> SimulatedPlayer::BestTeam(
    LevelType type, const std::function<bool(const Hero&)>& isAllowed) const {
  using enum Tables::HeroClass;
  // Each step keeps the order of the one before within its groups, so the last one weighs most:
  // first power, then usefulness, then colour. Reds of 900 and 800 and a blue of 500 end up as red
  // 900, blue 500, red 800.
  auto heroes = Strongest();
  std::erase_if(heroes, [&](const Hero& hero) { return !isAllowed(hero); });
  const auto isUseful = [&](const Hero& hero) {
    const auto kind = hero->Template()->Data().Class();
    return type != LevelType::GhostTower || kind == Attacker || kind == Mage;
  };
  if (type == LevelType::GhostTower) {
    constexpr double kAdvantage = 1.4;
    std::ranges::stable_sort(heroes, std::greater<>(), [](const Hero& hero) {
      // An attacker of power 1000 counts as 1400 and goes ahead of a mage of 1300.
      return hero->Power() * (hero->Template()->Data().Class() == Attacker ? kAdvantage : 1);
    });
  }
  std::ranges::stable_partition(heroes, isUseful);
  std::set<Tables::HeroColor> colors;
  std::ranges::stable_partition(heroes, [&](const Hero& hero) {
    // `insert` succeeds only for the first hero of a colour. Usefulness is tested before it, so
    // that a hero who is no use here doesn't take up his colour.
    return isUseful(hero) && colors.insert(hero->Template()->Data().Color()).second;
  });
  std::vector<uint64_t> team;
  // With fewer than five allowed heroes, the team is smaller.
  for (size_t i = 0; i < std::min(heroes.size(), kTeamSize); ++i)
    team.push_back(*heroes[i]->InstanceId());
  return team;
}
