#pragma once

#include <memory>

#include "app/contract/send.h"
#include "base/callback.h"
#include "base/liveness.h"

namespace Brannick::Model {

// Receives the game server's answer, even a refusal. A handler that belongs to a screen isn't
// called if the screen is gone.
using AnswerHandler = Base::Callback<void(const FlatBuffersNetworkResponse&)>;

struct RewardsPopupConfig;

// Shows the rewards that the answer contains, if any.
void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer);
void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer,
                 RewardsPopupConfig config);

// The base class of the services through which the player acts. They only send requests. The
// results of an action come with the server's answer.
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
