#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "net/contract/network_request.h"

namespace Brannick {

class Reply;

// A request on its way, as whoever sent it hands it out. Whoever wants to hear the answer names
// himself first, for he may go before it comes:
//
//   player.PlayerIdle().ClaimIdleRewards().For(this).Then([this] { OnClaimed(); });
class Sent {
 public:
  template <class Listener>
  Reply For(const Listener* listener) const;

 protected:
  struct Call;

  std::shared_ptr<Call> _call;  // null when nobody was asked, for the game restarts
};

// What the game server will answer a listener. Unless the game restarts, he hears the end; handlers
// are left out once he is gone. They take the answer or nothing, and are called in the order in
// which they were given; one that comes after the answer is called at once. Only `Send` and `For`
// return it, so that handlers stand where the listener is known; others return `Sent`.
class Reply : public Sent {
 public:
  // The server has done it. The answer's tables are in the data root.
  template <class Handler>
  const Reply& Then(Handler handler) const {
    return Add(When::Done, Taking(std::move(handler)));
  }
  // It has not. If it said why, the player has read it; `AlertType` tells it to the handler.
  template <class Handler>
  const Reply& Else(Handler handler) const {
    return Add(When::Refused, Taking(std::move(handler)));
  }
  // Either way.
  template <class Handler>
  const Reply& Finally(Handler handler) const {
    return Add(When::Ended, Taking(std::move(handler)));
  }

 private:
  friend Sent;
  friend Reply Send(const ServiceLocator& services, Base::LivenessToken asker,
                    Net::RequestPointer request);

  using Handler = Base::Callback<void(const FlatBuffersNetworkResponse&)>;
  enum class When { Done, Refused, Ended };

  template <class Given>
  static Handler Taking(Given given) {
    if constexpr (std::is_invocable_v<Given&>) {
      return [given = std::move(given)](const auto&) mutable { given(); };
    } else {
      return given;
    }
  }
  const Reply& Add(When when, Handler handler) const;

  Base::LivenessToken _listener;
};

template <class Listener>
Reply Sent::For(const Listener* listener) const {
  Reply reply;
  reply._call = _call;
  reply._listener = listener->Liveness();
  return reply;
}

// For requests that are made elsewhere.
Reply Send(const ServiceLocator& services, Base::LivenessToken asker, Net::RequestPointer request);

// What every request is built with.
const Net::ILogin& LoginOf(const ServiceLocator& services);

// The one way to ask the game server. Screens and the player's actions have it as a member, which
// knows the first two:
//
//   Send<Net::BuyItemShopRequest>(row.Type(), row.No())
//       .Then([](const auto& answer) { Model::ShowRewards(Services(), answer); })
//       .Else([this] { Refresh(); });
template <class Request, class Asker, class... Values>
Reply Send(const ServiceLocator& services, const Asker* asker, Values&&... values) {
  return Send(services, asker->Liveness(),
              std::make_shared<Request>(LoginOf(services), std::forward<Values>(values)...));
}

}  // namespace Brannick
