#include "model/missions/missions_actions.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "model/items/currencies.h"
#include "model/missions/missions.h"
#include "model/player/current_player_services.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "net/requests/progress_requests.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

using Tables::MissionStatus;

// Returns whether the mission has this status, and logs a warning if it doesn't. `action` is for
// the log: "Start" in "Start Mission Request".
bool HasStatus(const MissionInstance& mission, MissionStatus status, std::string_view action) {
  if (mission.Data().Status() == status) return true;
  GLog::Warning(
      Base::Format("Aborting '{0} Mission Request', mission: {1} has incorrect status: {2}", action,
                   mission.Data().Id(), mission.Data().Status()));
  return false;
}

}  // namespace

Sent PlayerMissionsActions::UpdateData() const {
  return Send<Net::GetMissionsRequest>();
}

void PlayerMissionsActions::RefreshUnlockedMissions() const {
  const int32_t cost = _services.CurrentPlayer()->PlayerMissions().GetRefreshCost();
  if (!_services.Currencies()->HasEnoughCurrency(cost, CurrencyType::Gems)) return;
  Send<Net::RefreshMissionsRequest>();
}

void PlayerMissionsActions::LockMission(const MissionInstance& mission, bool isLocked) const {
  if (mission.Data().Status() != MissionStatus::New) return;
  Send<Net::LockMissionRequest>(mission.Data().Id(), isLocked);
}

void PlayerMissionsActions::StartMission(const MissionInstance& mission, const Heroes& heroes,
                                         bool isAutoFilled) const {
  std::vector<uint64_t> ids;
  for (const auto& hero : heroes) {
    const std::optional<uint64_t> id = hero->InstanceId();
    if (hero->OnMission()) {
      return GLog::Warning(Base::Format(
          "Aborting 'Start Mission Request', selected hero: {0} is already on a mission",
          id.value_or(0)));
    }
    if (id) ids.push_back(*id);
  }
  if (!HasStatus(mission, MissionStatus::New, "Start")) return;
  GLog::Info(Base::Format("Sending start mission req with heroes count: {0}, mission id: {1}",
                          heroes.size(), mission.Data().MissionId()));
  Send<Net::StartMissionRequest>(mission.Data().Id(), ids, isAutoFilled);
}

void PlayerMissionsActions::CancelMission(const MissionInstance& mission) const {
  if (mission.Data().Status() != MissionStatus::Started) return;
  Send<Net::CancelMissionRequest>(mission.Data().Id());
}

void PlayerMissionsActions::SkipMission(const MissionInstance& mission) const {
  const int64_t secondsLeft =
      mission.Data().MissionEndTs() - _services.ProjectedServerTime()->GetTimeSeconds();
  if (secondsLeft < 1) {
    GLog::Warning(Base::Format("Aborting 'Skip Mission Request', mission: {0} is already finished",
                               mission.Data().Id()));
    UpdateData();
    return;
  }
  const CurrenciesManager& currencies = *_services.Currencies();
  const int32_t price = currencies.GetGemCostForTime(static_cast<float>(secondsLeft));
  if (!currencies.HasEnoughCurrency(price, CurrencyType::Gems)) {
    return GLog::Warning("Aborting 'Skip Mission Request', player has not enough gems");
  }
  Send<Net::SkipMissionRequest>(mission.Data().Id());
}

void PlayerMissionsActions::ClaimMission(const MissionInstance& mission) const {
  if (!HasStatus(mission, MissionStatus::Finished, "Claim")) return;
  const auto showRewards = [this](const FlatBuffersNetworkResponse& answer) {
    RewardsPopupConfig popup;
    popup.Title = _services.Localization()->Translate("T_MISSION_REWARDS_POPUP_TITLE");
    ShowRewards(_services, answer, std::move(popup));
  };
  Send<Net::ClaimMissionRequest>(mission.Data().Id()).Then(showRewards);
}

}  // namespace Brannick::Model
