// Plays the sample game for a month: three times a day, without paying, on the real server and by
// the real rules, but without screens. Prints a line for each day.
//   balance        30 days
//   balance 7      so many
#include <algorithm>
#include <cstdio>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/send.h"
#include "base/number_text.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/items/shop_rows.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/player_records.h"
#include "model/quests/quests.h"
#include "model/summons/summons.h"
#include "net/requests/event_requests.h"
#include "net/requests/hero_requests.h"
#include "net/requests/progress_requests.h"
#include "net/requests/start_requests.h"
#include "tests/support/application/running_game.h"
#include "tests/support/battle_setup/setup_services.h"
#include "ui/cards/screens.h"

namespace Brannick {
namespace {

using Tables::LevelType;

constexpr int kTeam = 1;
constexpr size_t kTeamSize = 5;
constexpr int kSecondsOfBattle = 90;  // that a person takes
constexpr int kSecondsOfVisit = 120;  // for all but battles

class Player {
 public:
  explicit Player(RunningGame& game)
      : _game(game), _services(*game.Services()), _data(*_services.DataRoot()) {}

  void Visit() {
    _seconds += kSecondsOfVisit;
    Ask<Net::DailyRefreshRequest>();
    Ask<Net::GetEnergy>();
    TakeGifts();
    BuyForGold();
    Summon();
    StrengthenTeam();
    FightThroughCampaign();
    TakeGifts();
  }

  std::string Describe() {
    const Tables::Player& player = _data.CurrentPlayer().Get();
    char line[200];
    std::snprintf(
        line, sizeof line,
        "campaign %3u  team level %3u  heroes %3zu  power %5d  gold %7u  elixir %7u  gems "
        "%5u  energy %4u  won %3d  lost %3d  minutes %3d",
        player.NoCampaign(), player.TeamLevel(), _data.HeroesInventory().Data().size(), TeamPower(),
        Amount(Settings().ItemGoldId()), Amount(Settings().ItemElixirId()),
        Amount(Settings().ItemGemsId()), Amount(Settings().ItemEnergyId()), _won, _lost,
        _seconds / 60);
    _won = _lost = _seconds = 0;
    return line;
  }

 private:
  using Hero = std::shared_ptr<Model::HeroInstance>;

  const Tables::GameSettings& Settings() { return _data.GameSettings(); }
  uint32_t Amount(uint16_t item) {
    return _data.CurrentPlayerItemsInventory().GetTotalItemsAmount(item);
  }

  template <class Request, class... Values>
  FlatBuffersNetworkResponse Ask(Values&&... values) {
    return AskFor(
        std::make_shared<Request>(*_services.LoginManager(), std::forward<Values>(values)...));
  }

  FlatBuffersNetworkResponse AskFor(const Net::RequestPointer& request) {
    std::optional<FlatBuffersNetworkResponse> answer;
    Send(_services, _services.Liveness(), request).Finally([&](const auto& got) { answer = got; });
    if (!_game.RunUntil([&] { return answer.has_value(); })) {
      std::fprintf(stderr, "no answer to %s\n", request->Endpoint().c_str());
      std::exit(1);
    }
    return *answer;
  }

  void TakeGifts() {
    if (!_data.CurrentPlayer().Get().DailyBonusClaimedToday()) Ask<Net::ClaimDailyBonus>();
    Ask<Net::IdleRewardsClaimRequest>();
    for (const auto& quest : _data.PlayerQuests().GetQuests()) {
      if (quest->State == Model::QuestsScreenCardState::RewardToClaim) {
        Ask<Net::ClaimQuestRewardRequest>(quest->QuestId);
      }
    }
    std::vector<uint64_t> rewards;
    for (const auto& [id, reward] : _data.AwaitingRewardsCache().Data())
      rewards.push_back(id);
    for (const uint64_t id : rewards)
      Ask<Net::ClaimAwaitingRewardsRequest>(id, true);
  }

  // Heroes and tokens, as long as the gold for raising the team is left.
  void BuyForGold() {
    constexpr uint32_t kept = 2000;
    for (const auto& [key, row] : _data.ShopItemsSlotsCache().Data()) {
      const Tables::StaticShopRowEntity& goods = row->Data();
      const bool makesStronger =
          goods.Hero() != 0 || goods.Item() == Settings().ItemDailySummonTokenId();
      if (goods.Currency() != Settings().ItemGoldId() || !makesStronger) continue;
      while (!_data.PlayerShopRowsCache().IsSoldOut(*row) &&
             !_services.CurrentPlayer()->IsHeroesDeckFull() &&
             Amount(goods.Currency()) >= goods.Price() + kept) {
        Ask<Net::BuyItemShopRequest>(goods.Type(), goods.No());
      }
    }
  }

  // Whatever can be paid with tokens, and the free one of the day.
  void Summon() {
    for (const auto& summon : _services.CurrentPlayer()->SummonsCollection().AllSummons()) {
      const Tables::StaticSummonEntity& row = summon->Entity();
      const auto buy = [&](uint16_t currency) {
        Ask<Net::SummonHeroRequest>(Net::SummonHeroRequest::Arguments{
            .SummonId = row.Id(), .SummonSize = 1, .CurrencyId = currency});
      };
      if (summon->TimerType() == Model::SummonTimerType::Inactive) buy(0);
      for (const uint16_t currency : {row.Currency1ItemId(), row.Currency2ItemId()}) {
        const uint32_t price =
            currency == row.Currency1ItemId() ? row.Currency1Price() : row.Currency2Price();
        // Gems are kept for what nothing else buys, until there are many.
        const uint32_t kept = currency == Settings().ItemGemsId() ? 300 : 0;
        for (int i = 0; i < 20 && price > 0 && Amount(currency) >= price + kept; ++i) {
          if (_services.CurrentPlayer()->IsHeroesDeckFull()) return;
          buy(currency);
        }
      }
    }
  }

