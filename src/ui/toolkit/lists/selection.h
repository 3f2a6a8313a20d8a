#pragma once

#include <algorithm>

#include "base/callback.h"
#include "platform/ui/button.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

// A slot that the player can select. It shows whether it is selected.
template <class T>
class SelectableGridCollectionSlot : public BasicGridCollectionSlot<T>, public Platform::IReadable {
 public:
  using typename BasicGridCollectionSlot<T>::ItemPointer;
  using typename BasicGridCollectionSlot<T>::ConfigPointer;

  struct SelectableConfig : GridTypes<T>::SlotConfig {
    Base::Callback<void(const ItemPointer&)> HintClickedAction;
  };
  using StateSource = Base::Callback<SelectedState()>;
  using SelectedAction = Base::Callback<void(SelectableGridCollectionSlot&)>;

  void Setup(const ConfigPointer& config, const ItemPointer& item) override {
    BasicGridCollectionSlot<T>::Setup(config, item);
    _config = config;
    if (_stateSource) SetIsSelected(_stateSource());
  }

  void SetupSelectable(StateSource stateSource) { _stateSource = std::move(stateSource); }
  void SetItemSelectedAction(SelectedAction action) { _itemSelectedAction = std::move(action); }
  SelectedState CurrentSelectedState() const { return _currentSelectedState; }
  virtual void SetIsSelected(SelectedState state) {
    _currentSelectedState = state;
    if (_selectedStateSwitch) _selectedStateSwitch->SetState(state);
  }
  virtual void ExecuteItemSelectedAction() {
    if (const SelectedAction action = _itemSelectedAction) action(*this);
  }

  std::string Reading() const override {
    return std::string(_currentSelectedState == SelectedState::Selected ? kSelected : "");
  }

  void OnClickToSelect() {
    const ItemPointer item = this->Item();
    const ConfigPointer config = _config;
    const bool mayChange = !config || !config->CanSelectionStateChange ||
                           config->CanSelectionStateChange(item, _currentSelectedState);
    if (mayChange) return ExecuteItemSelectedAction();
    if (config->ClickedNotSelectableAction) config->ClickedNotSelectableAction(item);
  }
  void OnHintClick() {
    const ItemPointer item = this->Item();
    const ConfigPointer config = _config;
    const auto* const selectable = dynamic_cast<const SelectableConfig*>(config.get());
    if (selectable && selectable->HintClickedAction) return selectable->HintClickedAction(item);
    if (config && config->ClickedNotSelectableAction) config->ClickedNotSelectableAction(item);
  }

  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot<T>::Describe(fields);
    fields.Optional(FIELDS(_selectedStateSwitch));
    fields.SameObject(FIELDS(_button));
    fields.Press("OnClickToSelect", &SelectableGridCollectionSlot::OnClickToSelect, _button);
    fields.Call("OnHintClick", &SelectableGridCollectionSlot::OnHintClick);
  }

 private:
  Platform::Handle<MultiSwitch> _selectedStateSwitch;
  Platform::Handle<Platform::Button> _button;

  // Set at run time, not by layouts.
  ConfigPointer _config;
  StateSource _stateSource;
  SelectedState _currentSelectedState = SelectedState::Neutral;
  SelectedAction _itemSelectedAction;
};

// Lets the player select one item of a list, or several. Items are compared by identity.
template <class T>
class SelectableGridCollectionExtension : public GridCollectionExtension<T> {
 public:
  using typename GridCollectionExtension<T>::ItemPointer;
  using typename GridCollectionExtension<T>::Items;
  using Slot = GridCollectionSlot<T>;

  // Null if nothing is selected. If several items are selected, returns the first one.
  ItemPointer SelectedItem() const {
    return _selectedItems.empty() ? nullptr : _selectedItems.front();
  }
  const Items& SelectedItems() const { return _selectedItems; }
  // Returns the slot that the player has selected, or null if it shows another item by now. Always
  // null if several items can be selected.
  Slot* SelectedSlot() const {
    Slot* const slot = _selectedSlot.Get();
    return slot && slot->Item() == SelectedItem() ? slot : nullptr;
  }
  const std::vector<Platform::Handle<Slot>>& RegisteredSlots() const { return _registeredSlots; }

