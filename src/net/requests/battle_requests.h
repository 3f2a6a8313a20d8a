#pragma once

#include "data/tables/player/battle_setup.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/levels.h"
#include "net/requests/api_request.h"

// Requests about battles, except for the report at the end of a battle: see
// CampaignBattleEndRequest.
namespace Brannick::Net {

struct BattleBegin {
  Tables::LevelType Type = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  int32_t TeamNo = 0;
  bool IsPreview = false;
  ParameterList Additional;  // parameters that only this kind of battle has
};

struct CampaignBattleBeginRequest : ApiGetRequestFor<Tables::BattleSetup> {
  CampaignBattleBeginRequest(const ILogin& login, const BattleBegin& battle)
      : ApiGetRequestFor(login, "api/campaign/battlebegin/",
                         {{"type", battle.Type},
                          {"level_no", battle.LevelNo},
                          {"team_no", battle.TeamNo},
                          {"is_preview", battle.IsPreview}},
                         Blocking::Yes) {
    Add(battle.Additional);
  }
};

struct PvPBattleBeginRequest : ApiGetRequestFor<Tables::BattleSetup> {
  struct Arguments {
    int32_t TeamNo = 0;
    bool IsPreview = false;
    std::optional<int64_t> OpponentId;
    ParameterList Additional;
  };
  PvPBattleBeginRequest(const ILogin& login, const Arguments& battle)
      : ApiGetRequestFor(login, "api/campaign/battlebegin/",
                         {{"type", "PvP"},
                          {"level_no", 1},
                          {"team_no", battle.TeamNo},
                          {"is_preview", battle.IsPreview},
                          {"opponent_id", battle.OpponentId}},
                         Blocking::Yes) {
    Add(battle.Additional);
  }
};

struct CampaignBattleItemUseRequest : ApiGetRequest {
  CampaignBattleItemUseRequest(const ILogin& login, uint64_t itemId)
      : ApiGetRequest(login, "api/campaign/battleitemuse/", {{"item", itemId}}, Blocking::Yes) {}
};

struct ReviveAfterCampaignBattleLostRequest : ApiGetRequestFor<Tables::NextReviveCost> {
  explicit ReviveAfterCampaignBattleLostRequest(const ILogin& login)
      : ApiGetRequestFor(login, "api/campaign/revive/", {}, Blocking::Yes) {}
};

struct PortalBattleSkipRequest : ApiGetRequestFor<Tables::Rewards> {
  PortalBattleSkipRequest(const ILogin& login, Tables::LevelType type, uint16_t levelNo,
                          int32_t teamNo)
      : ApiGetRequestFor(login, "api/campaign/expeditionskip/",
                         {{"type", type}, {"level_no", levelNo}, {"team_no", teamNo}},
                         Blocking::Yes) {}
};

struct ExpeditionSkipTicketsBuyRequest : ApiGetRequestFor<Tables::Player> {
  ExpeditionSkipTicketsBuyRequest(const ILogin& login, uint32_t amount)
      : ApiGetRequestFor(login, "api/campaign/expeditionskipticketbuy/", {{"amount", amount}},
                         Blocking::Yes) {}
};

}  // namespace Brannick::Net
