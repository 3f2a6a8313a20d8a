#pragma once

#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "net/requests/api_request.h"

// Requests about heroes, teams, items and summons.
namespace Brannick::Net {

struct EditTeamRequest : ApiGetRequestFor<Tables::PlayerHeroRef> {
  EditTeamRequest(const ILogin& login, int32_t teamNo, const std::vector<uint64_t>& heroIds,
                  bool isBlocking)
      : ApiGetRequestFor(login, "api/heroes/teamedit/", {{"team_no", teamNo}},
                         BlockingIf(isBlocking)) {
    Add(SlotParameters(heroIds));
  }
};

struct SetDefenceTeam : ApiGetRequest {
  SetDefenceTeam(const ILogin& login, int32_t teamNo)
      : ApiGetRequest(login, "api/heroes/teamdefenceset/", {{"team_no", teamNo}}) {}
};

struct EditBattleSetRequest : ApiGetRequest {
  EditBattleSetRequest(const ILogin& login, int32_t setNo, const std::vector<uint64_t>& itemIds,
                       bool isBlocking)
      : ApiGetRequest(login, "api/items/selectbattleset/", {{"set_no", setNo}},
                      BlockingIf(isBlocking)) {
    Add(SlotParameters(itemIds));
  }
};

struct LevelUpTeamRequest : ApiGetRequestFor<Tables::Player> {
  LevelUpTeamRequest(const ILogin& login, const std::vector<uint64_t>& componentIds)
      : ApiGetRequestFor(login, "api/heroes/teamlevelup/", {}, Blocking::Yes) {
    _parameters.AddArray("components", componentIds);
  }
};

struct AddHeroToTeam : ApiGetRequest {
  AddHeroToTeam(const ILogin& login, uint32_t heroId, uint32_t teamNo, uint32_t position)
      : ApiGetRequest(login, "api/heroes/teamadd/",
                      {{"id", heroId}, {"team_no", teamNo}, {"pos", position}}) {}
};

struct RemoveHeroFromTeam : ApiGetRequest {
  RemoveHeroFromTeam(const ILogin& login, uint32_t heroId, uint32_t teamNo)
      : ApiGetRequest(login, "api/heroes/teamdel/", {{"id", heroId}, {"team_no", teamNo}}) {}
};

struct HeroAscendRequest : ApiGetRequestFor<Tables::PlayerHeroRef> {
  struct Arguments {
    uint64_t HeroId = 0;
    uint64_t ComponentHero1Id = 0;
    uint64_t ComponentHero2Id = 0;
    std::string AscendId;  // the same for all requests that the player confirms together
    bool IsAuto = false;
  };
  HeroAscendRequest(const ILogin& login, const Arguments& ascension)
      : ApiGetRequestFor(login, "api/heroes/ascend",
                         {{"hero_id", ascension.HeroId},
                          {"component_hero1_id", ascension.ComponentHero1Id},
                          {"component_hero2_id", ascension.ComponentHero2Id},
                          {"ascend_id", ascension.AscendId},
                          {"auto", ascension.IsAuto}}) {}
};

// Several ascensions in one request. Entries with the same index belong to one ascension.
class HeroesGroupAscendRequest : public ApiGetRequest {
 public:
  struct Lists {
    std::vector<uint64_t> HeroIds;
    std::vector<uint64_t> ComponentHero1Ids;
    std::vector<uint64_t> ComponentHero2Ids;
  };
  HeroesGroupAscendRequest(const ILogin& login, const Lists& heroes, std::string_view ascendId,
                           bool isAuto)
      : ApiGetRequest(login, "api/heroes/groupascend",
                      {{"hero_ids", heroes.HeroIds},
                       {"component_hero1_ids", heroes.ComponentHero1Ids},
                       {"component_hero2_ids", heroes.ComponentHero2Ids},
                       {"ascend_id", ascendId},
                       {"auto", isAuto}},
                      Blocking::Yes) {}

  // Splits the ascensions into several requests, which keeps each URL short. Returns nullopt if the
  // lists differ in length.
  static std::optional<std::vector<RequestPointer>> GenerateAutoAscendRequests(
      const ILogin& login, const Lists& heroes, std::string_view ascendId);

 private:
  static constexpr size_t IDS_LENGHT_LIMIT = 1000;
};

struct LockHeroRequest : ApiGetRequest {
  LockHeroRequest(const ILogin& login, uint64_t heroId, bool isLocked)
      : ApiGetRequest(login, "api/heroes/lock/", {{"hero_id", heroId}, {"state", isLocked}}) {}
};

struct UpgradeSkillRequest : ApiGetRequestFor<Tables::PlayerHeroRef> {
  UpgradeSkillRequest(const ILogin& login, uint64_t heroId)
      : ApiGetRequestFor(login, "api/heroes/skilllevelup", {{"hero_id", heroId}}, Blocking::Yes) {}
};

struct IncreaseHeroesCapacityRequest : ApiGetRequest {
  explicit IncreaseHeroesCapacityRequest(const ILogin& login)
      : ApiGetRequest(login, "api/heroes/extendcapacity", {}, Blocking::Yes) {}
};

struct SummonHeroRequest : ApiGetRequestFor<Tables::Rewards> {
  struct Arguments {
    int32_t SummonId = 0;
    int32_t SummonSize = 0;
    int32_t CurrencyId = 0;
    std::optional<uint64_t> EventId;
    // The hero of the month that the player was promised, or 0.
    uint16_t ExpectedHeroMonthId = 0;
    // The hero colour that the player was promised, or empty.
    std::string ExpectedColor;
  };
  SummonHeroRequest(const ILogin& login, const Arguments& summon)
      : ApiGetRequestFor(login, "/api/heroes/summon/",
                         {{"summon_id", summon.SummonId},
                          {"ntimes", summon.SummonSize},
                          {"currency_id", summon.CurrencyId},
                          {"event_id", summon.EventId}},
                         Blocking::Yes) {
    if (summon.ExpectedHeroMonthId != 0) {
      Add({{"expected_hero_month_id", summon.ExpectedHeroMonthId}});
    }
    if (!summon.ExpectedColor.empty()) Add({{"expected_color", summon.ExpectedColor}});
  }
};

struct MergeShardsRequest : ApiGetRequestFor<Tables::Rewards> {
  MergeShardsRequest(const ILogin& login, uint64_t itemId, int32_t amount)
      : ApiGetRequestFor(login, "api/items/mergeshards", {{"item_id", itemId}, {"ntimes", amount}},
                         Blocking::Yes) {}
};

struct UseItemsRequest : ApiGetRequest {
  UseItemsRequest(const ILogin& login, uint64_t itemId, int32_t amount)
      : ApiGetRequest(login, "api/items/useitem", {{"item_id", itemId}, {"ntimes", amount}},
                      Blocking::Yes) {}
};

}  // namespace Brannick::Net