  std::vector<Hero> Strongest() {
    std::vector<Hero> heroes;
    for (const auto& [id, hero] : _data.HeroesInventory().Data()) {
      if (!hero->Template()->Data().IsTrainer()) heroes.push_back(hero);
    }
    std::ranges::stable_sort(heroes, std::greater<>(),
                             [](const Hero& hero) { return hero->Power(); });
    return heroes;
  }

  int TeamPower() {
    int power = 0;
    const auto heroes = Strongest();
    for (size_t i = 0; i < std::min(heroes.size(), kTeamSize); ++i)
      power += static_cast<int>(heroes[i]->Power());
    return power;
  }

  void StrengthenTeam() {
    for (bool hasAscended = true; hasAscended;) {
      hasAscended = false;
      const auto possibilities = _data.AscendAutoFill().GetPossibilities();
      if (possibilities.empty()) break;
      const auto& first = possibilities.front();
      const auto id = [&](size_t slot) {
        return slot < first.Slots.size() && first.Slots[slot] ? *first.Slots[slot]->InstanceId()
                                                              : 0;
      };
      const size_t heroes = _data.HeroesInventory().Data().size();
      Ask<Net::HeroAscendRequest>(
          Net::HeroAscendRequest::Arguments{.HeroId = *first.MainHero->InstanceId(),
                                            .ComponentHero1Id = id(0),
                                            .ComponentHero2Id = id(1),
                                            .AscendId = "balance"});
      hasAscended = _data.HeroesInventory().Data().size() < heroes;
    }
    const auto heroes = Strongest();
    std::vector<uint64_t> team;
    for (size_t i = 0; i < std::min(heroes.size(), kTeamSize); ++i)
      team.push_back(*heroes[i]->InstanceId());
    Ask<Net::EditTeamRequest>(kTeam, team, true);
    GiveAwayTheWeak();
    for (size_t i = 0; i < std::min(heroes.size(), kTeamSize); ++i)
      Ask<Net::UpgradeSkillRequest>(*heroes[i]->InstanceId());
  }

  // Raises the team's level with trainers and with all but the strongest twenty.
  void GiveAwayTheWeak() {
    constexpr size_t kept = 20;
    std::vector<Hero> given;
    for (const auto& [id, hero] : _data.HeroesInventory().Data()) {
      if (hero->Template()->Data().IsTrainer()) given.push_back(hero);
    }
    const auto heroes = Strongest();
    given.insert(given.end(), heroes.begin() + std::min(kept, heroes.size()), heroes.end());
    uint32_t gold = Amount(Settings().ItemGoldId());
    std::vector<uint64_t> ids;
    for (const Hero& hero : given) {
      if (hero->IsLocked() || hero->OnMission() || hero->SacrificeGold() > gold) continue;
      gold -= hero->SacrificeGold();
      ids.push_back(*hero->InstanceId());
    }
    if (!ids.empty()) Ask<Net::LevelUpTeamRequest>(ids);
  }

  void FightThroughCampaign() {
    for (int lostInARow = 0; lostInARow < 2;) {
      const uint16_t number = _data.CurrentPlayer().GetLevelNo(LevelType::Campaign);
      const auto level = _data.Levels().TryGetLevel(LevelType::Campaign, number);
      if (!level || Amount(Settings().ItemEnergyId()) < level->Data().EnergyCost()) return;
      const auto isWon = Fight(LevelType::Campaign, number);
      if (!isWon) return;
      lostInARow = *isWon ? 0 : lostInARow + 1;
      _seconds += kSecondsOfBattle;
      ++(*isWon ? _won : _lost);
    }
  }

  std::optional<bool> Fight(LevelType type, uint16_t number) {
    const auto& factory = *_services.BattleDataFactory();
    const auto request =
        factory.GetBattleConfig(type)->GetBattleStartRequestProvider(number, true)->GetRequest();
    const auto preview = factory.CreateBattle({type, number}, AskFor(request), true);
    if (!preview) return std::nullopt;
    const auto battle = factory.CreateBattle(
        {type, number}, AskFor(preview->BattleStartRequest->GetRequest()), false);
    if (!battle) return std::nullopt;
    const bool isWon = IsWon(PlayByItself(*battle));
    const auto& end =
        isWon ? battle->BattleEndWinProviderRequest : battle->BattleEndLoseProviderRequest;
    AskFor(end->GetRequest());
    return isWon;
  }

  RunningGame& _game;
  ServiceLocator& _services;
  Data::DataRoot& _data;
  int _won = 0;
  int _lost = 0;
  int _seconds = 0;
};

int Run(int days) {
  RunningGame game;
  if (!game.Start()) return 1;
  Player player(game);
  for (int day = 1; day <= days; ++day) {
    for (int visit = 0; visit < 3; ++visit) {
      player.Visit();
      game.ServerAhead += 8 * 3600;
    }
    std::printf("day %2d  %s\n", day, player.Describe().c_str());
    std::fflush(stdout);
  }
  return 0;
}

}  // namespace
}  // namespace Brannick

int main(int count, char** arguments) {
  const auto days = count > 1 ? Base::ParseWhole<int>(arguments[1]) : 30;
  if (!days || *days < 1) {
    std::fputs("usage: balance [DAYS]\n", stderr);
    return 2;
  }
  return Brannick::Run(*days);
}
