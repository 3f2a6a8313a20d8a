// The player's name, avatar and friends, and his account on the platform.
#include <algorithm>

#include "base/text.h"
#include "data/tables/player/rewards_generated.h"
#include "server/answers/names.h"
#include "server/battle_setup.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

// Counted in code points, not bytes: 16 letters of two bytes each still fit.
constexpr std::size_t kLongestName = 16;

// Whether a name may contain this character. Names appear in labels and within texts, so they have
// no markup, invisible characters or pictures.
bool IsNameSign(char32_t sign) {
  const bool isMarkup = sign == U'<' || sign == U'>' || sign == U'{' || sign == U'}';
  // Covers control characters, the soft hyphen, zero-width characters, direction marks, line
  // separators and the byte order mark.
  const bool isHidden = sign < 0x20 || (sign >= 0x7F && sign < 0xA0) || sign == 0xAD ||
                        (sign >= 0x200B && sign <= 0x200F) || (sign >= 0x2028 && sign <= 0x202F) ||
                        (sign >= 0x2060 && sign <= 0x206F) || sign == 0xFEFF;
  // Covers arrows and symbols, private use characters, variation selectors and everything from
  // 0x1F000 on, where most emoji are.
  const bool isPicture = (sign >= 0x2190 && sign <= 0x2BFF) || (sign >= 0xE000 && sign <= 0xF8FF) ||
                         (sign >= 0xFE00 && sign <= 0xFE0F) || sign >= 0x1F000;
  return !isMarkup && !isHidden && !isPicture;
}

}  // namespace

// Both the check and the change read the name through this, so they judge the same trimmed text.
std::string NameIn(const Request& request) {
  return std::string(Base::Trim(request.Text("name")));
}

// Returns the first fault found, or nothing. The encoding is checked first, because the loop takes
// the text apart by code points. The search for the same name comes last, since it may have to
// load every account.
std::optional<Refusal> FindNameFault(World& world, const std::string& name,
                                     const std::string& token) {
  if (!Base::IsValidUtf8(name)) return Refusal("R_NAME_SIGNS");
  std::string_view rest = name;
  while (!rest.empty()) {
    const char32_t sign = Base::TakeCodePoint(rest);
    if (!IsNameSign(sign)) return Refusal("R_NAME_SIGNS");
  }
  if (name.empty()) return Refusal("R_NAME_EMPTY");
  if (Base::CodePointCount(name) > kLongestName) return Refusal("R_NAME_LONG", kLongestName);
  const auto isTaken = [&](const Account& other) {
    // Ignores case, so "Anna" blocks "anna" for others. The player's own account is left out, so
    // that he can change the case of his own name.
    return other.Token != token && Base::ToLower(other.Player->Name) == Base::ToLower(name);
  };
  if (world.Players.FindPlayer(isTaken)) return Refusal("R_NAME_TAKEN");
  return std::nullopt;
}

