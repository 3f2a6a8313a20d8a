// The shop: goods that cost gold or gems, and offers that cost money or nothing.
#include "base/enum_names.h"
#include "base/json.h"
#include "base/record.h"
#include "data/tables/player/rewards.h"
#include "server/answers/common.h"
#include "server/offers.h"
#include "server/quests.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

constexpr std::uint32_t kNoLimit = 999;

Records::PlayerShopRowRefT& RecordOfRow(Account& account, Records::ShopType type,
                                        std::uint16_t no) {
  const auto isIt = [&](const auto& record) { return record.Type == type && record.No == no; };
  if (auto* const record = FindRecord(account.ShopRows, isIt)) return *record;
  Records::PlayerShopRowRefT record;
  record.Type = type;
  record.No = no;
  return AddRecord(account, account.ShopRows, record);
}

void Buy(PlayerCall& call) {
  const auto type = Base::ParseEnum<Tables::ShopType>(call.Request.Text("type"));
  const auto no = call.Request.Get<std::uint16_t>("no");
  const auto row = FindRow(call.World.Data.Get<Tables::StaticShopRows>(), [&](const auto& each) {
    return each.Type() == type && each.No() == no;
  });
  if (!row) throw Refusal("R_OFFER_OVER");
  auto& record = RecordOfRow(call.Account, static_cast<Records::ShopType>(row->Type()), no);
  const bool isLimited = row->BuyLimit() != 0 && row->BuyLimit() < kNoLimit;
  if (isLimited && record.BoughtCnt >= row->BuyLimit()) {
    throw Refusal("T_SHOP_ITEM_ALREADY_BOUGHT");
  }
  if (row->Hero() != 0 && !HasRoomForHeroes(call.Account, 1)) {
    throw Refusal("R_NO_PLACE");
  }
  Pay(call, row->Currency(), row->Price());
  ++record.BoughtCnt;
  Rewards rewards(call);
  rewards.AddItem(row->Item(), row->Amount());
  if (row->Hero() != 0) rewards.AddHeroes(row->Hero(), std::max(row->Amount(), 1U));
  rewards.AddToAnswer();
  CountDeed(call, Schema::Deed_Purchase);
}

// Starts a new day first if one is due, because it may begin a new season with new season passes.
void GetOffers(PlayerCall& call) {
  StartDueDay(call);
  UpdateOffers(call.World, call.Account, call.Now);
}

Tables::StaticOfferEntity RowOf(const PlayerCall& call, std::uint64_t offerId) {
  const auto row = FindById(call.World.Data.Get<Tables::StaticOffers>(), offerId);
  if (!row) throw Refusal("R_OFFER_OVER");
  return *row;
}

void GetFree(PlayerCall& call) {
  const auto id = call.Request.Get<std::uint64_t>("offer_id");
  auto* const record =
      FindRecord(call.Account.Offers, [&](const auto& each) { return each.Id == id; });
  if (!record) throw Refusal("R_OFFER_OVER");
  const auto offer = RowOf(call, record->Offer);
  if (offer.Price() != Tables::OfferPrice::P0) throw Refusal("This offer is not free");
  if (!CanBuyOffer(call.World, call.Account, *record, offer, call.Now)) {
    throw Refusal("R_OFFER_OVER");
  }
  Rewards rewards(call);
  GiveOffer(call, *record, offer, rewards);
  rewards.AddToAnswer();
}

// The data of a purchase from the platform's store.
struct Purchase {
  std::string orderId;
  std::string productId;
  std::string purchaseToken;
  RECORD(orderId, productId, purchaseToken);
};

// Developers' builds sell the same products under other names.
std::string ProductOf(const Purchase& purchase) {
  return Base::ReplaceAll(purchase.productId, ".gamedev.", ".game.");
}

