#pragma once

#include <vector>

#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_slots.h"

namespace Brannick::Ui {

class ScrollRectEx;

// Tells the server which offers the player has seen: those whose whole card is in view a while
// after the screen has opened, and after each drag.
class OffersSeenTracker : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  bool IsInView() const;
  Platform::Routine MarkLater();
  void MarkSeenOffers() const;

  Platform::Handle<PanelBehaviour> _panel;
  MainScreenType _mainScreenTab = MainScreenType::Unknown;  // for a panel that is the main screen
  Platform::Handle<Platform::RectTransform> _viewport;
  Platform::Handle<ScrollRectEx> _scroll;
  float _timeToWaitBeforeMarkingAsSeen = 0;  // seconds; 0 marks nothing
  std::vector<Platform::Handle<OffersSectionInitializationGuard>> _sectionsToTrack;

  // At run time.
  Platform::RoutineHandle _marking;
  bool _wasEventScheduledForCurrentScrollPosition = false;  // and came to its end in view
};

}  // namespace Brannick::Ui
