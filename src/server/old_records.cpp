#include "server/old_records.h"

#include <algorithm>
#include <map>

#include "server/calendar.h"
#include "server/event_calendar.h"

namespace Brannick::Server {
namespace {

// Keeps the last record of each offer, which says whether the offer starts again. Also keeps the
// last season pass that the player has paid for. If the clock is wrong now, this pass may still be
// valid.
void ForgetEndedOffers(const World& world, Account& account, std::int64_t now) {
  std::map<std::uint64_t, std::uint64_t> last;
  std::map<std::uint64_t, std::uint64_t> paid;
  for (const auto& record : account.Offers) {
    last[record->Offer] = record->Id;
    const auto offer = FindById(world.Data.Get<Tables::StaticOffers>(), record->Offer);
    const bool isPass = offer && offer->Type() == Tables::OfferType::GamePass;
    if (isPass && record->Count != 0) paid[record->Offer] = record->Id;
  }
  std::erase_if(account.Offers, [&](const auto& record) {
    return record->ExpireTs != 0 && record->ExpireTs <= now && last[record->Offer] != record->Id &&
           paid[record->Offer] != record->Id;
  });
}

}  // namespace

void ForgetOldRecords(const World& world, Account& account, std::int64_t now) {
  const auto isDeleted = [](const auto& record) { return record->IsDeleted; };
  std::erase_if(account.Heroes, isDeleted);
  // An earlier version of the game may have had more kinds of items.
  std::erase_if(account.Items, [&](const auto& item) {
    return !FindById(world.Data.Get<Tables::StaticItems>(), item->ItemTpl);
  });
  std::erase_if(account.Messages, isDeleted);
  // Main quests come only once. Their records are kept to remember that.
  std::erase_if(account.Quests, [&](const auto& record) {
    const auto quest = FindById(world.Data.Get<Tables::StaticQuests>(), record->QuestId);
    return record->IsDeleted && quest && quest->Type() != Tables::QuestType::Quest;
  });
  std::erase_if(account.Missions, isDeleted);
  std::erase_if(account.AwaitingRewards, isDeleted);
  // For some days, players can still look at the ranking of an event that is over.
  constexpr std::int64_t kLookedAt = 7 * kDay;
  std::erase_if(account.Events, [&](const auto& record) {
    if (!record->IsDeleted) return false;
    const auto round = FindEvent(world, record->EventId);
    return !round || now < round->StartTs || now >= round->EndTs + kLookedAt;
  });
  // Keeps the last arena day whose awards were given, since a fight that began on that day may
  // still be won.
  std::erase_if(account.ArenaDays,
                [&](const auto& day) { return day->PvpDay < account.ArenaSettledDay; });
  ForgetEndedOffers(world, account, now);
}

bool HasRoomForMessage(Account& account) {
  constexpr std::ptrdiff_t kMax = 100;
  const auto isThere = [](const auto& message) { return !message->IsDeleted; };
  if (std::ranges::count_if(account.Messages, isThere) < kMax) return true;
  const auto done = std::ranges::find_if(account.Messages, [&](const auto& message) {
    return isThere(message) && message->IsRead && !HasRewards(*message);
  });
  if (done == account.Messages.end()) return false;
  (*done)->IsDeleted = true;
  return true;
}

}  // namespace Brannick::Server
