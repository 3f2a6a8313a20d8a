#pragma once

#include "data/tables/static/enumerations.h"
#include "net/requests/payment_request.h"

// Everything around a battle but its report, which is made from the battle itself.
namespace Brannick::Net {

struct BattleBegin {
  Tables::LevelType Type = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  int32_t TeamNo = 0;
  bool IsPreview = false;
  ParameterList Additional;  // of the kind of battle
};

struct CampaignBattleBeginRequest : ApiGetRequest {
  CampaignBattleBeginRequest(const ILogin& login, const BattleBegin& battle)
      : ApiGetRequest(login, "api/campaign/battlebegin/",
                      {{"type", battle.Type},
                       {"level_no", battle.LevelNo},
                       {"team_no", battle.TeamNo},
                       {"is_preview", battle.IsPreview}},
                      Blocking::Yes) {
    Add(battle.Additional);
  }
};

struct PvPBattleBeginRequest : ApiGetRequest {
  struct Arguments {
    int32_t TeamNo = 0;
    bool IsPreview = false;
    std::optional<int64_t> OpponentId;
    ParameterList Additional;
  };
  PvPBattleBeginRequest(const ILogin& login, const Arguments& battle)
      : ApiGetRequest(login, "api/campaign/battlebegin/",
                      {{"type", "PvP"},
                       {"level_no", 1},
                       {"team_no", battle.TeamNo},
                       {"is_preview", battle.IsPreview},
                       {"opponent_id", battle.OpponentId}},
                      Blocking::Yes) {
    Add(battle.Additional);
  }
};

struct CampaignBattleItemUseRequest : PaymentRequest {
  CampaignBattleItemUseRequest(const ILogin& login, uint64_t itemId)
      : PaymentRequest(login, "api/campaign/battleitemuse/", {{"item", itemId}}) {}
};

struct ReviveAfterCampaignBattleLostRequest : PaymentRequest {
  explicit ReviveAfterCampaignBattleLostRequest(const ILogin& login)
      : PaymentRequest(login, "api/campaign/revive/") {}
};

struct PortalBattleSkipRequest : PaymentRequest {
  PortalBattleSkipRequest(const ILogin& login, Tables::LevelType type, uint16_t levelNo,
                          int32_t teamNo)
      : PaymentRequest(login, "api/campaign/expeditionskip/",
                       {{"type", type}, {"level_no", levelNo}, {"team_no", teamNo}}) {}
};

struct ExpeditionSkipTicketsBuyRequest : PaymentRequest {
  ExpeditionSkipTicketsBuyRequest(const ILogin& login, uint32_t amount)
      : PaymentRequest(login, "api/campaign/expeditionskipticketbuy/", {{"amount", amount}}) {}
};

}  // namespace Brannick::Net
