#pragma once

#include <memory>

#include "app/contract/scene_object.h"
#include "data/tables/static/enumerations.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class OfferInstance;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Graphic;
class Transform;
}  // namespace Platform

// Small parts of the home tab, each of which follows one thing.
namespace Brannick::Ui {

class CollectBadge;
class ConditionProvider;
class MultiSwitch;

// Hides its object unless beginners can buy their offer.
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

// Leads to the first offer of a type that can be bought. A badge tells of one that the player
// hasn't looked at yet.
class OfferInstanceHomeBadge : public SceneObject {
 public:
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

// Where the idle chest stands.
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

// A hero's shadow on the ground grows and darkens while he comes down.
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

}  // namespace Brannick::Ui
