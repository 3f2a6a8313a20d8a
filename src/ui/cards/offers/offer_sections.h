#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "data/tables/static/offers.h"
#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_slots.h"

namespace Platform {
class RectTransform;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Brannick::Data {
class DataUpdatedEventArgs;
}
namespace Brannick::Model {
class OfferSectionData;
class PlayerEvent;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class GenericTimerBehaviour;
class OffersSectionAnimationHelper;

// Selects the offers that a part of a screen shows. Updates them when the player's offers change,
// and when the first one expires.
class OffersSectionBehaviour : public SceneObject {
 public:
  using Offers = std::vector<OfferPointer>;

  // Starts to follow changes of the player's offers.
  void Initialize();
  void Setup() { Setup(GetOffers()); }
  virtual void Setup(Offers offers);
  void Cleanup();
  // Called when an offer expires.
  void UpdateData();

  const Offers& CurrentOffers() const { return _currentOffers; }
  // Whether there is something to buy. Also correct while the section is disabled.
  bool IsSectionActive();
  OfferInstanceGridCollection& Grid() const { return *_grid; }
  // While this is off, the section doesn't change, even if its offers do.
  bool AutoUpdate() const { return _autoUpdate; }
  void SetAutoUpdate(bool follows) { _autoUpdate = follows; }

  void Describe(Platform::Fields& fields) override;

 protected:
  // Whether to call `Initialize` on awake. If not, the first setup does it.
  virtual bool AutoInit() const { return true; }
  // The maximum number of offers, or 0 for no limit.
  virtual int32_t Limit() const { return _limit; }
  virtual Offers GetOffers() { return {}; }
  virtual bool UpdateSectionActiveStatus(const Offers& offers);
  // Whether there is something to buy among the offers that are shown now.
  bool IsShownActive() const { return _isSectionActive; }

  void CustomAwake() override;
  void CustomOnEnable() override;

  int32_t _limit = 0;

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);
  void ScheduleUpdateAtFirstExpiry();

  Platform::Handle<OfferInstanceGridCollection> _grid;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MultiSwitch> _sectionActiveSwitch;

  // Set at run time, not by layouts.
  Offers _currentOffers;
  bool _isSectionActive = false;
  bool _autoUpdate = true;
  bool _initialized = false;
  bool _isWaitingForResponse = false;
  Platform::RoutineHandle _refresh;
};

// Shows the offers of some types.
class TypeBasedOffersSectionBehaviour : public OffersSectionBehaviour {
 public:
  enum class ChainHandlingMode : int32_t { SkipAll, ShowFirst, ShowAll };
  friend constexpr auto EnumNames(ChainHandlingMode) {
    using enum ChainHandlingMode;
    return std::to_array<Base::EnumEntry>(
        {{SkipAll, "SkipAll"}, {ShowFirst, "ShowFirst"}, {ShowAll, "ShowAll"}});
  }

  using OffersSectionBehaviour::Setup;
  void Describe(Platform::Fields& fields) override;

 protected:
  Offers GetOffers() override;
  bool UpdateSectionActiveStatus(const Offers& offers) override;

 private:
  ChainHandlingMode _chainHandlingMode = ChainHandlingMode::SkipAll;
  std::vector<Tables::OfferType> _types;
};

// Shows a chain of offers.
class ChainedOffersSectionBehaviour : public OffersSectionBehaviour {
 public:
  using OffersSectionBehaviour::Setup;
  void Setup(const Model::OfferSectionData& section);
  void Setup(Offers offers) override;
  void OnAllOffersSpawned(TemplateSpawnerHelper* spawner);

  const OfferSlots& SpawnedOffers() const { return _spawnedOffers; }
  // Null if the chain has no animations.
  OffersSectionAnimationHelper* AnimationHelper() const;
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<OfferSlots>> AllOffersSpawnedEvent;

 protected:
  bool AutoInit() const override { return _autoInit; }
  Offers GetOffers() override;
  bool UpdateSectionActiveStatus(const Offers& offers) override;

 private:
  void SetupGraphics(const Model::OfferSectionData& section) const;

  Platform::Handle<OffersSectionAnimationHelper> _animationHelper;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _finalImage;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _headerImage;
  bool _autoInit = false;
  uint32_t _chainId = 0;

  // Set at run time, not by layouts.
  OfferSlots _spawnedOffers;
};

// A long chain that only shows its important offers until the player expands it.
class ExpandableChainedOffersSectionBehaviour : public ChainedOffersSectionBehaviour {
 public:
  using ChainedOffersSectionBehaviour::Setup;
  void Setup(Offers offers) override;
  void ExpandOffers();
  void RebuildLayout();
  void Describe(Platform::Fields& fields) override;

 protected:
  int32_t Limit() const override { return _expanded ? _expandedLimit : _limit; }

 private:
  int32_t _offerPriorityThreshold = 0;  // offers up to this priority are hidden while collapsed
  int32_t _expandedLimit = 0;
  Platform::Handle<MultiSwitch> _expandedSwitch;
  Platform::Handle<Platform::RectTransform> _offersLayout;

  // Set at run time, not by layouts.
  bool _expanded = false;
};

// Shows the offers of an event.
class EventOffersSectionBehaviour : public OffersSectionBehaviour {
 public:
  using OffersSectionBehaviour::Setup;
  void Setup(std::shared_ptr<Model::PlayerEvent> playerEvent, bool isCompact);
  bool HasOffers() { return !GetOffers().empty(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool AutoInit() const override { return false; }
  int32_t Limit() const override { return _compact ? _compactLimit : _limit; }
  Offers GetOffers() override;

 private:
  int32_t _compactLimit = 1;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::PlayerEvent> _playerEvent;
  bool _compact = false;
};

// Requests the player's offers from the server each time its screen opens.
class UpdateOffersOnPanelOpenedBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<PanelBehaviour> _panel;
};

}  // namespace Brannick::Ui
