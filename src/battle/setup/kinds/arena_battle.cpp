/*
 * Supplies what is different in a battle against another player: a start request that names the
 * opponent, and a medal as an additional reward. BattleDataPvP creates both providers from its
 * parts, with a new object for each call.
 */
#include "battle/setup/kinds/arena_battle.h"

#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "net/requests/battle_requests.h"

namespace Brannick::Setup {
namespace {

class ArenaStartRequestProvider final : public IBattleNetworkRequestProvider {
 public:
  using Arguments = Net::PvPBattleBeginRequest::Arguments;

  ArenaStartRequestProvider(const Net::ILogin& login, Arguments battle)
      : _login(login), _battle(std::move(battle)) {}

  Net::RequestPointer GetRequest() override {
    return std::make_shared<Net::PvPBattleBeginRequest>(_login, _battle);
  }

 private:
  // This is just a reference, so the login must outlive the provider.
  const Net::ILogin& _login;
  const Arguments _battle;
};

class ArenaMedal final : public IBattleCustomRewardsProvider {
 public:
  static constexpr uint32_t PVP_SCORE_PER_VICTORY = 1;

  explicit ArenaMedal(uint16_t pvpScoreItemId) : _pvpScoreItemId(pvpScoreItemId) {}

  std::vector<Model::RewardEntrySlot> GetCustomRewards(
      const std::vector<CollectedItems>&) override {
    // An id of 0 means that there is no medal item, and then there is no reward. Otherwise the
    // result is one medal, whatever was collected; the method doesn't check who has won.
    if (_pvpScoreItemId == 0) return {};
    return {{.ItemTemplateId = _pvpScoreItemId, .Amount = PVP_SCORE_PER_VICTORY}};
  }

 private:
  const uint16_t _pvpScoreItemId;
};

}  // namespace

std::unique_ptr<IBattleNetworkRequestProvider> BattleDataPvP::GetBattleStartRequestProvider(
    uint16_t, bool isPreBattle) const {
  // The level number is ignored, because the request is about an opponent and not a level.
  // LoginManager must be set here, though it is null in battles without the server.
  return std::make_unique<ArenaStartRequestProvider>(
      *Parts().LoginManager,
      ArenaStartRequestProvider::Arguments{
          .TeamNo = Parts().TeamNo, .IsPreview = isPreBattle, .OpponentId = _opponentId});
}

std::unique_ptr<IBattleCustomRewardsProvider> BattleDataPvP::GetCustomRewardsProvider() const {
  return std::make_unique<ArenaMedal>(
      static_cast<uint16_t>(Parts().DataRoot.GameSettings().PvpMedalItemId()));
}

}  // namespace Brannick::Setup
