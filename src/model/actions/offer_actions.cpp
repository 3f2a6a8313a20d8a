#include "model/actions/offer_actions.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/services/device/notification_manager.h"
#include "model/offers/offers.h"
#include "net/requests/event_requests.h"
#include "net/requests/progress_requests.h"
#include "services/log/glog.h"

namespace Brannick::Model {

void PlayerOffersActions::UpdateOffers(Base::Callback<void()> onUpdated) const {
  Send(std::make_shared<Net::GetOffersRequest>(LoginManager()),
       [onUpdated = std::move(onUpdated)](const auto&) { onUpdated(); });
}

void PlayerOffersActions::ClaimFreeOffer(
    const OfferInstance& offer,
    Base::Callback<void(const Data::DataUpdatedEventArgs&)> onClaimed) const {
  const uint32_t templateId = offer.Template()->Data().Id();
  if (!offer.IsFree()) {
    return GLog::Warning(
        Base::Format("Tried to claim purchasable offer as free, ID: {0}", templateId));
  }
  if (!offer.CanBeBought()) {
    return GLog::Warning(
        Base::Format("Tried to exceed buy limit for a free offer, ID: {0}", templateId));
  }
  Send(std::make_shared<Net::ClaimFreeOfferRequest>(LoginManager(), offer.Data().Id()),
       [onClaimed = std::move(onClaimed)](const FlatBuffersNetworkResponse& answer) {
         onClaimed(Data::DataUpdatedEventArgs(answer.Notifications()));
       });
}

PlayerGamePasses::PlayerGamePasses(ServiceLocator& services) : _services(services) {
  services.DataRoot()->PlayerOffersCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &PlayerGamePasses::OnOffersChanged});
}

// The records themselves tell: what the player sees of his offers leaves out expired ones.
bool PlayerGamePasses::GetGamePassStatus(Tables::MilestoneType type) const {
  if (!_offersLoaded) return false;
  bool hasPass = false;
  for (const auto& [id, offer] : _services.DataRoot()->PlayerOffersCache().Data()) {
    const auto offerTemplate = offer->Template();
    const Tables::StaticOfferEntity& row = offerTemplate->Data();
    if (row.Type() != Tables::OfferType::GamePass || row.PremiumMilestone() != type) continue;
    hasPass = true;
    if (offer->Data().Count() != 0 &&
        _services.ProjectedServerTime()->Now() < static_cast<double>(offer->Data().ExpireTs())) {
      return true;
    }
  }
  if (!hasPass && type == Tables::MilestoneType::QuestPass) {
    GLog::Warning("Game pass offer not found!");
  }
  return !hasPass;
}

std::optional<int64_t> PlayerGamePasses::GetGamePassEndTs(Tables::MilestoneType type) const {
  const auto offer = _services.DataRoot()->PlayerOffersCache().TryGetGamePassOffer(
      type, _services.ProjectedServerTime());
  return offer && offer->HasExpireTs() ? std::optional(offer->Data().ExpireTs()) : std::nullopt;
}

void PlayerIdle::PreviewIdleRewards(Base::Callback<void()> onAnswered) const {
  Send(std::make_shared<Net::IdleRewardsPreviewRequest>(LoginManager()),
       [onAnswered = std::move(onAnswered)](const auto&) { onAnswered(); });
}

void PlayerIdle::ClaimIdleRewards(Base::Callback<void()> onAnswered) const {
  const auto finish = [this, onAnswered = std::move(onAnswered)](const auto&) {
    _services.NotificationManager()->Reschedule("idle_rewards");
    onAnswered();
  };
  Send(std::make_shared<Net::IdleRewardsClaimRequest>(LoginManager()), {this, finish});
}

}  // namespace Brannick::Model
