/*
 * Combines a main list of heroes with an optional second one, and keeps the state of the "select
 * maximum" button in step with both selections. A change in either list reaches
 * `OnSelectedSlotChanged`, which informs the screen and then lets `AdjustSelectMaxState` work out
 * whether a press could add anything. Both that check and the press itself get their answer from
 * `Propose`, which asks the screen through `AdjustSelectedEvent`. `Setup` decides whether the
 * second list takes part: without secondary slots the other methods leave it alone.
 */
#include "ui/cards/heroes/dividable_heroes_grid.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<DividableHeroesGrid> registered;

// Compares pointers: two slots with the same hero are still different.
bool Contains(const DividableHeroesGrid::Slots& slots, const HeroSlotPointer& slot) {
  return std::ranges::find(slots, slot) != slots.end();
}

void Switch(const Platform::Handle<MultiSwitch>& target, bool isOn) {
  if (target) target->SetState(isOn);
}

}  // namespace

DividableHeroesGrid::Selection& DividableHeroesGrid::SelectionOf(HeroSlotGridCollection& grid) {
  if (auto* const drawn = grid.Object().Get<Selection>()) return *drawn;
  // Only an extension added here is switched to multiple selection. One that the object already
  // has keeps its settings.
  Selection& selection = grid.Get<Selection>();
  selection.SetMultipleSelection(true);
  return selection;
}

void DividableHeroesGrid::Setup(const Config& config, Slots mainSlots,
                                std::optional<Slots> secondarySlots) {
  const auto setup = [&](HeroSlotGridCollection& grid, Slots slots) {
    const decltype(Selection::SelectedSlotChangedEvent)::Handler handler(
        this, &DividableHeroesGrid::OnSelectedSlotChanged);
    auto& changed = SelectionOf(grid).SelectedSlotChangedEvent;
    // `Setup` can run again on the same lists. Without the removal, each change would then be
    // reported twice.
    changed.Remove(handler);
    changed.Add(handler);
    grid.Setup(config, std::move(slots));
  };
  const decltype(_mainGrid->AfterApplyItemsFilterEvent)::Handler filtered(
      this, &DividableHeroesGrid::OnMainGridFiltered);
  _mainGrid->AfterApplyItemsFilterEvent.Remove(filtered);
  _mainGrid->AfterApplyItemsFilterEvent.Add(filtered);
  // Stored before the lists are filled: a selection change during that would run `Propose`, which
  // reads both members.
  _canSelectionStateChange = config.ItemSlotConfig->CanSelectionStateChange;
  _originalSecondarySlots = std::move(secondarySlots);
  setup(*_mainGrid, std::move(mainSlots));
  if (_originalSecondarySlots && _secondaryGrid) {
    // The list gets a copy, so the member keeps all recommended slots for `Propose` to choose
    // from.
    setup(*_secondaryGrid, *_originalSecondarySlots);
    Switch(_isSecondaryGridEmptySwitch, _originalSecondarySlots->empty());
  }
  Switch(_isSecondaryGridUsedSwitch, _originalSecondarySlots.has_value());
  AdjustSelectMaxState();
}

void DividableHeroesGrid::ClearSelection() {
  SetSelectedItems({});
}

void DividableHeroesGrid::Clear() {
  _mainGrid->Clear();
  if (_originalSecondarySlots && _secondaryGrid) _secondaryGrid->Clear();
}

void DividableHeroesGrid::Refresh() {
  _mainGrid->Refresh();
  if (_originalSecondarySlots && _secondaryGrid) _secondaryGrid->Refresh();
}

void DividableHeroesGrid::SetSelectedItems(const Slots& slots) {
  SelectionOf(*_mainGrid).SetSelectedItems(slots);
  if (_originalSecondarySlots && _secondaryGrid)
    SelectionOf(*_secondaryGrid).SetSelectedItems(slots);
}

void DividableHeroesGrid::OnMainGridFiltered(const Slots& slots) {
  MainGridFilteredEvent(slots);
}

