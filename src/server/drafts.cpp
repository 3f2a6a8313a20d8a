/*
 * Gives developers a changed copy of the static data and lists accounts as JSON. FindDraft decides
 * from the server's mode and the request whether a call gets the copy, and has MakeDraft build it
 * anew each time. ListAccounts works apart from them, on the stored players.
 */
#include "server/drafts.h"

#include <algorithm>
#include <ctime>

#include "base/json.h"
#include "base/record.h"
#include "base/text.h"
#include "data/tables/static/heroes_generated.h"

namespace Brannick::Server {
namespace {

struct PlayerAccount {
  std::uint64_t ID = 0;
  std::string Name;
  std::string LastActive;
  std::string Token;
  std::uint16_t NoCampaign = 0;
  RECORD(ID, Name, LastActive, Token, NoCampaign);
};

std::string ToText(std::int64_t seconds) {
  const std::time_t time = seconds;
  std::tm parts = {};
  gmtime_r(&time, &parts);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", &parts)};
}

}  // namespace

// Changes a copy, so the world's own data stays as it is. The table is unpacked, changed, packed
// again and put back under the same name: 150 attack becomes 300.
StaticData MakeDraft(const World& world) {
  StaticData draft = world.Data;
  const std::string name(Tables::StaticHeroes::TypeName);
  Records::StaticHeroesT heroes;
  flatbuffers::GetRoot<Records::StaticHeroes>(draft.FindFile(name)->data())->UnPackTo(&heroes);
  for (const auto& hero : heroes.Collection) {
    hero->Attack *= 2;
    hero->Health *= 2;
  }
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Records::StaticHeroes::Pack(builder, &heroes));
  draft.Replace(name, {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()});
  return draft;
}

std::optional<StaticData> FindDraft(const Call& call) {
  if (!call.World.IsForDevelopers) return {};
  const std::string chosen = call.Request.Text("drafts_csv");
  // Compares whole names between commas, so "strong_heroes,other" matches but "strong_heroes2"
  // doesn't.
  if (std::ranges::count(Base::Split(chosen, ","), kDraft) == 0) return {};
  return MakeDraft(call.World);
}

std::string ListAccounts(World& world) {
  std::vector<PlayerAccount> accounts;
  world.Players.FindPlayer([&](const Account& account) {
    accounts.push_back({.ID = account.Player->Id,
                        .Name = account.Player->Name,
                        .LastActive = ToText(world.Players.SavedAt(account)),
                        .Token = account.Token,
                        .NoCampaign = account.Player->NoCampaign});
    // Never reports a match, so that the search passes through all accounts.
    return false;
  });
  return Base::ToJson(accounts);
}

}  // namespace Brannick::Server
