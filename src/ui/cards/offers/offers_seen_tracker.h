#pragma once

#include <vector>

#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_slots.h"

namespace Brannick::Ui {

class ScrollRectEx;

// Reports to the server which offers the player has seen. An offer counts if its whole card is
// visible for a while after the screen has opened or the player has scrolled.
class OffersSeenTracker : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  bool IsInView() const;
  Platform::Routine MarkLater();
  void MarkSeenOffers() const;

  Platform::Handle<PanelBehaviour> _panel;
  MainScreenType _mainScreenTab = MainScreenType::Unknown;  // the offers' tab in the main screen
  Platform::Handle<Platform::RectTransform> _viewport;
  Platform::Handle<ScrollRectEx> _scroll;
  float _timeToWaitBeforeMarkingAsSeen = 0;  // in seconds; if 0, nothing is reported
  std::vector<Platform::Handle<OffersSectionInitializationGuard>> _sectionsToTrack;

  // Set at run time, not by layouts.
  bool _wasWheelTurned = false;  // counts as a drag
  Platform::RoutineHandle _marking;
  // Whether the visible offers have been reported since the player last scrolled.
  bool _wasEventScheduledForCurrentScrollPosition = false;
};

}  // namespace Brannick::Ui
