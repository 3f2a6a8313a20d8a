#include "model/actions/offer_actions.h"

#include <algorithm>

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
  services.DataRoot()->PlayerOffersCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &PlayerGamePasses::OnOffersChanged});
}

// The records themselves tell: what the player sees of his offers leaves out those that he has
// bought. A track whose last pass has ended is open to all, like one that never had any.
std::vector<std::shared_ptr<OfferInstance>> PlayerGamePasses::PassesOf(
    Tables::MilestoneType type) const {
  std::vector<std::shared_ptr<OfferInstance>> passes;
  for (const auto& [id, offer] : _services.DataRoot()->PlayerOffersCache().Data()) {
    const auto offerTemplate = offer->Template();
    const Tables::StaticOfferEntity& row = offerTemplate->Data();
    if (row.Type() == Tables::OfferType::GamePass && row.PremiumMilestone() == type &&
        !offer->IsExpired(_services.ProjectedServerTime())) {
      passes.push_back(offer);
    }
  }
  return passes;
}

bool PlayerGamePasses::IsRunning(const OfferInstance& pass) const {
  return _services.ProjectedServerTime()->Now() < static_cast<double>(pass.Data().ExpireTs());
}

bool PlayerGamePasses::GetGamePassStatus(Tables::MilestoneType type) const {
  if (!_offersLoaded) return false;
  const auto passes = PassesOf(type);
  if (passes.empty() && type == Tables::MilestoneType::QuestPass) {
    GLog::Warning("Game pass offer not found!");
  }
  return passes.empty() || std::ranges::any_of(passes, [this](const auto& pass) {
           return pass->Data().Count() != 0 && IsRunning(*pass);
         });
}

std::optional<int64_t> PlayerGamePasses::GetGamePassEndTs(Tables::MilestoneType type) const {
  std::optional<int64_t> end;
  for (const auto& pass : PassesOf(type)) {
    if (!IsRunning(*pass)) continue;
    if (pass->Data().Count() != 0) return pass->Data().ExpireTs();
    if (!end) end = pass->Data().ExpireTs();
  }
  return end;
}

Sent PlayerIdle::PreviewIdleRewards() const {
  return Send<Net::IdleRewardsPreviewRequest>();
}

Sent PlayerIdle::ClaimIdleRewards() const {
  return Send<Net::IdleRewardsClaimRequest>().Finally([this] {
    if (auto* const notifications = _services.NotificationManager()) {
      notifications->Reschedule("idle_rewards");
    }
  });
}

}  // namespace Brannick::Model
