#pragma once

#include <memory>

#include "app/contract/send.h"
#include "base/callback.h"
#include "base/liveness.h"

namespace Brannick::Model {

// Is given what the game server answered, a refusal too. Handlers that name a screen end with it.
using AnswerHandler = Base::Callback<void(const FlatBuffersNetworkResponse&)>;

struct RewardsPopupConfig;

// Shows the player what the answer has granted, if it has granted anything.
void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer);
void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer,
                 RewardsPopupConfig config);

// Base of the services by which the player acts. They change nothing themselves: what an action
// leads to comes with the server's answer.
class PlayerActions : public Base::Living {
 protected:
  explicit PlayerActions(ServiceLocator& services) : _services(services) {}

  template <class Request, class... Values>
  Reply Send(Values&&... values) const {
    return Brannick::Send<Request>(_services, this, std::forward<Values>(values)...);
  }

  ServiceLocator& _services;
};

}  // namespace Brannick::Model
