#pragma once

#include <memory>
#include <vector>

#include "base/callback.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick::Ui {

class ShowLocalizedAlertBehaviour;

// Asks the screen which of the recommended heroes the "select maximum" button should select. The
// screen adds them to `Selected`.
struct AdjustSelectedEventArgs : Ostrel::Core::EventArgs {
  using Slots = std::vector<HeroSlotPointer>;
  AdjustSelectedEventArgs(Slots& selected, const Slots& candidates, const Slots& mainGridSelected)
      : Selected(selected), Candidates(candidates), MainGridSelected(mainGridSelected) {}
  Slots& Selected;
  const Slots& Candidates;
  const Slots& MainGridSelected;
};

// A list of heroes, optionally with a second list of recommended ones.
class DividableHeroesGrid : public SceneObject {
 public:
  using Slots = std::vector<HeroSlotPointer>;
  using Config = GridTypes<HeroSlot>::Config;

  void Setup(const Config& config, Slots mainSlots, std::optional<Slots> secondarySlots = {});
  void ClearSelection();
  void Clear();
  void Refresh();
  void SetSelectedItems(const Slots& slots);
  void OnSelectMaxButtonPressed();
  HeroSlotGridCollection& MainGrid() const { return *_mainGrid; }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<AdjustSelectedEventArgs> AdjustSelectedEvent;
  Base::Event<const HeroSlotPointer&, bool> SelectedSlotChangedEvent;
  Base::Event<const Slots&> MainGridFilteredEvent;

 private:
  using Selection = HeroSlotSelectableGridCollectionExtension;
  using Alert = Platform::Handle<ShowLocalizedAlertBehaviour>;

  void OnSelectedSlotChanged(const HeroSlotPointer& slot, bool isSelected);
  void OnMainGridFiltered(const Slots& slots);
  Slots Propose(const Slots& initiallySelected);
  void AdjustSelectMaxState();
  // Returns the list's extension for selecting several heroes, and adds it if it is missing.
  static Selection& SelectionOf(HeroSlotGridCollection& grid);

  Platform::Handle<HeroSlotGridCollection> _mainGrid;
  Platform::Handle<HeroSlotGridCollection> _secondaryGrid;
  Platform::Handle<MultiSwitch> _isSecondaryGridUsedSwitch;
  Platform::Handle<MultiSwitch> _isSecondaryGridEmptySwitch;
  Platform::Handle<MultiSwitch> _selectMaxState;
  Alert _notEnoughResourcesAlert;
  Alert _maxAlreadySelectedAlert;
  Alert _deselectFromMainGridAlert;

  // Set at run time, not by layouts.
  std::optional<Slots> _originalSecondarySlots;
  Base::Callback<bool(const HeroSlotPointer&, SelectedState)> _canSelectionStateChange;
  Alert _alertToShow;
};

}  // namespace Brannick::Ui
