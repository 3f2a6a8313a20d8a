/*
 * Builds the support pages as HTML and keeps the player's count of unread replies. SupportPage
 * first looks for the player by his signed id, then picks the page by path. Without a match, the
 * pages still work, but no count changes. A question raises the count by one, and the help page
 * shows the reply and sets the count back to zero.
 */
#include "server/support_page.h"

#include <array>
#include <string_view>

#include "base/digest.h"

namespace Brannick::Server {
namespace {

// A common question on the help page. Its answer is shown at once if the page's address ends with
// `Section`. `Tag` stands for the text with the answer, whose title is the question.
struct Answered {
  std::string_view Section;
  // The table of texts needs a second tag for the title, with "_TITLE" at its end, such as
  // "SUPPORT_SOUND_TITLE".
  const char* Tag;
};

constexpr auto kAnswered = std::to_array<Answered>({{"account", "SUPPORT_ACCOUNT"},
                                                    {"purchases", "SUPPORT_PURCHASES"},
                                                    {"connection", "SUPPORT_CONNECTION"},
                                                    {"sound", "SUPPORT_SOUND"}});

constexpr std::string_view kHead =
    "<meta charset=utf-8>"
    "<meta name=viewport content='width=device-width,initial-scale=1'>"
    "<style>body{font:18px/1.5 sans-serif;max-width:40em;margin:auto;padding:1em;"
    "background:#171b36;color:#fff}details{background:#28305a;border-radius:12px;padding:.7em 1em;"
    "margin:.6em 0}summary{font-weight:bold;cursor:pointer}textarea{box-sizing:border-box;"
    "width:100%;height:8em;font:inherit;border-radius:12px;padding:.6em}button{font:inherit;"
    "font-weight:bold;color:#fff;background:#3da53f;border:0;border-radius:12px;"
    "padding:.6em 1.4em;margin-top:.6em}</style>";

// Players' names and questions must not become markup.
std::string Escape(std::string_view text) {
  std::string escaped;
  // One pass over the original letters, so the ampersand that starts an inserted entity isn't
  // escaped again.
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

// Carries a parameter of this request over to the next one. `name` is written without quotes or
// escaping, so it must be a fixed, plain word.
std::string Hidden(const Request& request, const std::string& name) {
  return "<input type=hidden name=" + name + " value=\"" + Escape(request.Text(name)) + "\">";
}

// Both changes of the count on these pages go through here, so that each is followed by a save.
void SetReplies(World& world, Account& account, std::uint16_t count) {
  account.SupportReplies = count;
  world.Players.Save(account);
}

// Writes parts of a page. `Titled` and `Folded` write a text with its title. `Folded` can hide the
// text until the player taps the title.
class Writer {
 public:
  Writer(const World& world, const Request& request)
      : _texts(world.Data, request.Language()), _language(request.Language()) {}

  // Leaves out the tags for head and body, which HTML allows, so callers simply append their
  // content. The language comes from the request and is therefore escaped.
  std::string Begin(const std::string& titleTag = "T_SETTINGS_HELP") const {
    return "<!doctype html><html lang=\"" + Escape(_language) + "\">" + std::string(kHead) +
           "<title>" + Text(titleTag) + "</title>";
  }
  std::string Text(const std::string& tag, const std::string& value = "") const {
    const Base::FormatArgument place = value;
    // Escapes after the value is filled in, so a nickname in the placeholder is covered too. For
    // the same reason, markup in the texts would show up as plain letters.
    return Escape(_texts.Get(tag, {&place, 1}));
  }
  std::string Titled(const std::string& tag) const {
    return "<h1>" + Text(tag + "_TITLE") + "</h1><p>" + Text(tag) + "</p>";
  }
  std::string Folded(const std::string& tag, bool isOpen) const {
    return (isOpen ? "<details open><summary>" : "<details><summary>") + Text(tag + "_TITLE") +
           "</summary>" + Text(tag) + "</details>";
  }

 private:
  Texts _texts;
  std::string _language;
};

std::string TakeQuestion(World& world, const Request& request, Account* player) {
  const Writer writer(world, request);
  // The form's `required` accepts blanks, so a question of spaces alone is caught here, before the
  // count changes.
  if (Base::Trim(request.Text("question")).empty()) {
    return writer.Begin() + writer.Titled("SUPPORT_EMPTY");
  }
  // The question itself isn't kept. Only the count rises, which makes the next help page show the
  // reply.
  if (player) SetReplies(world, *player, static_cast<std::uint16_t>(player->SupportReplies + 1));
  return writer.Begin() + writer.Titled("SUPPORT_THANKS");
}

std::string HelpPage(World& world, const Request& request, Account* player) {
  const Writer writer(world, request);
  const std::string name = request.Text("player_nickname");
  std::string page = writer.Begin() + "<h1>" +
                     writer.Text(name.empty() ? "T_SETTINGS_HELP" : "SUPPORT_HELLO", name) +
                     "</h1>";
  // One text stands for all new replies, however many there are. It is shown only once, because
  // the count is reset as soon as the page is built.
  if (player && player->SupportReplies > 0) {
    page += writer.Folded("SUPPORT_REPLY", true);
    SetReplies(world, *player, 0);
  }
  // The path "support/sound" opens only the last of these.
  for (const Answered& each : kAnswered)
    page += writer.Folded(each.Tag, request.Path.ends_with(each.Section));
  // The form's address has no parameters, so the hidden fields repeat them. Without the id and the
  // signature, the question couldn't be matched with a player.
  return page + "<h2>" + writer.Text("SUPPORT_ASK") +
         "</h2><form method=post action=/support/question>" + Hidden(request, "player_id") +
         Hidden(request, "signature") + Hidden(request, "player_nickname") +
         Hidden(request, "app_version") + Hidden(request, "game_language") +
         "<textarea name=question required maxlength=4000></textarea><button>" +
         writer.Text("B_SEND") + "</button></form>";
}

}  // namespace

std::string SupportPage(World& world, const Request& request) {
  // Anybody may know a player's id, but only his game can sign it.
  const std::string id = request.Text("player_id");
  const std::string signature = request.Text("signature");
  Account* const player = world.Players.FindPlayer([&](const Account& each) {
    // The id is compared as text, so "07" doesn't match 7. The signature is checked only for the
    // account with this id, using that account's token.
    return std::to_string(each.Player->Id) == id && Base::IsSigned(each.Token, id, signature);
  });
  // Reading the number doesn't reset it. An unknown player gets 0.
  if (request.Path == "support/unread") return std::to_string(player ? player->SupportReplies : 0);
  if (request.Path == "support/question") return TakeQuestion(world, request, player);
  if (request.Path == "support/privacy") {
    const Writer writer(world, request);
    return writer.Begin("SUPPORT_PRIVACY_TITLE") + writer.Titled("SUPPORT_PRIVACY");
  }
  return HelpPage(world, request, player);
}

}  // namespace Brannick::Server
