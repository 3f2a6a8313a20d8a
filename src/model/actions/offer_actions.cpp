/*
 * Sends the requests for offers and idle rewards, and works out from the cached offers whether a
 * game pass is in force. The pass status relies on the first update of the offers cache: before
 * it, a pass that isn't offered can't be told from one that hasn't arrived yet.
 */
#include "model/actions/offer_actions.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "framework/services/device/notification_manager.h"
#include "model/offers/offers.h"
#include "net/requests/event_requests.h"
#include "net/requests/progress_requests.h"
#include "services/log/glog.h"

namespace Brannick::Model {

void PlayerOffersActions::UpdateOffers(Base::Callback<void()> onUpdated) const {
  Send<Net::GetOffersRequest>().Finally(std::move(onUpdated));
}

// If a local check fails, only a warning is logged and neither callback runs. The warnings name
// the template's id, while the request carries the id of the offer itself.
void PlayerOffersActions::ClaimFreeOffer(
    const OfferInstance& offer, Base::Callback<void(const Data::DataUpdatedEventArgs&)> onClaimed,
    Base::Callback<void()> onRefused) const {
  const uint32_t templateId = offer.Template()->Data().Id();
  if (!offer.IsFree()) {
    return GLog::Warning(
        Base::Format("Tried to claim purchasable offer as free, ID: {0}", templateId));
  }
  if (!offer.CanBeBought()) {
    return GLog::Warning(
        Base::Format("Tried to exceed buy limit for a free offer, ID: {0}", templateId));
  }
  Send<Net::ClaimFreeOfferRequest>(offer.Data().Id())
      .Then([onClaimed = std::move(onClaimed)](const FlatBuffersNetworkResponse& answer) {
        onClaimed(Data::DataUpdatedEventArgs(answer.Notifications()));
      })
      .Else(std::move(onRefused));
}

PlayerGamePasses::PlayerGamePasses(ServiceLocator& services) : _services(services) {
  // One notification is enough, since the flag is never reset.
  services.DataRoot()->PlayerOffersCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &PlayerGamePasses::OnOffersChanged});
}

std::shared_ptr<OfferInstance> PlayerGamePasses::PassOf(Tables::MilestoneType type) const {
  return _services.DataRoot()->PlayerOffersCache().TryGetGamePassOffer(
      type, _services.ProjectedServerTime());
}

bool PlayerGamePasses::GetGamePassStatus(Tables::MilestoneType type) const {
  if (!_offersLoaded) return false;
  if (const auto pass = PassOf(type)) {
    // With a count of 1 and an ExpireTs of 5000, the status is true at 4999.5 and false from 5000
    // on.
    return pass->Data().Count() != 0 &&
           _services.ProjectedServerTime()->Now() < static_cast<double>(pass->Data().ExpireTs());
  }
  if (type == Tables::MilestoneType::QuestPass) GLog::Warning("Game pass offer not found!");
  return true;
}

std::optional<int64_t> PlayerGamePasses::GetGamePassEndTs(Tables::MilestoneType type) const {
  const auto pass = PassOf(type);
  // A missing pass and a pass without an end give the same result, so callers can't tell them
  // apart here.
  if (!pass || !pass->HasExpireTs()) return std::nullopt;
  return pass->Data().ExpireTs();
}

Sent PlayerIdle::PreviewIdleRewards() const {
  return Send<Net::IdleRewardsPreviewRequest>();
}

Sent PlayerIdle::ClaimIdleRewards() const {
  return Send<Net::IdleRewardsClaimRequest>().Finally([this] {
    // The manager may be null. The rewards are claimed all the same, and just the rescheduling is
    // skipped.
    if (auto* const notifications = _services.NotificationManager()) {
      notifications->Reschedule("idle_rewards");
    }
  });
}

}  // namespace Brannick::Model
