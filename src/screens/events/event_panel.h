#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "model/events/events.h"
#include "screens/events/event_layouts.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/animations/counter_animation.h"

namespace Brannick::Model {
class QuestMilestone;
}

namespace Brannick::Ui {

class BumpBehaviour;
class EventOffersSectionBehaviour;

using Milestones = std::vector<std::shared_ptr<Model::QuestMilestone>>;

namespace EventProgressBarUtils {

// Returns the score at which a track's progress bar begins. This is the score of the last milestone
// that the player has reached and claimed, not counting the final milestone. If the player has
// exactly this score, the bar begins one point earlier, so that it isn't empty.
uint32_t LastMilestoneCollectedPoints(uint64_t score, const Milestones& milestones);

}  // namespace EventProgressBarUtils

// The base class of all event screens.
class EventPanel : public PanelBehaviour {
 public:
  void OnSystemBackButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit EventPanel(Brannick::PanelType type) : PanelBehaviour(type) {}

  void CustomAwake() override;

  // Shows the event with its layouts, and remembers that the player has seen it.
  void ShowEvent(EventPointer event);
  void LoadLayouts();
  // Null if the screen was opened without an event.
  const EventPointer& PlayerEvent() const { return _playerEvent; }
  void SetPlayerEvent(EventPointer event) { _playerEvent = std::move(event); }
  // Makes this the current event, to which battles and the pictures of event items belong.
  void PlayEvent() const;
  // Null if the event is of another kind.
  template <class Kind>
  std::shared_ptr<Kind> DataAs() const {
    return Model::DataOf<Kind>(_playerEvent);
  }
  // Returns whether the event is running. If not, it shows a message and closes the screen.
  bool CheckIsActive();
  // While this is true, the back button doesn't close the screen.
  virtual bool IsBusy() const { return false; }

  // Returns how much the player has of the currency that he pays with on this screen.
  virtual uint32_t TotalCurrency() { return 0; }
  virtual void OnInventoryUpdated() {
    if (UpdateCurrencyOnDataUpdate) UpdateCurrency(true, false);
  }
  virtual void UpdateButton(uint32_t /*currency*/) {}
  virtual void UpdateLabel(uint32_t currency, bool bump);
  void UpdateCurrency(bool animate, bool bump) { UpdateCurrency(TotalCurrency(), animate, bump); }
  void UpdateCurrency(uint32_t currency, bool animate, bool bump);
  // Null if the screen has no such label.
  Platform::Label* CurrencyLabel() const;

  // Waits until the event's layouts are loaded, but only for a few seconds.
  Platform::Routine WaitForLayouts() const;
  // Called before the loaded layouts are filled.
  virtual void OnHeaderLoaded(EventHeader& /*header*/) {}
  virtual void OnBackgroundLoaded(EventBackground& /*background*/) {}
  // Moves the description to the side if there are offers next to it.
  static void AlignDescription(EventHeader& header, bool hasOffers);

  bool UpdateCurrencyOnDataUpdate = true;

 private:
  Platform::Handle<EventHeaderBundleLoader> _headerLoader;
  Platform::Handle<EventBackgroundBundleLoader> _backgroundLoader;
  Platform::Handle<Platform::Label> _currencyLabel;
  Platform::Handle<BumpBehaviour> _bumpCurrencyBehaviour;

  // Set at run time, not by layouts.
  EventPointer _playerEvent;
  CounterAnimation _counterAnimation;
};

}  // namespace Brannick::Ui
