#pragma once

#include <array>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/send.h"
#include "base/callback.h"
#include "model/items/battle_sets.h"
#include "ui/cards/items/item_slots.h"
#include "ui/toolkit/lists/grid_collection.h"

// Battle sets: the items that the player takes into his battles.
namespace Brannick::Ui {

class InventoryScreenTabData;
class MultiSwitch;
class TextSetter;

// An editor in which the player fills a battle set from a list of his items.
class IBattleSetEditor : public IBattleSetsEditing {
 public:
  using Places = Model::BattleSetModel::Places;

  virtual const Places& CurrentItems() const = 0;
  virtual bool CanInsertItemCard(const ItemPointer& item) const = 0;
  virtual void InsertCard(const ItemPointer& item) = 0;
  virtual void RemoveCard(const ItemPointer& item) = 0;
  // Called when the player taps an item that the set can't take.
  virtual void OnItemRefused() const {}
};

// A battle set while the player edits it. It keeps the changes that aren't saved yet.
class BattleSetDraft {
 public:
  using Places = Model::BattleSetModel::Places;

  explicit BattleSetDraft(int32_t index = 0) : _index(index) {}

  int32_t Index() const { return _index; }
  const Places& Items() const { return _items; }
  // Returns the slot that takes the next item, or -1 if there is none.
  int32_t ActiveSlot() const { return _activeSlot; }

  // Resets the draft to the saved set.
  void Load() { _items = Saved(); }
  // Removes items that the player no longer has.
  void DropMissingItems();
  bool IsChanged() const { return _items != Saved(); }
  Sent SendStateToServer(bool waitForResponse) const;

  void SetFirstEmptyAsActive();
  void ChangeActiveSlot(int32_t slot) { _activeSlot = slot; }
  bool CanInsertItemCard(const ItemPointer& item) const;
  bool InsertItemCard(const ItemPointer& item);
  // The slot that becomes free takes the next item.
  void RemoveItemCard(const ItemPointer& item);
  // Empties the slot, which then takes the next item.
  void OnSlotClicked(int32_t slot);

 private:
  Model::BattleSetModel& Model() const;
  Places Saved() const;

  int32_t _index;
  Places _items;
  int32_t _activeSlot = -1;
};

// A slot of a battle set.
class BattleSetSlot : public SceneObject {
 public:
  struct State {
    ItemPointer Item;
    bool IsSlotActive = false;
    bool IsEditing = false;
  };

  void Setup(const State& state, Base::Callback<void()> onTapped);
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<InventoryItemInstanceCardBehaviour> _itemCard;
  Platform::Handle<MultiSwitch> _slotEmptySwitch;
  Platform::Handle<MultiSwitch> _slotActive;
  Platform::Handle<MultiSwitch> _removeSwitch;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onTapped;
};

// Shows the slots of one battle set.
class BattleSet : public BasicGridCollectionSlot<BattleSetDraft> {
 public:
  using OnTapped = Base::Callback<void(int32_t slot)>;

  void Show(const BattleSetDraft& draft, bool isEditing, const OnTapped& onTapped);
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer&) override {}

 private:
  std::vector<Platform::Handle<BattleSetSlot>> _slots;
};
using BattleSetsGridCollection = CollectionOf<BattleSet>;

// The three battle sets side by side, below the items for them. A tap on a slot starts edit mode.
class BattleSetsEditor : public SceneObject, public IBattleSetEditor {
 public:
  void Setup();
  void ChangeCurrentSet(int32_t index, bool isInstant);
  void ShowPreviousSet() { ChangeCurrentSet(CurrentSetIndex() - 1, false); }
  void ShowNextSet() { ChangeCurrentSet(CurrentSetIndex() + 1, false); }
  int32_t CurrentSetIndex() const { return _currentSetIndex; }
  // Raised when another set is shown, or when the current one has changed. The argument is the
  // index of the set.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<int32_t>>
      CurrentSetStateChangedEvent;

  bool IsInEditMode() const override { return _isInEditMode; }
  void EnterEditMode() { SetEditMode(true); }
  // Saves the changes.
  void ExitEditMode();

  const Places& CurrentItems() const override { return CurrentSet().Items(); }
  bool CanInsertItemCard(const ItemPointer& item) const override;
  void InsertCard(const ItemPointer& item) override;
  void RemoveCard(const ItemPointer& item) override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;
  void OnLateUpdate() override;

 private:
  BattleSetDraft& CurrentSet() const { return *_battleSets[_currentSetIndex]; }
  void HandleSnapIndexChanged(int index);
  void SetEditMode(bool isOn);
  void OnSlotClicked(int32_t slot);
  void SetsEditorStateChanged();
  void UpdateCurrentSetNumberDisplayArrows();
  void ShowSets();

  Platform::Handle<BattleSetsGridCollection> _sets;
  Platform::Handle<InventoryScreenTabData> _battleItems;
  Platform::Handle<TextSetter> _currentSetNumberLabel;
  Platform::Handle<MultiSwitch> _isInEditModeBroadcast;
  Platform::Handle<MultiSwitch> _currentSetDisplayLeftArrowSwitch;
  Platform::Handle<MultiSwitch> _currentSetDisplayRightArrowSwitch;

  // Set at run time, not by layouts.
  std::array<std::shared_ptr<BattleSetDraft>, Model::BattleSetsModel::BATTLE_SETS_COUNT>
      _battleSets;
  int32_t _currentSetIndex = 0;
  bool _isInEditMode = false;
  bool _isStale = false;
};

}  // namespace Brannick::Ui
