#pragma once

#include "data/tables/player/rankings.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/offers.h"
#include "net/requests/api_request.h"

// Requests about events, spins, rankings, the arena, offers and shops.
namespace Brannick::Net {

struct GetEventsRequest : ApiGetRequest {
  explicit GetEventsRequest(const ILogin& login) : ApiGetRequest(login, "api/events/getevents/") {}
};

struct SpinRequest : ApiGetRequest {
  SpinRequest(const ILogin& login, uint32_t spinId, uint32_t amount)
      : ApiGetRequest(login, "api/spins/spin/", {{"spin_id", spinId}, {"ntimes", amount}}) {}
};

struct SpinJackpotStateRequest : ApiGetRequest {
  SpinJackpotStateRequest(const ILogin& login, uint32_t spinId, bool isBlocking)
      : ApiGetRequest(login, "api/spins/jpstate/", {{"spin_id", spinId}}, BlockingIf(isBlocking)) {}
};

struct GetRankingRequest : ApiGetRequest {
  GetRankingRequest(const ILogin& login, Tables::RankingType type, std::optional<uint64_t> eventId,
                    std::optional<int32_t> league)
      : ApiGetRequest(login, "api/rankings/get/",
                      {{"type", type}, {"event_id", eventId}, {"league", league}}) {}
};

struct PvpPreviewRequest : ApiGetRequest {
  PvpPreviewRequest(const ILogin& login, int64_t opponentId)
      : ApiGetRequest(login, "api/pvp/preview", {{"opponent_id", opponentId}}, Blocking::Yes) {}
};

struct GetOffersRequest : ApiGetRequest {
  explicit GetOffersRequest(const ILogin& login)
      : ApiGetRequest(login, "/api/offers/getoffers", {}, Blocking::Yes) {}
};

struct ClaimFreeOfferRequest : ApiGetRequestFor<Tables::Rewards> {
  ClaimFreeOfferRequest(const ILogin& login, uint64_t offerId)
      : ApiGetRequestFor(login, "/api/offers/getfree", {{"offer_id", offerId}}, Blocking::Yes) {}
};

struct BuyItemShopRequest : ApiGetRequest {
  BuyItemShopRequest(const ILogin& login, Tables::ShopType type, uint32_t rowNo)
      : ApiGetRequest(login, "api/shops/buy", {{"type", type}, {"no", rowNo}}, Blocking::Yes) {}
};

// Asks the server to verify a purchase that the platform's store has reported.
struct VerifyPaymentRequest : ApiPostRequest {
  VerifyPaymentRequest(const ILogin& login, std::string_view transactionData,
                       const std::vector<uint32_t>& productSubIds)
      : VerifyPaymentRequest(login, login.GetGenericData().Platform == "android", transactionData,
                             productSubIds) {}

 private:
  VerifyPaymentRequest(const ILogin& login, bool isAndroid, std::string_view transactionData,
                       const std::vector<uint32_t>& productSubIds)
      : ApiPostRequest(login, isAndroid ? "api/offers/androidverify/" : "api/offers/iosverify/",
                       isAndroid ? ParameterList{{"transaction_data", transactionData}}
                                 : ParameterList{{"products_subids", productSubIds},
                                                 {"transaction_data", transactionData}}) {}
};

}  // namespace Brannick::Net
