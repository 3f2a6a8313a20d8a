#include "server/game.h"

namespace Brannick::Server {
namespace {

constexpr std::string_view kLogin = "api/player/init";
constexpr std::string_view kCreatePlayer = "unlogged/createplayer";

template <class OneCall>
using Routes = std::map<std::string_view, void (*)(OneCall&)>;

template <class OneCall, class... Lists>
Routes<OneCall> Join(Lists... lists) {
  Routes<OneCall> routes;
  const auto add = [&](auto list) {
    for (const auto& route : list)
      routes[route.Path] = route.Answer;
  };
  (add(lists), ...);
  return routes;
}

// Null when no path is that of the request.
template <class OneCall>
auto Find(const Routes<OneCall>& routes, std::string_view path, OneCall& call)
    -> void (*)(OneCall&) {
  const auto exact = routes.find(path);
  if (exact != routes.end()) return exact->second;
  for (const auto& [start, answer] : routes) {
    if (!start.ends_with('/') || !path.starts_with(start)) continue;
    call.Rest = path.substr(start.size());
    return answer;
  }
  return nullptr;
}

Answer Refuse(const Refusal& refusal) {
  Records::AlertT alert;
  alert.Type = Records::AlertType_Generic;
  alert.Msg = refusal.what();
  Answer answer;
  answer.Add(alert);
  return answer;
}

}  // namespace

Reply Game::Ask(const Request& request) {
  const bool isGame = request.Path.starts_with("api/") || request.Path.starts_with("unlogged/");
  if (!isGame && !request.Path.starts_with("assets/")) return {.Is = Reply::Kind::Nothing};
  try {
    if (!request.Path.starts_with("api/")) return AskOpenly(request);
    return {.Answer = AskAsPlayer(request)};
  } catch (const Refusal& refusal) {
    return {.Answer = Refuse(refusal)};
  }
}

Reply Game::AskOpenly(const Request& request) {
  static const auto routes = Join<Call>(StartRoutes());
  auto& sent = _sent[request.DeviceId()];
  // A run of the game begins.
  if (request.Path == "unlogged/geturls") sent.clear();
  if (request.Path == kCreatePlayer && sent[request.Path].Address == request.Address) {
    return {.Answer = sent[request.Path].Answer};
  }
  Call call{.World = _world, .Request = request, .Now = _world.Now()};
  if (const auto answer = Find(routes, request.Path, call)) answer(call);
  if (request.Path == kCreatePlayer) sent[request.Path] = {request.Address, call.Answer};
  if (!request.Path.starts_with("assets/")) return {.Answer = std::move(call.Answer)};
  if (!call.File) return {.Is = Reply::Kind::Unknown};
  return {.Is = Reply::Kind::File, .File = call.File};
}

Answer Game::AskAsPlayer(const Request& request) {
  auto& sent = _sent[request.Token()];
  if (request.Path == kLogin) sent.clear();
  if (sent[request.Path].Address == request.Address) return sent[request.Path].Answer;
  Account* account = _world.Players.Find(request.Token());
  if (!account) {
    // Their file is lost. Without a player the client would start again and again.
    if (request.Token().empty()) throw Refusal("Nobody is logged in");
    account = &_world.Players.Add(NewAccount(_world, request.Token()));
  }
  Answer answer = Play(request, *account);
  sent[request.Path] = {request.Address, answer};
  return answer;
}

Answer Game::Play(const Request& request, Account& account) {
  static const auto routes = Join<PlayerCall>(LoginRoutes(), BattleRoutes(), TeamRoutes(),
                                              MessageRoutes(), EventRoutes(), IdleRoutes());
  const Account before = account;
  PlayerCall call{{.World = _world, .Request = request, .Now = _world.Now()}, account};
  try {
    if (const auto answer = Find(routes, request.Path, call)) answer(call);
    if (account != before) _world.Players.Save(account);
  } catch (...) {
    account = before;
    throw;
  }
  // Whoever logs in has nothing yet.
  AddChanges(request.Path == kLogin ? Account() : before, account, call.Answer);
  return std::move(call.Answer);
}

}  // namespace Brannick::Server
