#pragma once

#include "framework/services/analytics/analytics_screens.h"
#include "net/requests/api_request.h"

// Reports on what the player does besides playing: the offers he sees, the screens he visits, the
// settings he changes. The answers are empty, and nobody waits for them.
namespace Brannick::Net {

// An offer that the player saw or tapped.
struct OfferInteractionData {
  std::string ID;
  std::string Place;  // "revive", "event", "home" or "shop"
  std::string ServerTimestamp;
  std::string ClientTimestamp;
};

class OfferInteractionRequest : public ApiGetRequest {
 protected:
  using Offers = std::vector<OfferInteractionData>;

  OfferInteractionRequest(const ILogin& login, std::string endpoint, const Offers& offers)
      : ApiGetRequest(login, std::move(endpoint),
                      {{"places", Each(offers, &OfferInteractionData::Place)},
                       {"offer_ids", Each(offers, &OfferInteractionData::ID)},
                       {"client_ts", Each(offers, &OfferInteractionData::ClientTimestamp)},
                       {"server_ts", Each(offers, &OfferInteractionData::ServerTimestamp)}}) {}

 private:
  static std::vector<std::string> Each(const Offers& offers,
                                       std::string OfferInteractionData::*value) {
    std::vector<std::string> values;
    for (const OfferInteractionData& offer : offers)
      values.push_back(offer.*value);
    return values;
  }
};

struct OfferSeenRequest : OfferInteractionRequest {
  OfferSeenRequest(const ILogin& login, const Offers& offers)
      : OfferInteractionRequest(login, "/bi/productseen/", offers) {}
};

struct OfferClickedRequest : OfferInteractionRequest {
  OfferClickedRequest(const ILogin& login, const Offers& offers)
      : OfferInteractionRequest(login, "/bi/productclicked/", offers) {}
};

// Sends three values for each visit: the place, the device's time and the server's time.
class VisitedPlaceAnalyticsRequest : public ApiGetRequest {
 public:
  using Visits = Ostrel::Analytics::AnalyticsScreens::Visits;

  VisitedPlaceAnalyticsRequest(const ILogin& login, const Visits& visits)
      : ApiGetRequest(login, "/bi/visitedplaces/", {{"places", Values(visits)}}) {}

 private:
  static std::vector<std::string> Values(const Visits& visits) {
    std::vector<std::string> values;
    for (const auto& visit : visits) {
      values.insert(values.end(),
                    {visit.Type, std::to_string(visit.ClientTs), std::to_string(visit.ServerTs)});
    }
    return values;
  }
};

struct ChangeSettingRequest : ApiGetRequest {
  ChangeSettingRequest(const ILogin& login, std::string_view name, bool isOn)
      : ApiGetRequest(login, "/bi/changesetting/", {{"settings_name", name}, {"value", isOn}}) {}
};

// Sends the id by which the attribution service knows this installation.
struct BiSendAppsFlyerIdRequest : ApiGetRequest {
  BiSendAppsFlyerIdRequest(const ILogin& login, std::string_view id)
      : ApiGetRequest(login, "/bi/sendappsflyerid/", {{"appsflyer_id", id}}) {}
};

}  // namespace Brannick::Net