  // Selects items without raising an event.
  void SetSelectedItem(ItemPointer item) {
    SetSelectedItemNoRefresh(std::move(item));
    RefreshSlots();
  }
  void SetSelectedItemNoRefresh(ItemPointer item) {
    _selectedItems.clear();
    if (item) _selectedItems.push_back(std::move(item));
  }
  void SetSelectedItems(Items items) {
    _selectedItems = std::move(items);
    RefreshSlots();
  }
  void ClearSelection() { SetSelectedItems({}); }
  void SetMultipleSelection(bool isMultiple) { _multipleSelection = isMultiple; }

  virtual void RefreshSlots() {
    const auto slots = _registeredSlots;
    for (const auto& slot : slots) {
      auto* const selectable = dynamic_cast<SelectableSlot*>(slot.Get());
      if (selectable) selectable->SetIsSelected(StateOf(selectable->Item()));
    }
  }

  void Describe(Platform::Fields& fields) override {
    GridCollectionExtension<T>::Describe(fields);
    fields(FIELDS(_multipleSelection));
  }

  // Raised when the player selects an item (true) or deselects it (false).
  Base::Event<const ItemPointer&, bool> SelectedSlotChangedEvent;

 protected:
  void InitializeInternal() override {
    GridCollectionExtension<T>::InitializeInternal();
    this->ItemsCollection().BeforeSetupEvent.Add(
        {this, &SelectableGridCollectionExtension::OnBeforeSetup});
    this->ItemsCollection().SetupGridItemEvent.Add(
        {this, &SelectableGridCollectionExtension::OnSetupGridItem});
  }

 private:
  using SelectableSlot = SelectableGridCollectionSlot<T>;

  bool IsSelected(const ItemPointer& item) const {
    return std::ranges::find(_selectedItems, item) != _selectedItems.end();
  }
  SelectedState StateOf(const ItemPointer& item) const {
    if (_selectedItems.empty()) return SelectedState::Neutral;
    return IsSelected(item) ? SelectedState::Selected : SelectedState::NotSelected;
  }

  void OnBeforeSetup(const Items&) {
    ClearSelection();
    _registeredSlots.clear();
  }
  // Connects a new slot with this selection. A slot that is already connected updates itself when
  // it shows another item.
  void OnSetupGridItem(const ItemPointer& item, Slot& slot, int) {
    auto* const selectable = dynamic_cast<SelectableSlot*>(&slot);
    const Platform::Handle<Slot> handle = &slot;
    if (!selectable || std::ranges::find(_registeredSlots, handle) != _registeredSlots.end()) {
      return;
    }
    _registeredSlots.push_back(handle);
    selectable->SetupSelectable({this, [this, selectable] { return StateOf(selectable->Item()); }});
    selectable->SetItemSelectedAction(
        {this, [this](SelectableSlot& clicked) { OnClick(clicked); }});
    selectable->SetIsSelected(StateOf(item));
  }

  void OnClick(SelectableSlot& slot) {
    const ItemPointer item = slot.Item();
    const bool isAdded = !IsSelected(item);
    if (!isAdded) {
      std::erase(_selectedItems, item);
      _selectedSlot = nullptr;
    } else {
      if (!_multipleSelection) _selectedItems.clear();
      _selectedItems.push_back(item);
      if (!_multipleSelection) _selectedSlot = &slot;
    }
    SelectedSlotChangedEvent(item, isAdded);
    RefreshSlots();  // the listeners may have changed the states of the slots
  }

  bool _multipleSelection = false;

  // Set at run time, not by layouts.
  Items _selectedItems;
  Platform::Handle<Slot> _selectedSlot;
  std::vector<Platform::Handle<Slot>> _registeredSlots;
};

}  // namespace Brannick::Ui
