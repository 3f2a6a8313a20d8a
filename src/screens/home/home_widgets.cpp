// Small components of the home tab that don't depend on each other.

#include <algorithm>
#include <memory>

#include "app/contract/scene_object.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/offers.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "screens/home/campaign.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/screen/condition_provider.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Hides its object unless the beginner offer is active.
class BeginnerPackHomeBannerBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Refresh();

  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
};

// A button that opens the first available offer of one type. It may have a badge.
class OfferInstanceHomeBadge : public SceneObject {
 public:
  // Whether the player hasn't seen the offer yet.
  bool IsOfferNew() const;
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  std::shared_ptr<Model::OfferInstance> FindOffer() const;

  Tables::OfferType _offerType{};
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<ConditionProvider> _shouldShowBadge;
};

// Shows the badge of an OfferInstanceHomeBadge if its offer is new.
class HomeOfferNewConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override { return _button->IsOfferNew(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<OfferInstanceHomeBadge> _button;
};

// Shows the idle chest in the position that the server's settings ask for.
class IdleRewardsSwitch : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Refresh();

  Platform::Handle<MultiSwitch> _switch;
};

// The shadow of a hero, which grows and darkens while he comes down.
class ShadowBehaviour : public ExtendedBehaviour {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Transform> _heroTransform;
  Platform::Handle<Platform::Graphic> _image;
  float _minDistance = 0;
  float _maxDistance = 100;
  bool _shouldUpdate = true;
};

const Platform::Registered<BeginnerPackHomeBannerBehaviour, OfferInstanceHomeBadge,
                           HomeOfferNewConditionProvider, IdleRewardsSwitch, ShadowBehaviour>
    registered;

}  // namespace

void BeginnerPackHomeBannerBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->PlayerOffersCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Refresh(); }});
}

void BeginnerPackHomeBannerBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void BeginnerPackHomeBannerBehaviour::Refresh() {
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  const Tables::GameSettings& settings = data.GameSettings();
  const bool isShown = settings.BeginnerOffer() > 1 &&
                       data.PlayerOffersCache().IsOfferTypeActive(Tables::OfferType::Beginner,
                                                                  services.ProjectedServerTime());
  if (isShown && settings.BeginnerOfferIcon() > 0) {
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
  if (!_badge || !_shouldShowBadge) return;
  _badge->Setup(CollectBadge::Config{
      .Events = Services().BadgeActions()->HomeBadgeOfferEvents(),
      .DoneDelegate = {this, [this] { return _shouldShowBadge->Condition(); }}});
}

std::shared_ptr<Model::OfferInstance> OfferInstanceHomeBadge::FindOffer() const {
  const auto& services = Services();
  const auto offers = services.DataRoot()->PlayerOffersCache().GetOffers(
      _offerType, services.ProjectedServerTime());
  const auto offer =
      std::ranges::find_if(offers, [](const auto& each) { return each->CanBeBought(); });
  return offer == offers.end() ? nullptr : *offer;
}

bool OfferInstanceHomeBadge::IsOfferNew() const {
  const auto offer = FindOffer();
  const auto seen = Services().SeenBadges()->SeenHomeOffers();
  return offer && std::ranges::find(seen, offer->Data().Id()) == seen.end();
}

void OfferInstanceHomeBadge::OnClick() {
  if (auto offer = FindOffer()) Open(OfferInstancePopupConfig{.OfferInstance = std::move(offer)});
}

void OfferInstanceHomeBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_offerType));
  fields.Optional(FIELDS(_badge, _shouldShowBadge));
  fields.Press("OnClick", &OfferInstanceHomeBadge::OnClick);
}

void HomeOfferNewConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields.SameObject(FIELDS(_button));
}

void IdleRewardsSwitch::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<Tables::GameSettings>(*this, &IdleRewardsSwitch::Refresh, true);
}

void IdleRewardsSwitch::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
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
