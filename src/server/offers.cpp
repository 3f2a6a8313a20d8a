#include "server/offers.h"

#include <algorithm>

#include "data/tables/offer_contents.h"
#include "server/calendar.h"
#include "server/events.h"

namespace Brannick::Server {
namespace {

using Offer = Tables::StaticOfferEntity;
using Record = Records::PlayerOfferRefT;

// If `most` is 0, there is no upper limit.
template <class Number>
bool IsWithin(Number value, std::int64_t least, std::int64_t most) {
  return static_cast<std::int64_t>(value) >= least &&
         (most == 0 || static_cast<std::int64_t>(value) <= most);
}

// Season passes are offered to every player, because players without such an offer could take the
// pass's rewards for free.
bool IsOpenTo(const Offer& offer, const Account& account, std::int64_t now) {
  if (offer.Type() == Tables::OfferType::GamePass) return true;
  const auto& player = *account.Player;
  const std::int64_t dayOfPlay = DayNumber(now) - DayNumber(player.CreatedTs) + 1;
  return IsWithin(now, offer.AvailableFromTs(), offer.AvailableToTs()) &&
         IsWithin(player.CreatedTs, offer.CreatedAfterTs(), offer.CreatedBeforeTs()) &&
         IsWithin(player.Level, offer.LevelMin(), offer.LevelMax()) &&
         IsWithin(player.TeamLevel, offer.TeamLevelMin(), offer.TeamLevelMax()) &&
         IsWithin(player.NoCampaign, offer.CampaignStageMin(), offer.CampaignStageMax()) &&
         IsWithin(dayOfPlay, offer.DayOfPlayMin(), offer.DayOfPlayMax());
}

bool IsOfEvent(const Tables::StaticEventEntity& event, const Offer& offer) {
  const auto offers = event.Offers();
  return std::ranges::find(offers, offer.Id()) != offers.end();
}

bool IsOfEvents(const World& world, const Offer& offer) {
  return std::ranges::any_of(world.Events.Collection(),
                             [&](const auto& event) { return IsOfEvent(event, offer); });
}

// Returns when the last open event that sells the offer ends, or 0 if there is none.
std::int64_t EndOfEvents(const World& world, const Offer& offer, std::int64_t now) {
  std::int64_t end = 0;
  for (const auto& event : world.Data.Get<Tables::StaticEvents>().Collection()) {
    const bool isOpen = event.StartTs() <= now && now < event.EndTs();
    if (isOpen && IsOfEvent(event, offer)) end = std::max(end, event.EndTs());
  }
  return end;
}

// Whether the player can use the offer. Offers of events are only of use to players who see the
// event.
bool IsOfUse(const World& world, const Account& account, const Offer& offer, std::int64_t now) {
  return !IsOfEvents(world, offer) ||
         (!HasNewbieEvent(world, account, now) && EndOfEvents(world, offer, now) != 0);
}

bool HasEnded(const Record& record, std::int64_t now) {
  return record.ExpireTs != 0 && record.ExpireTs <= now;
}

// Whether the offer belongs to a chain (a series of offers) in which the player has bought
// everything. Always returns false for offers of events. If such an offer ended before its event,
// `UpdateOffers` would start it again.
bool IsOfFinishedChain(const World& world, const Account& account, const Offer& offer) {
  if (offer.ChainId() == 0 || IsOfEvents(world, offer)) return false;
  const auto& offers = world.Data.Get<Tables::StaticOffers>();
  return std::ranges::all_of(offers.Collection(), [&](const auto& link) {
    return link.ChainId() != offer.ChainId() ||
           std::ranges::any_of(account.Offers, [&](const auto& record) {
             return record->Offer == link.Id() && link.BuyLimit() != 0 &&
                    record->Count >= link.BuyLimit();
           });
  });
}

// Whether the player has paid for the same pass in another record.
bool IsPaidFor(const Account& account, const Record& pass, std::int64_t now) {
  return std::ranges::any_of(account.Offers, [&](const auto& other) {
    return other->Offer == pass.Offer && other->Count != 0 && !HasEnded(*other, now);
  });
}

// Returns the end of an offer that starts now, or 0 if it has none. Passes end with the season.
std::int64_t EndOf(const World& world, const Account& account, const Offer& offer,
                   std::int64_t now) {
  if (offer.Type() == Tables::OfferType::GamePass) {
    const std::int64_t end = account.Player->NextMonthlyJobsTs;
    return end > now ? end : NextMonth(now);
  }
  const auto duration = static_cast<std::int64_t>(offer.Duration());
  std::int64_t first = 0;
  for (const std::int64_t end :
       {duration > 0 ? now + duration : 0, offer.AvailableToTs(), EndOfEvents(world, offer, now)}) {
    if (end != 0 && (first == 0 || end < first)) first = end;
  }
  return first;
}

// Whether an offer that has ended starts again. Passes start again with each season, and offers of
// events with each event. Other offers start again on a later day if they are reset daily.
bool ComesAgain(const World& world, const Offer& offer, const Record& last, std::int64_t now) {
  return offer.Type() == Tables::OfferType::GamePass || IsOfEvents(world, offer) ||
         (offer.ResetDaily() && DayNumber(now) > DayNumber(last.ExpireTs));
}

}  // namespace

void UpdateOffers(const World& world, Account& account, std::int64_t now) {
  for (const auto& offer : world.Data.Get<Tables::StaticOffers>().Collection()) {
    Record* last = nullptr;
    for (const auto& record : account.Offers) {
      if (record->Offer == offer.Id()) last = record.get();
    }
    const bool isOpen = IsOpenTo(offer, account, now) && IsOfUse(world, account, offer, now);
    if (last && !HasEnded(*last, now)) {
      if (!isOpen || IsOfFinishedChain(world, account, offer)) {
        last->ExpireTs = now;
      } else if (last->ExpireTs == 0) {
        // Older player files have no end for offers of events.
        last->ExpireTs = EndOf(world, account, offer, now);
      }
      continue;
    }
    if (!isOpen || (last && !ComesAgain(world, offer, *last, now))) continue;
    Record record;
    record.Offer = offer.Id();
    record.ExpireTs = EndOf(world, account, offer, now);
    record.MatchedAtStage = account.Player->NoCampaign;
    // If the offer turns tokens into gold and elixir, clients expect the campaign stage here
    // instead of the team level.
    record.MatchedAtLevel =
        offer.UseUsableRewards() ? record.MatchedAtStage : account.Player->TeamLevel;
    AddRecord(account, account.Offers, record);
  }
}

void LimitOfferTimes(const World& world, Account& account, std::int64_t now) {
  for (const auto& record : account.Offers) {
    if (record->ExpireTs <= now) continue;
    const auto offer = FindById(world.Data.Get<Tables::StaticOffers>(), record->Offer);
    if (offer && offer->Type() == Tables::OfferType::GamePass) {
      if (record->Count != 0) continue;
      // While the server's clock was ahead, a new season may have begun and added a second record
      // of the same pass. If the player has paid for one of the two records, the other one counts
      // as paid for, too.
      record->Count = IsPaidFor(account, *record, now) ? 1 : 0;
    }
    const std::int64_t latest = offer ? EndOf(world, account, *offer, now) : 0;
    if (latest == 0 || record->ExpireTs > latest) record->ExpireTs = latest;
  }
}

void GiveOffer(PlayerCall& call, Record& record, const Offer& offer, Rewards& rewards) {
  const StaticData& data = call.World.Data;
  const Tables::OfferPurchase purchase{.MatchedAtLevel = record.MatchedAtLevel,
                                       .IsFirst = record.Count == 0};
  for (const auto& content :
       Tables::ContentsOf(offer, purchase,
                          {.Settings = data.Get<Tables::GameSettings>(),
                          .Items = data.Get<Tables::StaticItems>(),
                          .Levels = data.Get<Tables::StaticLevels>(),
                          .Multipliers = data.Get<Tables::StaticOfferRewardsMultipliers>()})) {
    if (content.HeroId != 0) {
      rewards.AddHeroes(content.HeroId, content.Amount);
    } else {
      rewards.AddItem(content.ItemId, content.Amount);
    }
  }
  if (record.Count < 255) ++record.Count;
}

bool CanBuyOffer(const World& world, const Account& account, const Record& record,
                 const Offer& offer, std::int64_t now) {
  if (HasEnded(record, now)) return false;
  if (offer.BuyLimit() != 0 && record.Count >= offer.BuyLimit()) return false;
  if (offer.Type() == Tables::OfferType::FirstBuyGift && !account.Player->OfferEverBought) {
    return false;
  }
  if (offer.ChainId() == 0 || !offer.BuySeparately()) return true;
  return std::ranges::all_of(account.Offers, [&](const auto& other) {
    const auto row = FindById(world.Data.Get<Tables::StaticOffers>(), other->Offer);
    const bool isBefore = row && row->ChainId() == offer.ChainId() &&
                          row->ChainOrder() < offer.ChainOrder() && !HasEnded(*other, now);
    return !isBefore || (row->BuyLimit() != 0 && other->Count >= row->BuyLimit());
  });
}

}  // namespace Brannick::Server
