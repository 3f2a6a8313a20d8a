#include "tests/support/data_root/answering_communicator.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/server_state.h"

using namespace Brannick;

namespace {

Data::FlatbuffersDataHandler::Hooks WithNotification(Data::DataRoot& dataRoot,
                                                     Data::FlatbuffersDataHandler::Hooks hooks) {
  if (!hooks.AfterDataUpdated) {
    hooks.AfterDataUpdated = [&dataRoot](const auto& batch, const auto&) {
      dataRoot.NotifyDataUpdated(batch);
    };
  }
  return hooks;
}

}  // namespace

AnsweringCommunicator::AnsweringCommunicator(Data::DataRoot& dataRoot,
                                             Data::FlatbuffersDataHandler::Hooks hooks)
    : _handler(dataRoot, WithNotification(dataRoot, std::move(hooks))) {}

std::string AnsweringCommunicator::Trimmed(std::string_view path) {
  while (path.starts_with('/'))
    path.remove_prefix(1);
  while (path.ends_with('/'))
    path.remove_suffix(1);
  return std::string(path);
}

void AnsweringCommunicator::On(std::string_view path, Answer answer) {
  std::erase(_refused, Trimmed(path));
  _answers[Trimmed(path)] = std::move(answer);
}

void AnsweringCommunicator::On(std::string_view path, Tables tables) {
  On(path, [tables = std::move(tables)](const auto&) { return tables; });
}

std::string AnsweringCommunicator::TextOf(const Net::INetworkRequest& request) {
  std::string text = Trimmed(request.Endpoint());
  char separator = ' ';
  for (const auto& [name, value] : request.Parameters().Entries()) {
    if (name == "request_id") continue;
    text.append(1, separator).append(name).append("=").append(value);
    separator = '&';
  }
  return text;
}

void AnsweringCommunicator::SendRequest(Net::RequestPointer request, Callbacks callbacks) {
  _requests.push_back(TextOf(*request));
  _waiting.emplace_back(std::move(request), std::move(callbacks));
}

AnsweringCommunicator::Tables AnsweringCommunicator::Refusal() {
  using namespace Brannick::Tables;
  const std::string gone = "{Id: 987654321, IsDeleted: true}";
  return {Written<Alert>("{}"), Written<PlayerItemRef>(gone), Written<PlayerHeroRef>(gone)};
}

void AnsweringCommunicator::AnswerNext() {
  const auto [request, callbacks] = std::move(_waiting.front());
  _waiting.pop_front();
  const std::string path = Trimmed(request->Endpoint());
  std::shared_ptr<FlatBuffersNetworkResponse> response;
  const bool isRefused = std::ranges::find(_refused, path) != _refused.end();
  const auto answer = _answers.find(path);
  if (!isRefused && answer == _answers.end()) {
    ADD_FAILURE() << "Unexpected request to " << path;
    return;
  }
  if (!isRefused || !request->AnswerTable().empty()) {
    std::vector<uint8_t> payload;
    std::vector<Net::DataOffset> offsets;
    for (const Table& table : isRefused ? Refusal() : answer->second(*request)) {
      offsets.push_back({table.Name, static_cast<uint32_t>(payload.size()),
                         static_cast<uint32_t>(table.Bytes.size())});
      payload.insert(payload.end(), table.Bytes.begin(), table.Bytes.end());
    }
    response = std::dynamic_pointer_cast<FlatBuffersNetworkResponse>(
        _handler.HandleData({payload, offsets}, *request));
  }
  if (callbacks.ResponseReceived) callbacks.ResponseReceived(response);
}

void AnsweringCommunicator::AnswerAll() {
  while (!_waiting.empty())
    AnswerNext();
}

std::vector<std::string> AnsweringCommunicator::TakeRequests() {
  return std::exchange(_requests, {});
}
