#pragma once

#include <memory>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "app/contract/panel_config.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "net/contract/network_request.h"

namespace Brannick::Model {

// Is given what the game server answered: nothing at all when that was an error text. Handlers that
// name a screen end with it.
using AnswerHandler = Base::Callback<void(const FlatBuffersNetworkResponse&)>;

// The answer's tables are in the data root before the handler is called.
void SendToServer(ServiceLocator& services, Net::RequestPointer request,
                  AnswerHandler onAnswered = {});

// Shows the player what the answer has granted, if it has granted anything.
void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer,
                 PanelSetupConfigPointer config = nullptr);

// Base of the services by which the player acts. They change nothing themselves: what an action
// leads to comes with the server's answer.
class PlayerActions : public Base::Living {
 protected:
  explicit PlayerActions(ServiceLocator& services) : _services(services) {}

  const Data::PlayerLoginManager& LoginManager() const;
  void Send(Net::RequestPointer request, AnswerHandler onAnswered = {}) const {
    SendToServer(_services, std::move(request), std::move(onAnswered));
  }

  ServiceLocator& _services;
};

}  // namespace Brannick::Model
