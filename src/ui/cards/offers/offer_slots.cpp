#include "ui/cards/offers/offer_slots.h"

#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OfferInstanceBundleLoader, OfferInstanceGridCollectionSlot,
                           OffersSectionInitializationGuard>
    registered;
const Platform::Registered<OfferInstanceGridCollection> offers("OfferInstanceGridCollection");
const Platform::Registered<OfferInstanceTabsGridCollectionExtension> tabs(
    "OfferInstanceTabsGridCollectionExtension");

constexpr double kLongestWait = 5;  // in seconds; slower cards appear later than the others
constexpr double kWaitStep = 0.05;

}  // namespace

uint64_t OfferInstanceBundleLoader::GetFileId(const OfferPointer& offer) {
  return offer->Template()->Data().Image();
}

void OfferInstanceBundleLoader::SetupBundle(const OfferPointer& offer, OfferBehaviour& card) {
  card.Setup(offer);
}

OfferBehaviour* OfferInstanceGridCollectionSlot::Card() const {
  return _offerInstanceBundleLoader ? _offerInstanceBundleLoader->ItemInstance() : nullptr;
}

void OfferInstanceGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  _offerInstanceBundleLoader->LoadBundleAsync(item);
}

void OfferInstanceGridCollectionSlot::FitToContent() {
  const OfferBehaviour* const card = Card();
  if (!_rect || !card) return;
  auto* const rectangle = card->Object().Transform().AsRectangle();
  if (!rectangle) return;
  _rect->SetSize(rectangle->Size());
  rectangle->SetAnchoredPosition({0, 0});
}

void OfferInstanceGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_offerInstanceBundleLoader));
  fields.Optional(FIELDS(_rect));
  fields.Call("FitToContent", &OfferInstanceGridCollectionSlot::FitToContent,
              _offerInstanceBundleLoader, "_onBundleLoaded");
}

OfferSlots SpawnedOfferSlots(const TemplateSpawnerHelper* spawner) {
  OfferSlots slots;
  if (!spawner) return slots;
  for (const auto& spawned : spawner->Spawner().GetAllSpawnedObjects()) {
    if (!spawned) continue;
    if (auto* const slot = spawned->Get<OfferInstanceGridCollectionSlot>())
      slots.emplace_back(slot);
  }
  return slots;
}

void OffersSectionInitializationGuard::InitializeInternal() {
  ResetExtension({});
  ItemsCollection().BeforeSetupEvent.Add({this, &OffersSectionInitializationGuard::ResetExtension});
  auto* const spawner = ItemsCollection().Object().GetInChildren<TemplateSpawnerHelper>(true);
  if (!spawner) return;
  spawner->OnAllSpawnedEvent.Add({this, &OffersSectionInitializationGuard::OnAllOffersSpawned});
}

void OffersSectionInitializationGuard::ResetExtension(const Items&) {
  _waiting.Stop();
  _offerGridCollectionSlots.clear();
  _areAllInitialized = false;
}

OffersSectionInitializationGuard::Cards OffersSectionInitializationGuard::OfferBehaviours() const {
  Cards cards;
  for (const auto& slot : _offerGridCollectionSlots) {
    if (auto* const card = slot ? slot->Card() : nullptr) cards.push_back(card);
  }
  return cards;
}

void OffersSectionInitializationGuard::OnAllOffersSpawned(TemplateSpawnerHelper* spawner) {
  OfferSlots slots = SpawnedOfferSlots(spawner);
  if (slots.empty()) return;
  _offerGridCollectionSlots = std::move(slots);
  AllOffersSpawnedEvent.Invoke(
      Ostrel::Core::GenericEventArgs<OfferSlots>(_offerGridCollectionSlots));
  StartWaiting();
}

// Continues to wait if the list was disabled while cards were loading.
void OffersSectionInitializationGuard::CustomOnEnable() {
  GridCollectionExtension::CustomOnEnable();
  if (!_offerGridCollectionSlots.empty() && !_areAllInitialized) StartWaiting();
}

void OffersSectionInitializationGuard::StartWaiting() {
  _waiting.Stop();
  _waiting = StartRoutine(WaitForCards());
}

bool OffersSectionInitializationGuard::IsAnyLoading() const {
  return std::ranges::any_of(_offerGridCollectionSlots, [](const auto& slot) {
    return slot && slot->BundleLoader() && slot->BundleLoader()->IsLoading();
  });
}

Platform::Routine OffersSectionInitializationGuard::WaitForCards() {
  for (double waited = 0; waited < kLongestWait && IsAnyLoading(); waited += kWaitStep)
    co_await Platform::WaitRealSeconds(kWaitStep);
  _areAllInitialized = true;
  AllOfferBehavioursInitializedEvent.Invoke(
      Ostrel::Core::GenericEventArgs<Cards>(OfferBehaviours()));
}

void OffersSectionInitializationGuard::Describe(Platform::Fields& fields) {
  GridCollectionExtension::Describe(fields);
  fields.Call("OnAllOffersSpawned", &OffersSectionInitializationGuard::OnAllOffersSpawned);
}

}  // namespace Brannick::Ui
