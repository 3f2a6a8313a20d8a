#include "tests/server/test_client.h"

#include <algorithm>
#include <stdexcept>

#include "base/text.h"
#include "data/tables/formulas.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/server_state.h"

namespace Brannick::Server {

Received::Received(const httplib::Result& result) {
  if (!result) throw std::runtime_error("no answer: " + httplib::to_string(result.error()));
  Status = result->status;
  Body = result->body;
  if (!Body.starts_with("FB\n") || Body == "FB\n0\n") return;
  const std::string_view body = Body;
  const std::size_t lengthEnd = body.find('\n', 3);
  const std::size_t start = body.find('\n', lengthEnd + 1) + 1;
  const std::string_view payload = body.substr(start);
  if (std::stoul(Body.substr(3)) != payload.size()) throw std::runtime_error("cut off");
  const auto index = Base::Split(body.substr(lengthEnd + 1, start - lengthEnd - 2), ",");
  std::size_t end = payload.size();
  for (auto entry = index.rbegin(); entry != index.rend(); ++entry) {
    const std::size_t colon = entry->find(':');
    const std::size_t offset = std::stoul(std::string(entry->substr(colon + 1)));
    const std::string_view bytes = payload.substr(offset, end - offset);
    _tables.emplace_back(entry->substr(0, colon),
                         std::vector<std::uint8_t>(bytes.begin(), bytes.end()));
    end = offset;
  }
  std::reverse(_tables.begin(), _tables.end());
}

std::uint32_t AmountOf(const Received& answer, std::uint16_t itemId) {
  for (const auto& item : answer.All<Tables::PlayerItemRef>()) {
    if (item.ItemTpl() == itemId) return item.Amount();
  }
  return 0;
}

void TestClient::Connect(const std::string& address) {
  _http.emplace(address.substr(0, address.size() - 1));
}

Received TestClient::Ask(const std::string& path, const Parameters& parameters) {
  httplib::Params all(parameters.begin(), parameters.end());
  all.emplace("request_id", std::to_string(++Number));
  _last = httplib::append_query_params("/" + path + "/", all);
  return AskAgain();
}

Received TestClient::AskAgain() {
  httplib::Headers headers{{"device_id", "1"}, {"platform", "android"}, {"version", "1.0.1"}};
  if (!Token.empty()) headers.emplace("qz-token", Token);
  if (!Language.empty()) headers.emplace("game_language", Language);
  return Received(_http->Get(_last, headers));
}

Received TestClient::Fetch(const std::string& address) {
  return Received(_http->Get(address.substr(address.find('/', std::string("http://").size()))));
}

Received TestClient::Start() {
  Ask("unlogged/geturls");
  if (Token.empty()) {
    const auto created = Ask("unlogged/createplayer", {{"name", ""}, {"tutorial", "1"}});
    Token = created.Get<Tables::PlayerLogin>().Token().value();
  }
  Number = 0;
  return Ask("api/player/init");
}

Tables::BattleSetup TestClient::Begin(const std::string& type, int levelNo,
                                      const Parameters& more) {
  _battle = {{"type", type}, {"level_no", std::to_string(levelNo)}};
  _battle.insert(more.begin(), more.end());
  Values all = _battle;
  all.insert({{"team_no", "1"}, {"is_preview", "0"}});
  const auto setup =
      Ask("api/campaign/battlebegin", {all.begin(), all.end()}).Get<Tables::BattleSetup>();
  _seed = setup.Seed();
  return setup;
}

Received TestClient::End(bool isWon, const Parameters& more) {
  Values figures{{"moves_no", "20"},
                 {"revives", "0"},
                 {"player_team_hp_left", "80"},
                 {"matches_counter_v2", ""},
                 {"destroyed_grid_items", ""}};
  Values report = _battle;
  report["result"] = isWon ? Tables::GetWinSeed(_seed) : "lost";
  for (const auto& [name, value] : more)
    (figures.contains(name) ? figures : report)[name] = value;
  for (const auto& [name, value] : figures)
    report.insert({{name, value}, {"h_" + name, Tables::HashParam(_seed, value)}});
  return Ask("api/campaign/battleend", {report.begin(), report.end()});
}

}  // namespace Brannick::Server
