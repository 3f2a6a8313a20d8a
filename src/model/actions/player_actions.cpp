#include "model/actions/player_actions.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/rewards.h"
#include "net/contract/network_communicator.h"

namespace Brannick::Model {

void SendToServer(ServiceLocator& services, Net::RequestPointer request, AnswerHandler onAnswered) {
  const auto handle = [onAnswered = std::move(onAnswered)](const auto& response) {
    onAnswered(response ? *response : FlatBuffersNetworkResponse());
  };
  services.NetworkCommunicator()->SendRequest(std::move(request), {.ResponseReceived = handle});
}

void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer,
                 PanelSetupConfigPointer config) {
  if (!answer.WasTypeUpdated<Tables::Rewards>() || !services.PanelsManager()) return;
  services.PanelsManager()->ShowPanel(PanelType::RewardsPopup, std::move(config));
}

const Data::PlayerLoginManager& PlayerActions::LoginManager() const {
  return *_services.LoginManager();
}

}  // namespace Brannick::Model
