#include "tests/server/test_client.h"

#include "base/text.h"
#include "data/tables/player/server_state.h"

namespace Brannick::Server {

Received::Received(const httplib::Result& result) {
  if (!result) throw std::runtime_error("no answer: " + httplib::to_string(result.error()));
  Status = result->status;
  Body = result->body;
  if (!Body.starts_with("FB\n") || Body == "FB\n0\n") return;
  const std::size_t lengthEnd = Body.find('\n', 3);
  const std::size_t start = Body.find('\n', lengthEnd + 1) + 1;
  const std::string_view body = Body;
  const std::string_view payload = body.substr(start);
  if (std::stoul(Body.substr(3, lengthEnd)) != payload.size()) throw std::runtime_error("cut off");
  const auto index = Base::Split(body.substr(lengthEnd + 1, start - lengthEnd - 2), ",");
  std::size_t end = payload.size();
  for (auto entry = index.rbegin(); entry != index.rend(); ++entry) {
    const auto colon = entry->find(':');
    const std::size_t offset = std::stoul(std::string(entry->substr(colon + 1)));
    const auto bytes = payload.substr(offset, end - offset);
    _tables.emplace_hint(_tables.lower_bound(std::string(entry->substr(0, colon))),
                         entry->substr(0, colon),
                         std::vector<std::uint8_t>(bytes.begin(), bytes.end()));
    end = offset;
  }
}

TestClient::TestClient(const std::string& address, std::string device)
    : _http(address.substr(0, address.size() - 1)), _device(std::move(device)) {
  _http.set_keep_alive(true);
}

Received TestClient::Ask(const std::string& path, const Parameters& parameters) {
  if (path == "api/player/init") _number = 0;
  _last = "/" + path + "?request_id=" + std::to_string(++_number);
  for (const auto& [name, value] : parameters)
    _last += "&" + name + "=" + httplib::detail::encode_query_param(value);
  return AskAgain();
}

Received TestClient::AskAgain() {
  httplib::Headers headers{{"device_id", _device}, {"platform", "android"}, {"version", "1.0.1"}};
  if (!Token.empty()) headers.emplace("qz-token", Token);
  return Received(_http.Get(_last, headers));
}

Received TestClient::Fetch(const std::string& address) {
  return Received(_http.Get(address.substr(address.find('/', std::string_view("http://").size()))));
}

Received TestClient::Start() {
  Ask("unlogged/geturls");
  if (Token.empty()) {
    const auto created = Ask("unlogged/createplayer", {{"name", ""}, {"tutorial", "1"}});
    Token = created.Get<Tables::PlayerLogin>().Token().value();
  }
  return Ask("api/player/init");
}

}  // namespace Brannick::Server
