// Requests that clients send before they log in.
#include "base/digest.h"
#include "base/text.h"
#include "server/answers/common.h"
#include "server/answers/names.h"
#include "server/drafts.h"

namespace Brannick::Server {
namespace {

void GetUrls(Call& call) {
  Records::UrlConfigT urls;
  urls.StaticUrl = call.World.Address + "unlogged/getstaticdata/:name/:crc/";
  urls.StaticUrlBackup = urls.StaticUrl;
  urls.AssetsUrl = call.World.Address + "assets/:name";
  urls.AssetsUrlBackup = urls.AssetsUrl;
  call.Answer.Add(urls);
  AddWorldState(call);
}

void GetHashes(Call& call) {
  const auto draft = FindDraft(call);
  call.Answer.Add((draft ? *draft : call.World.Data).Crc());
  AddVersions(call);
}

// The request's path contains the table's name and hash, so that caches between client and server
// can distinguish versions. On a server for developers, any hash except the table's current one
// asks for the draft, a test version of the data.
void GetStaticData(Call& call) {
  const auto parts = Base::Split(call.Rest, "/");
  const std::string name(parts[0]);
  const Bytes* const table = call.World.Data.FindFile(name);
  if (!table) throw Refusal("There is no table " + name);
  if (call.World.IsForDevelopers && parts.size() > 1 && Base::Sha1(*table) != parts[1]) {
    return call.Answer.Add(name, *MakeDraft(call.World).FindFile(name));
  }
  call.Answer.Add(name, *table);
}

void GetDrafts(Call& call) {
  if (!call.World.IsForDevelopers) throw Refusal("This server has no drafts");
  Records::VersionedDraftsT drafts;
  drafts.Drafts = {kDraft};
  call.Answer.Add(drafts);
}

// `call.Rest` contains the client's version, its platform and the quality of its pictures.
void GetFiles(Call& call) {
  const auto parts = Base::Split(call.Rest, "/");
  call.Answer.Add(
      call.World.Graphics.ListFor(Base::ParseWhole<std::uint16_t>(parts.back()).value_or(0)));
  AddVersions(call);
}

void GetAsset(Call& call) {
  call.File = call.World.Graphics.FindFile(std::string(call.Rest));
}

// Nobody can guess the token, except in tests that have a seed.
std::string MakeToken(World& world) {
  constexpr std::string_view kSigns = "0123456789abcdefghijklmnopqrstuvwxyz";
  std::random_device device;
  std::mt19937 seeded(world.Seed.value_or(0));
  std::string token;
  do {
    token.clear();
    while (token.size() < 32)
      token += kSigns[(world.Seed ? seeded() : device()) % kSigns.size()];
  } while (world.Players.Find(token));
  return token;
}

void CreatePlayer(Call& call) {
  const std::string token = MakeToken(call.World);
  Account account = NewAccount(call.World, token, call.Texts());
  const std::string name = NameIn(call.Request);
  if (!FindNameFault(call.World, name, token)) account.Player->Name = name;
  AddLogin(call.World.Players.Add(std::move(account)), call.Answer);
}

}  // namespace

std::span<const Route> StartRoutes() {
  static constexpr Route kRoutes[] = {
      {"unlogged/geturls", GetUrls},
      {"unlogged/getstaticdatacrcs", GetHashes},
      {"unlogged/getstaticdata/", GetStaticData},
      {"unlogged/files/", GetFiles},
      {"unlogged/getdrafts", GetDrafts},
      {"unlogged/createplayer", CreatePlayer},
      {"assets/", GetAsset},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
