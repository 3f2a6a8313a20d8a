#pragma once

#include <string>
#include <vector>

#include "net/contract/network_response.h"
#include "tests/support/data_root/answering_communicator.h"

// Records the requests that tell the server about the player's behaviour.
class BehaviourRecorder final
    : public Brannick::Net::INetworkCommunicator<Brannick::Net::EmptyResponse> {
 public:
  void SendRequest(Brannick::Net::RequestPointer request, Callbacks) override {
    _requests.push_back(AnsweringCommunicator::TextOf(*request));
  }
  bool IsWaitingForResponse() const override { return false; }

  // Returns the requests since the last call.
  std::vector<std::string> TakeRequests() { return std::exchange(_requests, {}); }

 private:
  std::vector<std::string> _requests;
};
