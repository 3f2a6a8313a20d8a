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

// A request that a function has sent for its caller. To receive the answer, the caller first names
// the object that listens for it. This object may be destroyed before the answer arrives:
//
//   player.PlayerIdle().ClaimIdleRewards().For(this).Then([this] { OnClaimed(); });
class Sent {
 public:
  template <class Listener>
  Reply For(const Listener* listener) const;

 protected:
  struct Call;

  std::shared_ptr<Call> _call;  // null if nothing was sent, since the game is restarting
};

// Adds handlers for the answer to a request, on behalf of a listener. Every request ends with an
// answer or a failure, unless the game restarts. Handlers take the answer or no argument. They are
// called in the order in which they were added, or at once if the answer is already there. They
// aren't called after the listener has been destroyed. Only `Send` and `For` return a Reply, since
// they know the listener. Other functions return `Sent`.
class Reply : public Sent {
 public:
  // Called if the server has carried out the request. The answer's tables are already in DataRoot,
  // the store of all game data.
  template <class Handler>
  const Reply& Then(Handler handler) const {
    return Add(When::Done, Taking(std::move(handler)));
  }
  // Called if the server hasn't carried out the request. If the server sent an alert with the
  // reason, the player has already seen it, and the answer's `AlertType` returns its type.
  template <class Handler>
  const Reply& Else(Handler handler) const {
    return Add(When::Refused, Taking(std::move(handler)));
  }
  // Called whether or not the server has carried out the request.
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

// Sends a request that was created elsewhere.
Reply Send(const ServiceLocator& services, Base::LivenessToken asker, Net::RequestPointer request);

// The login data that every request is built with.
const Net::ILogin& LoginOf(const ServiceLocator& services);

// The only way to send requests to the game server. Screens and the player's actions have it as a
// member, which fills in the first two arguments:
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
