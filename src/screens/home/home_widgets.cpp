#include "screens/home/home_widgets.h"

#include <algorithm>

#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/home/campaign.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/screen/condition_provider.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BeginnerPackHomeBannerBehaviour, OfferInstanceHomeBadge,
                           IdleRewardsSwitch, ShadowBehaviour>
    registered;

}  // namespace

void BeginnerPackHomeBannerBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  services->DataRoot()->PlayerOffersCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Refresh(); }});
}

void BeginnerPackHomeBannerBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (ServiceLocator()) Refresh();
}

void BeginnerPackHomeBannerBehaviour::Refresh() {
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  const Tables::GameSettings& settings = data.GameSettings();
  const bool isShown = settings.BeginnerOffer() > 1 &&
                       data.PlayerOffersCache().IsOfferTypeActive(Tables::OfferType::Beginner,
                                                                  services.ProjectedServerTime());
  if (isShown && services.AssetsLoader() && settings.BeginnerOfferIcon() > 0) {
    _icon->LoadAssetAsync(*services.AssetsLoader(),
                          static_cast<uint64_t>(settings.BeginnerOfferIcon()));
  }
  Object().SetActive(isShown);
}

void BeginnerPackHomeBannerBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon));
}

void OfferInstanceHomeBadge::CustomStart() {
  SceneObject::CustomStart();
  const auto* const services = ServiceLocator();
  if (!services || !services->BadgeActions()) return;
  _badge->Setup(CollectBadge::Config{
      .Events = services->BadgeActions()->HomeBadgeOfferEvents(),
      .DoneDelegate = {this, [this] { return _shouldShowBadge && _shouldShowBadge->Condition(); }},
      .ExclamationDelegate = {this, [this] {
                                const auto offer = FindOffer();
                                return offer &&
                                       std::ranges::count(Services().SeenBadges()->SeenHomeOffers(),
                                                          offer->Data().Id()) == 0;
                              }}});
}

std::shared_ptr<Model::OfferInstance> OfferInstanceHomeBadge::FindOffer() const {
  const auto& services = Services();
  const auto offers = services.DataRoot()->PlayerOffersCache().GetOffers(
      _offerType, services.ProjectedServerTime());
  const auto offer =
      std::ranges::find_if(offers, [](const auto& each) { return each->CanBeBought(); });
  return offer == offers.end() ? nullptr : *offer;
}

void OfferInstanceHomeBadge::OnClick() {
  if (auto offer = FindOffer()) Open(OfferInstancePopupConfig{.OfferInstance = std::move(offer)});
}

void OfferInstanceHomeBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_offerType, _badge));
  fields.Optional(FIELDS(_shouldShowBadge));
  fields.Press("OnClick", &OfferInstanceHomeBadge::OnClick);
}

void IdleRewardsSwitch::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<Tables::GameSettings>(*this, &IdleRewardsSwitch::Refresh, true);
}

void IdleRewardsSwitch::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (ServiceLocator()) Refresh();
}

void IdleRewardsSwitch::Refresh() {
  _switch->SetState(int{Services().DataRoot()->GameSettings().IdleRewardsPosition()});
}

void IdleRewardsSwitch::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
}

void ShadowBehaviour::OnUpdate() {
  if (!_shouldUpdate || !_heroTransform) return;
  const Platform::Vector3 way = _heroTransform->Position() - Transform().Position();
  const float distance = way.X * way.X + way.Y * way.Y + way.Z * way.Z;
  const float nearest = _minDistance * _minDistance;
  const float farthest = _maxDistance * _maxDistance;
  const float part = std::clamp(1 - (distance - nearest) / (farthest - nearest), 0.0F, 1.0F);
  Transform().SetLocalScale({part, part, 1});
  Platform::Color color = _image->Color();
  color.A = part;
  _image->SetColor(color);
  _shouldUpdate = distance > nearest;
}

void ShadowBehaviour::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_heroTransform, _minDistance, _maxDistance, _shouldUpdate));
  fields.SameObject(FIELDS(_image));
}

}  // namespace Brannick::Ui