// The screen hears of the change before `Propose` asks it for heroes, so its answer can take the
// change into account.
void DividableHeroesGrid::OnSelectedSlotChanged(const HeroSlotPointer& slot, bool isSelected) {
  SelectedSlotChangedEvent(slot, isSelected);
  AdjustSelectMaxState();
}

// Starts from the given selection and offers the screen the recommended slots that are neither
// selected nor refused by the callback. With four recommended slots, one selected and one refused,
// there are two candidates. If no listener adds any, the selection comes back unchanged.
DividableHeroesGrid::Slots DividableHeroesGrid::Propose(const Slots& initiallySelected) {
  if (!_originalSecondarySlots) return {};
  Slots result = initiallySelected;
  Slots candidates;
  for (const auto& slot : *_originalSecondarySlots) {
    if (!Contains(result, slot) &&
        (!_canSelectionStateChange || _canSelectionStateChange(slot, SelectedState::NotSelected))) {
      candidates.push_back(slot);
    }
  }
  // The arguments hold references to local lists and a temporary, so listeners mustn't keep them
  // after the call.
  AdjustSelectedEvent.Invoke({result, candidates, SelectionOf(*_mainGrid).SelectedItems()});
  return result;
}

// Chooses the alert for the next press; no alert means that the press can select something. With
// five recommended slots, 2 selected and 4 proposed leave the button on, while 2 selected and 2
// proposed mean that the maximum is reached. If nothing is selected or proposed, the alert depends
// on whether the player could free heroes in the main list.
void DividableHeroesGrid::AdjustSelectMaxState() {
  _alertToShow = nullptr;
  if (_originalSecondarySlots && _secondaryGrid) {
    const Slots selected = SelectionOf(*_secondaryGrid).SelectedItems();
    const size_t proposed = Propose(selected).size();
    if (selected.empty() && proposed == 0) {
      const bool canDeselect = !SelectionOf(*_mainGrid).SelectedItems().empty();
      _alertToShow = canDeselect && _deselectFromMainGridAlert ? _deselectFromMainGridAlert
                                                               : _notEnoughResourcesAlert;
    } else if (proposed == selected.size() || selected.size() == _originalSecondarySlots->size()) {
      _alertToShow = _maxAlreadySelectedAlert;
    }
  }
  Switch(_selectMaxState, !_alertToShow);
}

void DividableHeroesGrid::OnSelectMaxButtonPressed() {
  if (!_originalSecondarySlots || !_secondaryGrid) return;
  // Taken before the selection changes, as the loops below report only the difference.
  const Slots before = SelectionOf(*_secondaryGrid).SelectedItems();
  const Slots after = Propose(before);
  if (_alertToShow) {
    _alertToShow->ShowAlert();
  } else {
    // This press selects the maximum, so another press has nothing to add and shows this alert,
    // until a selection change works it out anew.
    _alertToShow = _maxAlreadySelectedAlert;
  }
  Switch(_selectMaxState, false);
  SelectionOf(*_secondaryGrid).SetSelectedItems(after);
  // If slots 1 and 2 were selected and now 2 and 3 are, listeners hear that 3 is on, then that 1
  // is off, and nothing about 2.
  for (const auto& slot : after)
    if (!Contains(before, slot)) SelectedSlotChangedEvent(slot, true);
  for (const auto& slot : before)
    if (!Contains(after, slot)) SelectedSlotChangedEvent(slot, false);
}

void DividableHeroesGrid::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_mainGrid));
  fields.Optional(FIELDS(_secondaryGrid, _isSecondaryGridUsedSwitch, _isSecondaryGridEmptySwitch,
                         _selectMaxState, _notEnoughResourcesAlert, _maxAlreadySelectedAlert,
                         _deselectFromMainGridAlert));
  fields.Call("OnSelectMaxButtonPressed", &DividableHeroesGrid::OnSelectMaxButtonPressed);
}

}  // namespace Brannick::Ui
