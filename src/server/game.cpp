#include "server/game.h"

#include "server/answers/common.h"
#include "server/drafts.h"
#include "server/event_calendar.h"
#include "server/events.h"
#include "server/old_records.h"
#include "server/progress.h"
#include "server/quests.h"
#include "server/stored_times.h"
#include "server/support_page.h"
#include "server/tutorials.h"

namespace Brannick::Server {
namespace {

constexpr std::string_view kLogin = "api/player/init";
constexpr std::string_view kCreatePlayer = "unlogged/createplayer";

template <class OneCall>
using Routes = std::map<std::string_view, RouteOf<OneCall>>;

template <class OneCall, class... Lists>
Routes<OneCall> Join(Lists... lists) {
  Routes<OneCall> routes;
  const auto add = [&](auto list) {
    for (const auto& route : list)
      routes[route.Path] = route;
  };
  (add(lists), ...);
  return routes;
}

// Returns null if no route fits the path. `call.Rest` becomes the part of the path after the route.
template <class OneCall>
auto Find(const Routes<OneCall>& routes, std::string_view path, OneCall& call)
    -> void (*)(OneCall&) {
  const auto exact = routes.find(path);
  if (exact != routes.end()) return exact->second.Answer;
  for (const auto& [start, route] : routes) {
    if (!start.ends_with('/') || !path.starts_with(start)) continue;
    call.Rest = path.substr(start.size());
    return route.Answer;
  }
  return nullptr;
}

const Routes<PlayerCall>& PlayerRoutes() {
  static const auto routes =
      Join<PlayerCall>(LoginRoutes(), BattleRoutes(), TeamRoutes(), MessageRoutes(), EventRoutes(),
                       IdleRoutes(), HeroRoutes(), SpinRoutes(), AccountRoutes(), DeveloperRoutes(),
                       SummonRoutes(), ShopRoutes(), MissionRoutes(), ProgressRoutes());
  return routes;
}

Answer Refuse(const Refusal& refusal, const Texts& texts) {
  Records::AlertT alert;
  alert.Type = refusal.Type;
  alert.Msg = refusal.Explain(texts);
  Answer answer;
  answer.Add(alert);
  return answer;
}

// Stores the answer in case the client asks again. A few answers are enough, since clients send one
// request after another.
void KeepAnswer(const Request& request, const Answer& answer, Account& account) {
  constexpr std::size_t kMax = 8;
  Schema::SentAnswerT sent;
  sent.Address = request.Address;
  sent.Index = answer.Index;
  sent.Payload.assign(answer.Payload.begin(), answer.Payload.end());
  if (account.Sent.size() == kMax) account.Sent.erase(account.Sent.begin());
  account.Sent.push_back(std::make_unique<Schema::SentAnswerT>(std::move(sent)));
}

}  // namespace

Reply Game::Ask(const Request& request) {
  const bool isGame = request.Path.starts_with("api/") || request.Path.starts_with("unlogged/");
  if (request.Path.starts_with("support/")) {
    return {.Is = Reply::Kind::Page, .Page = SupportPage(_world, request)};
  }
  // The list contains the login tokens of all players, so anyone who reads it can play as any of
  // them. Only servers for developers provide it.
  if (request.Path == "dev/accounts") {
    if (!_world.IsForDevelopers) return {.Is = Reply::Kind::Unknown};
    return {.Is = Reply::Kind::Page, .Page = ListAccounts(_world)};
  }
  if (!isGame && !request.Path.starts_with("assets/")) return {.Is = Reply::Kind::Nothing};
  UpdateEventTable(_world);
  const Texts texts(_world.Data, request.Language());
  try {
    if (!request.Path.starts_with("api/")) return AskWithoutPlayer(request);
    return {.Answer = AskAsPlayer(request)};
  } catch (const Refusal& refusal) {
    return {.Answer = Refuse(refusal, texts)};
  } catch (const std::filesystem::filesystem_error& error) {
    if (error.code() != std::errc::no_space_on_device) throw;
    return {.Answer = Refuse(Refusal("R_DISK_FULL"), texts)};
  }
}

bool Game::IsPayment(std::string_view path) {
  const auto route = PlayerRoutes().find(path);
  return route != PlayerRoutes().end() && route->second.Spends == Spends::Yes;
}

Reply Game::AskWithoutPlayer(const Request& request) {
  static const auto routes = Join<Call>(StartRoutes(), NameRoutes());
  // Clients send this request when they start. A client that has just started never repeats an
  // earlier request to create a player, so the stored answer to that isn't needed any more.
  if (request.Path == "unlogged/geturls") _created.erase(request.DeviceId());
  const bool isCreation = request.Path == kCreatePlayer;
  if (isCreation && _created[request.DeviceId()].Address == request.Address) {
    return {.Answer = _created[request.DeviceId()].Answer};
  }
  Call call{.World = _world, .Request = request, .Now = _world.Now()};
  if (const auto answer = Find(routes, request.Path, call)) {
    answer(call);
  } else {
    ReportUnanswered(request);
  }
  if (isCreation) _created[request.DeviceId()] = {request.Address, call.Answer};
  if (!request.Path.starts_with("assets/")) return {.Answer = std::move(call.Answer)};
  if (!call.File) return {.Is = Reply::Kind::Unknown};
  return {.Is = Reply::Kind::File, .File = call.File};
}

Answer Game::AskAsPlayer(const Request& request) {
  Account* account = _world.Players.Find(request.Token());
  if (!account) {
    // If the player's file is lost, a login creates a new account. Without one, the client would
    // restart again and again. Other requests are refused.
    if (request.Token().empty() || request.Path != kLogin) throw Refusal("Nobody is logged in");
    account = &_world.Players.Add(
        NewAccount(_world, request.Token(), Texts(_world.Data, request.Language())));
  }
  // A client that missed an answer sends the same request again. Logins never count as repetitions,
  // because clients number their requests from 1 again after each login.
  const auto isSame = [&](const auto& sent) { return sent.Address == request.Address; };
  const auto* const sent = request.Path == kLogin ? nullptr : FindRecord(account->Sent, isSame);
  if (!sent) return Play(request, *account);
  Answer answer;
  answer.Index = sent->Index;
  answer.Payload.assign(sent->Payload.begin(), sent->Payload.end());
  return answer;
}

void Game::ReportUnanswered(const Request& request) {
  if (_unanswered.insert(request.Path).second) _world.Log("unknown path: " + request.Path);
}

Answer Game::Play(const Request& request, Account& account) {
  const Account before = account;
  PlayerCall call{{.World = _world, .Request = request, .Now = _world.Now()}, account};
  const bool isLogin = request.Path == kLogin;
  try {
    if (isLogin) account.Sent.clear();
    LimitStoredTimes(_world, account, call.Now);
    FollowLanguage(call);
    // First adds the energy that has grown over time. Energy doesn't grow while it is full, so
    // energy that the player gets from this request must be added afterwards.
    RefillEnergy(_world, account, call.Now);
    RefillEventEnergies(call);
    if (const auto answer = Find(PlayerRoutes(), request.Path, call)) {
      answer(call);
    } else {
      ReportUnanswered(request);
    }
    SaveTutorial(call);
    UpdateQuests(call);
    UpdateEvents(call, before);
    const bool hasChanged = account != before;
    // At a login, the client has no records yet, so it gets all of them.
    AddChanges(isLogin ? Account() : before, account, call.Texts(), call.Answer);
    if (hasChanged && !isLogin) KeepAnswer(request, call.Answer, account);
    ForgetOldRecords(_world, account, call.Now);
    if (hasChanged) _world.Players.Save(account);
  } catch (...) {
    account = before;
    throw;
  }
  return std::move(call.Answer);
}

}  // namespace Brannick::Server
