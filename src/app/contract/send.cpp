#include "app/contract/send.h"

#include <vector>

#include "app/contract/service_locator.h"
#include "net/contract/network_communicator.h"

namespace Brannick {

struct Sent::Call {
  struct Waiting {
    Reply::When Case;
    Reply::Handler Call;
    Base::LivenessToken Listener;
  };

  void Tell(const Waiting& waiting) const {
    const bool isMeant = waiting.Case == Reply::When::Ended ||
                         (waiting.Case == Reply::When::Refused) == Answer->IsRefusal();
    if (isMeant && waiting.Listener.IsAlive()) waiting.Call(*Answer);
  }

  std::vector<Waiting> Handlers;
  std::shared_ptr<const FlatBuffersNetworkResponse> Answer;
};

const Reply& Reply::Add(When when, Handler handler) const {
  if (!_call) return *this;
  Call::Waiting waiting{when, std::move(handler), _listener};
  if (_call->Answer) {
    _call->Tell(waiting);
  } else {
    _call->Handlers.push_back(std::move(waiting));
  }
  return *this;
}

Reply Send(const ServiceLocator& services, Base::LivenessToken asker, Net::RequestPointer request) {
  Reply reply;
  reply._call = std::make_shared<Reply::Call>();
  reply._listener = std::move(asker);
  const auto receive =
      [call = reply._call](const std::shared_ptr<FlatBuffersNetworkResponse>& answer) {
        call->Answer = answer ? answer
                              : std::make_shared<const FlatBuffersNetworkResponse>(
                                    FlatBuffersNetworkResponse::PlainText());
        for (const auto& waiting : std::exchange(call->Handlers, {}))
          call->Tell(waiting);
      };
  services.NetworkCommunicator()->SendRequest(std::move(request), {.ResponseReceived = receive});
  return reply;
}

const Net::ILogin& LoginOf(const ServiceLocator& services) {
  return *services.Login();
}

}  // namespace Brannick