namespace {

// Reports a fault as text in a normal answer, whereas `ChangeName` throws it. `Msg` stays unset if
// the name can be used.
void CheckPlayerName(Call& call) {
  Records::CheckNameT answer;
  const auto fault = FindNameFault(call.World, NameIn(call.Request), call.Request.Token());
  if (fault) answer.Msg = fault->Explain(call.Texts());
  call.Answer.Add(answer);
}

void ChangeName(PlayerCall& call) {
  const std::string name = NameIn(call.Request);
  // Checked again even if the client has asked before, because another player may have taken the
  // name since.
  if (const auto fault = FindNameFault(call.World, name, call.Account.Token)) throw *fault;
  call.Account.Player->Name = name;
}

void ChangeAvatar(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint16_t>("hero_id");
  const auto kind = FindById(call.World.Data.Get<Tables::StaticHeroes>(), id);
  // The avatar can also show a hero that the player no longer has.
  const bool isKnown = std::ranges::count(UpdateFoundHeroes(call.Account), id) > 0;
  // The hero must exist in the game's data, which supplies the picture, and the player must have
  // had it at some time.
  if (!kind || !isKnown) throw Refusal("T_AVATAR_UNLOCK_ALERT");
  call.Account.Player->AvatarFile = kind->PlayerAvatarFile();
}

// Adds a record to one side only, so a friendship takes two calls. The values are a snapshot,
// which `GetFriends` renews.
void Befriend(const World& world, Account& account, const Account& other) {
  Records::PlayerFriendRefT record;
  record.FriendId = other.Player->Id;
  record.FriendName = other.Player->Name;
  record.NoCampaign = other.Player->NoCampaign;
  record.TeamPower = BestPower(world, other);
  record.AvatarFile = other.Player->AvatarFile;
  AddRecord(account, account.Friends, record);
}

// Looks only into the list of `account`, so the order of the arguments matters.
bool AreFriends(const Account& account, const Account& other) {
  return FindRecord(account.Friends,
                    [&](const auto& each) { return each.FriendId == other.Player->Id; });
}

// Updates the friends' names and progress before they are sent.
void GetFriends(PlayerCall& call) {
  for (const auto& record : call.Account.Friends) {
    const auto* const other = call.World.Players.FindPlayer(
        [&](const Account& each) { return each.Player->Id == record->FriendId; });
    // A friend whose account can't be found keeps the last known values and is still sent below.
    if (!other) continue;
    record->FriendName = other->Player->Name;
    record->NoCampaign = other->Player->NoCampaign;
    record->TeamPower = BestPower(call.World, *other);
    record->AvatarFile = other->Player->AvatarFile;
  }
  for (const auto& record : call.Account.Friends)
    call.Answer.Add(*record);
}

// Makes the player and the owner of this invitation code friends. The player's own code, or one
// that he has used before, changes nothing.
void AddFriend(PlayerCall& call) {
  const std::string code = call.Request.Text("invite_code");
  auto* const inviter = call.World.Players.FindPlayer(
      [&](const Account& each) { return each.Player->InviteCode == code; });
  if (!inviter) throw Refusal("R_INVITE_CODE");
  if (inviter == &call.Account) return;
  // Each side is checked separately, so a repeated request adds just the half that is missing. The
  // inviter's count grows only together with his new record.
  if (!AreFriends(*inviter, call.Account)) {
    Befriend(call.World, *inviter, call.Account);
    ++inviter->Player->InvitedNumber;
    call.World.Players.Save(*inviter);
  }
  if (!AreFriends(call.Account, *inviter)) Befriend(call.World, call.Account, *inviter);
}

void AddRate(PlayerCall& call) {
  // Sets the flag and tests its old value in one step, so a second request ends here without a
  // reward.
  if (std::exchange(call.Account.HasRated, true)) return;
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Rewards rewards(call);
  rewards.AddItem(settings.ItemGemsId(), settings.RateUsGemRewardAmount());
  rewards.AddToAnswer();
}

// Returns the id with its kind, such as "android_id:4711", or an empty string if there is none.
std::string PlatformId(const Request& request) {
  // The first tag with a value wins, so an Android id comes before an iOS id. The prefix keeps
  // equal ids of the two platforms apart.
  for (const std::string tag : {"android_id", "ios_id"}) {
    if (const std::string id = request.Text(tag); !id.empty()) return tag + ":" + id;
  }
  return "";
}

void GetTokenForPlatformId(Call& call) {
  const std::string id = PlatformId(call.Request);
  const auto* const player =
      id.empty()
          ? nullptr
          : call.World.Players.FindPlayer([&](const auto& each) { return each.PlatformId == id; });
  Records::PlayerPreviewT preview;
  if (player) {
    preview.Id = player->Player->Id;
    preview.Token = player->Token;
    preview.Name = player->Player->Name;
    preview.TeamLevel = player->Player->TeamLevel;
    preview.CampaignNo = player->Player->NoCampaign;
  }
  call.Answer.Add(preview);
}

// The id belongs to one player only, the last one who claimed it.
void SetPlatformId(PlayerCall& call) {
  const std::string id = PlatformId(call.Request);
  if (id.empty()) throw Refusal("R_NO_PLATFORM");
  auto* const before =
      call.World.Players.FindPlayer([&](const Account& each) { return each.PlatformId == id; });
  // Takes the id away from its earlier owner and saves that account here, because the request is
  // about another one. A player who claims his own id again loses nothing.
  if (before && before != &call.Account) {
    before->PlatformId.clear();
    before->Player->IsAndroidId = before->Player->IsIosId = false;
    call.World.Players.Save(*before);
  }
  call.Account.PlatformId = id;
  // Relies on the prefix from `PlatformId`: "android_id:4711" sets this flag and clears the other.
  call.Account.Player->IsAndroidId = id.starts_with("android");
  call.Account.Player->IsIosId = id.starts_with("ios");
}

void SetPushToken(PlayerCall& call) {
  // Replaces the earlier token, so an account has one at a time.
  call.Account.PushToken = call.Request.Text("token");
}

}  // namespace

// These handlers get a `Call` without an account, so they also work before the player has one. The
// array is static, because the returned span only points to it.
std::span<const Route> NameRoutes() {
  static constexpr Route kRoutes[] = {
      {"unlogged/checkplayername", CheckPlayerName},
      {"unlogged/gettokenforplatformid", GetTokenForPlatformId},
  };
  return kRoutes;
}

// These handlers get the player's account with the call and change it in place.
std::span<const PlayerRoute> AccountRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/player/changename", ChangeName},
      {"api/player/changeavatar", ChangeAvatar},
      {"api/player/friends", GetFriends},
      {"api/player/addfriend", AddFriend},
      {"api/player/addrate", AddRate},
      {"api/player/setplatformid", SetPlatformId},
      {"api/player/setpushnotificationtoken", SetPushToken},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
