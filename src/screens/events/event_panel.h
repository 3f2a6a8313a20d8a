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

// Where the bar of a track begins: at the last step that is reached and claimed. Who has exactly
// its points sees that there is some of the bar, and the last step of all never begins one.
uint32_t LastMilestoneCollectedPoints(uint64_t score, const Milestones& milestones);

}  // namespace EventProgressBarUtils

// What the screens of all events have in common.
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
  // Null when the screen was opened with nothing.
  const EventPointer& PlayerEvent() const { return _playerEvent; }
  void SetPlayerEvent(EventPointer event) { _playerEvent = std::move(event); }
  // Battles, and pictures of the event's items, are of this one from now on.
  void PlayEvent() const;
  // The event's own data; null for another kind of event.
  template <class Kind>
  std::shared_ptr<Kind> DataAs() const {
    return Model::DataOf<Kind>(_playerEvent);
  }
  // When the event is over, the player reads it and the screen closes.
  bool CheckIsActive();
  // Something moves or is waited for: nobody leaves the screen meanwhile.
  virtual bool IsBusy() const { return false; }

  // What the player pays with here.
  virtual uint32_t TotalCurrency() { return 0; }
  virtual void OnInventoryUpdated() {
    if (UpdateCurrencyOnDataUpdate) UpdateCurrency(true, false);
  }
  virtual void UpdateButton(uint32_t /*currency*/) {}
  virtual void UpdateLabel(uint32_t currency, bool bump);
  void UpdateCurrency(bool animate, bool bump) { UpdateCurrency(TotalCurrency(), animate, bump); }
  void UpdateCurrency(uint32_t currency, bool animate, bool bump);
  // Null on screens without one.
  Platform::Label* CurrencyLabel() const;

  // Until the event's own layouts are there, but not for long.
  Platform::Routine WaitForLayouts() const;
  // Before they are filled.
  virtual void OnHeaderLoaded(EventHeader& /*header*/) {}
  virtual void OnBackgroundLoaded(EventBackground& /*background*/) {}
  // A description makes room for the offers at its side.
  static void AlignDescription(EventHeader& header, bool hasOffers);

  bool UpdateCurrencyOnDataUpdate = true;

 private:
  Platform::Handle<EventHeaderBundleLoader> _headerLoader;
  Platform::Handle<EventBackgroundBundleLoader> _backgroundLoader;
  Platform::Handle<Platform::Label> _currencyLabel;
  Platform::Handle<BumpBehaviour> _bumpCurrencyBehaviour;

  // At run time.
  EventPointer _playerEvent;
  CounterAnimation _counterAnimation;
};

}  // namespace Brannick::Ui
