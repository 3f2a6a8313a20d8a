#pragma once

#include <string_view>
#include <vector>

#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/toolkit/assets/bundle_loader.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/tabs_extension.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

class TemplateSpawnerHelper;

// Shows an offer on the card layout that the server has chosen for it.
class OfferInstanceBundleLoader : public BundleLoader<OfferPointer, OfferBehaviour> {
 protected:
  uint64_t GetFileId(const OfferPointer& offer) override;
  void SetupBundle(const OfferPointer& offer, OfferBehaviour& card) override;
};

class OfferInstanceGridCollectionSlot : public BasicGridCollectionSlot<Model::OfferInstance> {
 public:
  OfferInstanceBundleLoader* BundleLoader() const { return _offerInstanceBundleLoader.Get(); }
  // Null until the card has loaded.
  OfferBehaviour* Card() const;
  // Resizes the slot to fit its card.
  void FitToContent();
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<OfferInstanceBundleLoader> _offerInstanceBundleLoader;
  Platform::Handle<Platform::RectTransform> _rect;
};

using OfferSlots = std::vector<Platform::Handle<OfferInstanceGridCollectionSlot>>;
using OfferInstanceGridCollection = ShortCollectionOf<OfferInstanceGridCollectionSlot>;
using OfferInstanceTabsGridCollectionExtension = TabsGridCollectionExtension<Model::OfferInstance>;

// Returns the slots that a list of offers has just created.
OfferSlots SpawnedOfferSlots(const TemplateSpawnerHelper* spawner);

// Raises an event when all offers of a list have their cards. Doesn't wait for cards that can't be
// loaded or take very long.
class OffersSectionInitializationGuard : public GridCollectionExtension<Model::OfferInstance> {
 public:
  using Cards = std::vector<OfferBehaviour*>;

  const OfferSlots& OfferGridCollectionSlots() const { return _offerGridCollectionSlots; }
  // Returns the cards that have loaded so far.
  Cards OfferBehaviours() const;
  // Called when the list has created its slots. Starts to wait for their cards.
  void OnAllOffersSpawned(TemplateSpawnerHelper* spawner);
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<OfferSlots>> AllOffersSpawnedEvent;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<Cards>>
      AllOfferBehavioursInitializedEvent;

 protected:
  void InitializeInternal() override;
  void CustomOnEnable() override;

 private:
  void ResetExtension(const Items&);
  bool IsAnyLoading() const;
  void StartWaiting();
  Platform::Routine WaitForCards();

  // Set at run time, not by layouts.
  OfferSlots _offerGridCollectionSlots;
  bool _areAllInitialized = false;
  Platform::RoutineHandle _waiting;
};

}  // namespace Brannick::Ui
