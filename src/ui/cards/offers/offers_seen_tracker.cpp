#include "ui/cards/offers/offers_seen_tracker.h"

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/rect_transform_extensions.h"
#include "model/offers/offers_data_collector.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OffersSeenTracker> registered;

}  // namespace

bool OffersSeenTracker::IsInView() const {
  if (!_panel || _panel->PanelType() != PanelType::MainScreen) return true;
  return _mainScreenTab != MainScreenType::Unknown && _panel->CurrentTab() == _mainScreenTab;
}

void OffersSeenTracker::CustomAwake() {
  SceneObject::CustomAwake();
  if (_scroll) _scroll->OnWheelTurnedEvent.Add({this, [this] { _wasWheelTurned = true; }});
}

void OffersSeenTracker::OnUpdate() {
  if (!IsInView() || !_scroll) return;
  if (_scroll->IsBeingDragged() || std::exchange(_wasWheelTurned, false)) {
    _wasEventScheduledForCurrentScrollPosition = false;
    return std::exchange(_marking, {}).Stop();
  }
  if (_timeToWaitBeforeMarkingAsSeen <= 0 || _marking.IsRunning()) return;
  if (_wasEventScheduledForCurrentScrollPosition) return;
  _marking = StartRoutine(MarkLater());
}

Platform::Routine OffersSeenTracker::MarkLater() {
  co_await Platform::WaitSeconds(_timeToWaitBeforeMarkingAsSeen);
  if (!IsInView()) co_return;
  _wasEventScheduledForCurrentScrollPosition = true;
  MarkSeenOffers();
}

void OffersSeenTracker::MarkSeenOffers() const {
  auto* const collector = Services().OffersDataCollector();
  if (!collector || !_viewport) return;
  for (const auto& section : _sectionsToTrack) {
    if (!section) continue;
    for (const OfferBehaviour* const card : section->OfferBehaviours()) {
      const auto* const rectangle = card->Object().Transform().AsRectangle();
      if (!card->OfferInstance() || !card->Object().IsActiveInHierarchy() || !rectangle) continue;
      if (Ostrel::Vantic::RectTransformExtensions::Contains(*_viewport, *rectangle)) {
        collector->MarkOfferAsSeen(*card->OfferInstance());
      }
    }
  }
}

void OffersSeenTracker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Above(FIELDS(_panel));
  fields.Optional(FIELDS(_viewport, _scroll, _sectionsToTrack));
  fields(FIELDS(_mainScreenTab, _timeToWaitBeforeMarkingAsSeen));
}

}  // namespace Brannick::Ui