// Returns the player's record of the offer that was paid for, even if the offer has ended since.
Records::PlayerOfferRefT& OfferOf(PlayerCall& call, const Purchase& purchase) {
  const auto& check = call.World.CheckPayment;
  const auto paid = check ? check({.Order = purchase.orderId,
                                   .Product = purchase.productId,
                                   .Token = purchase.purchaseToken})
                          : std::nullopt;
  if (purchase.orderId.empty() || !paid) throw Refusal("R_UNKNOWN_PURCHASE");
  const auto subId = Base::ParseWhole<std::uint32_t>(*paid);
  const auto row = FindRow(call.World.Data.Get<Tables::StaticOffers>(), [&](const auto& each) {
    return each.ProductId() == ProductOf(purchase) && each.SubId() == subId;
  });
  if (!row) throw Refusal("R_OFFER_OVER");
  Records::PlayerOfferRefT* found = nullptr;
  for (const auto& record : call.Account.Offers) {
    if (record->Offer == row->Id()) found = record.get();
  }
  if (found) return *found;
  Records::PlayerOfferRefT record;
  record.Offer = row->Id();
  record.ExpireTs = call.Now;
  return AddRecord(call.Account, call.Account.Offers, record);
}

// Returns the price in the currency of the offers, such as 4.99 for `P5`.
float PriceOf(const Tables::StaticOfferEntity& offer) {
  const std::string name(Base::EnumText(offer.Price()));
  const int whole = Base::ParseWhole<int>(std::string_view(name).substr(1)).value_or(0);
  return whole == 0 ? 0 : static_cast<float>(whole) - 0.01f;
}

void AddStatus(PlayerCall& call, const std::string& status, const Purchase& purchase,
               const Tables::StaticOfferEntity& offer) {
  Records::PaymentStatusT answer;
  answer.Status = status;
  answer.CurrentSpentSum = call.Account.SpentSum;
  answer.BoughtOfferCount = call.Account.BoughtOffers;
  if (status == "ok") {
    auto product = std::make_unique<Records::ConfirmedProductT>();
    product->TransactionId = purchase.orderId;
    product->ProductId = ProductOf(purchase);
    product->SubId = offer.SubId();
    product->Price = PriceOf(offer);
    answer.ConfirmedProducts.push_back(std::move(product));
  } else {
    answer.ErrorTransactionIds.push_back(purchase.orderId);
  }
  call.Answer.Add(answer);
}

void NoteLast(Account& account, const std::string& order, const Records::RewardsT& rewards) {
  Answer told;
  told.Add(rewards);
  account.LastPurchase = std::make_unique<Schema::PaidPurchaseT>();
  account.LastPurchase->Order = order;
  account.LastPurchase->Rewards.assign(told.Payload.begin(), told.Payload.end());
}

// Checks a purchase and gives its rewards, but only once, whichever player sends it. If it is sent
// again, the server confirms it again, so that the platform's store can forget it. For the player's
// last purchase, the answer then also lists the rewards again, without giving them twice.
void Verify(PlayerCall& call) {
  Purchase purchase;
  try {
    purchase = Base::FromJson<Purchase>(call.Request.Text("transaction_data"));
    auto& record = OfferOf(call, purchase);
    const auto offer = RowOf(call, record.Offer);
    if (call.World.Players.ClaimTransaction(purchase.orderId, call.Account)) {
      Rewards rewards(call);
      GiveOffer(call, record, offer, rewards);
      rewards.AddToAnswer();
      NoteLast(call.Account, purchase.orderId, rewards.AsTable());
      call.Account.Player->OfferEverBought = true;
      call.Account.SpentSum += PriceOf(offer);
      ++call.Account.BoughtOffers;
      CountDeed(call, Schema::Deed_Purchase);
    } else if (const auto& last = call.Account.LastPurchase;
               last && last->Order == purchase.orderId) {
      call.Answer.Add(Tables::Rewards::TypeName, last->Rewards);
    }
    AddStatus(call, "ok", purchase, offer);
  } catch (const Base::JsonError&) {
    AddStatus(call, "error", purchase, {});
  } catch (const Refusal&) {
    AddStatus(call, "error", purchase, {});
  }
}

}  // namespace

std::span<const PlayerRoute> ShopRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/shops/buy", Buy, Spends::Yes},
      {"api/offers/getoffers", GetOffers},
      {"api/offers/getfree", GetFree, Spends::Yes},
      {"api/offers/androidverify", Verify},
      {"api/offers/iosverify", Verify},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
