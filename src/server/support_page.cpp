#include "server/support_page.h"

#include <array>
#include <string_view>

namespace Brannick::Server {
namespace {

struct Answered {
  std::string_view Section;
  std::string_view Question;
  std::string_view Answer;
};

constexpr auto kAnswered = std::to_array<Answered>({
    {"account", "How do I keep my player when I change my device?",
     "Open the settings, then Account, and connect your player. On the new device sign in to the "
     "same account: the game offers to load him."},
    {"purchases", "I have paid, but nothing came.",
     "Start the game again while you are online. What was paid for is looked up at each start and "
     "handed out once. If it is still missing, write to us below."},
    {"connection", "The game says that it can't reach the server.",
     "Check whether other pages open on your device. Nothing that you have is lost meanwhile."},
    {"sound", "I hear no sound.", "Open the settings and switch music and sounds on."},
});

constexpr std::string_view kHead =
    "<!doctype html><html lang=en><meta charset=utf-8>"
    "<meta name=viewport content='width=device-width,initial-scale=1'><title>Help</title>"
    "<style>body{font:18px/1.5 sans-serif;max-width:40em;margin:auto;padding:1em;"
    "background:#171b36;color:#fff}details{background:#28305a;border-radius:12px;padding:.7em 1em;"
    "margin:.6em 0}summary{font-weight:bold;cursor:pointer}textarea{box-sizing:border-box;"
    "width:100%;height:8em;font:inherit;border-radius:12px;padding:.6em}button{font:inherit;"
    "font-weight:bold;color:#fff;background:#3da53f;border:0;border-radius:12px;"
    "padding:.6em 1.4em;margin-top:.6em}</style>";

// Names of players and their questions are nobody's markup.
std::string Escape(std::string_view text) {
  std::string escaped;
  for (const char letter : text) {
    switch (letter) {
      case '&':
        escaped += "&amp;";
        break;
      case '<':
        escaped += "&lt;";
        break;
      case '>':
        escaped += "&gt;";
        break;
      case '"':
        escaped += "&quot;";
        break;
      case '\'':
        escaped += "&#39;";
        break;
      default:
        escaped += letter;
    }
  }
  return escaped;
}

std::string Hidden(const Request& request, const std::string& name) {
  return "<input type=hidden name=" + name + " value=\"" + Escape(request.Text(name)) + "\">";
}

void SetReplies(World& world, Account& account, std::uint16_t count) {
  account.SupportReplies = count;
  world.Players.Save(account);
}

std::string TakeQuestion(World& world, const Request& request, Account* player) {
  const std::string page(kHead);
  if (Base::Trim(request.Text("question")).empty()) {
    return page + "<h1>Your question is empty</h1><p>Go back and tell us what happened.</p>";
  }
  if (player) SetReplies(world, *player, static_cast<std::uint16_t>(player->SupportReplies + 1));
  return page + "<h1>Thank you</h1><p>Your question has arrived.</p>";
}

std::string HelpPage(World& world, const Request& request, Account* player) {
  std::string page(kHead);
  const std::string name = request.Text("player_nickname");
  page += "<h1>" + (name.empty() ? "Hello!" : "Hello, " + Escape(name) + "!") + "</h1>";
  if (player && player->SupportReplies > 0) {
    page +=
        "<details open><summary>A reply to your question</summary>Thank you for writing to us. We "
        "have read it and look into it.</details>";
    SetReplies(world, *player, 0);
  }
  for (const Answered& each : kAnswered) {
    page.append(request.Path.ends_with(each.Section) ? "<details open>" : "<details>")
        .append("<summary>")
        .append(each.Question)
        .append("</summary>")
        .append(each.Answer)
        .append("</details>");
  }
  return page + "<h2>Ask us</h2><form method=post action=/support/question>" +
         Hidden(request, "player_id") + Hidden(request, "player_nickname") +
         Hidden(request, "app_version") +
         "<textarea name=question required maxlength=4000></textarea><button>Send</button></form>";
}

}  // namespace

std::string SupportPage(World& world, const Request& request) {
  const auto id = request.Get<std::uint64_t>("player_id");
  Account* const player =
      world.Players.FindPlayer([&](const Account& each) { return each.Player->Id == id; });
  if (request.Path == "support/unread") return std::to_string(player ? player->SupportReplies : 0);
  if (request.Path == "support/question") return TakeQuestion(world, request, player);
  return HelpPage(world, request, player);
}

}  // namespace Brannick::Server
