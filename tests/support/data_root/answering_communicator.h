#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/contract/game_response.h"
#include "data/root/flatbuffers_data_handler.h"
#include "net/contract/network_communicator.h"
#include "tests/support/tables/written_tables.h"

// The game server of a test. It answers each request by its path, stores the tables of the answer
// in the data root and notifies its listeners, as the real network code does. Requests wait until
// `AnswerAll`. A request that the test doesn't expect fails the test.
class AnsweringCommunicator final
    : public Brannick::Net::INetworkCommunicator<Brannick::FlatBuffersNetworkResponse> {
 public:
  struct Table {
    std::string Name;
    std::vector<uint8_t> Bytes;
  };
  using Tables = std::vector<Table>;
  using Answer = std::function<Tables(const Brannick::Net::INetworkRequest&)>;

  AnsweringCommunicator(Brannick::Data::DataRoot& dataRoot,
                        Brannick::Data::FlatbuffersDataHandler::Hooks hooks = {});

  // Paths are compared without slashes at their ends.
  void On(std::string_view path, Answer answer);
  void On(std::string_view path, Tables tables = {});
  // Refuses all requests to this path from now on. If a request expects a table, the response
  // contains an alert and other tables instead. For all other requests, the response is null.
  void Refuse(std::string_view path) { _refused.push_back(Trimmed(path)); }

  template <class Record>
  static Table Written(const std::string& text) {
    return {std::string(Record::TypeName), WrittenBytes<Record>(text)};
  }

  void SendRequest(Brannick::Net::RequestPointer request, Callbacks callbacks) override;
  bool IsWaitingForResponse() const override { return !_waiting.empty(); }

  void AnswerNext();
  // Drops the next request: it fails for good, and no callback is called.
  void LoseNext() { _waiting.pop_front(); }
  // Answers all requests, also those that are only sent because of an answer.
  void AnswerAll();
  // Returns the requests that were sent since the last call: "api/heroes/lock hero_id=7&state=1".
  std::vector<std::string> TakeRequests();
  static std::string TextOf(const Brannick::Net::INetworkRequest& request);

 private:
  static std::string Trimmed(std::string_view path);
  static Tables Refusal();

  Brannick::Data::FlatbuffersDataHandler _handler;
  std::map<std::string, Answer> _answers;
  std::vector<std::string> _refused;
  std::deque<std::pair<Brannick::Net::RequestPointer, Callbacks>> _waiting;
  std::vector<std::string> _requests;
};
