#pragma once

#include <cstdint>
#include <string_view>

#include "battle/setup/forward.h"
#include "battle/setup/kinds/battle_providers.h"
#include "net/requests/api_request.h"

namespace Brannick::Setup {

class GridTilesCache;

// Reports the end of a battle. Creating the request resets some of the battle's counts, so that the
// next report only has what has happened since.
class CampaignBattleEndRequest final : public Net::ApiGetRequest {
 public:
  static constexpr std::string_view VERSION = "2";

  struct Arguments {
    Setup::GridTilesCache& GridTilesCache;
    const Battle::FactoryGridItems& FactoryGridItems;
    bool IsWin = false;
    int32_t Seed = 0;  // identifies the battle on the server
    Net::ParameterList Additional;
  };

  CampaignBattleEndRequest(const Net::ILogin& login, VanticBattleGameConfig& battle,
                           const Arguments& arguments);
};

class BattleEndNetworkRequestProvider final : public IBattleNetworkRequestProvider {
 public:
  using Arguments = CampaignBattleEndRequest::Arguments;

  BattleEndNetworkRequestProvider(const Net::ILogin& login, VanticBattleGameConfig& battle,
                                  Arguments arguments)
      : _login(login), _battle(battle), _arguments(std::move(arguments)) {}

  Net::RequestPointer GetRequest() override {
    return std::make_shared<CampaignBattleEndRequest>(_login, _battle, _arguments);
  }

 private:
  const Net::ILogin& _login;
  VanticBattleGameConfig& _battle;
  const Arguments _arguments;
};

}  // namespace Brannick::Setup
