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

// What the player takes into his battles.
namespace Brannick::Ui {

class InventoryScreenTabData;
class MultiSwitch;
class TextSetter;

// Whoever has a battle set that the player fills from a list of his items.
class IBattleSetEditor : public IBattleSetsEditing {
 public:
  using Places = Model::BattleSetModel::Places;

  virtual const Places& CurrentItems() const = 0;
  virtual bool CanInsertItemCard(const ItemPointer& item) const = 0;
  virtual void InsertCard(const ItemPointer& item) = 0;
  virtual void RemoveCard(const ItemPointer& item) = 0;
  // The player has tapped one that the set can't take.
  virtual void OnItemRefused() const {}
};

// A battle set while it is changed. What the server doesn't know yet stays here.
class BattleSetDraft {
 public:
  using Places = Model::BattleSetModel::Places;

  explicit BattleSetDraft(int32_t index = 0) : _index(index) {}

  int32_t Index() const { return _index; }
  const Places& Items() const { return _items; }
  int32_t ActiveSlot() const { return _activeSlot; }  // takes the next item; -1 for none

  // As the server knows it.
  void Load() { _items = Saved(); }
  // What the player has no more isn't kept.
  void DropMissingItems();
  bool IsChanged() const { return _items != Saved(); }
  Sent SendStateToServer(bool waitForResponse) const;

  void SetFirstEmptyAsActive();
  void ChangeActiveSlot(int32_t slot) { _activeSlot = slot; }
  bool CanInsertItemCard(const ItemPointer& item) const;
  bool InsertItemCard(const ItemPointer& item);
  // The place that it leaves takes the next one.
  void RemoveItemCard(const ItemPointer& item);
  // Empties the place, which takes the next item then.
  void OnSlotClicked(int32_t slot);

 private:
  Model::BattleSetModel& Model() const;
  Places Saved() const;

  int32_t _index;
  Places _items;
  int32_t _activeSlot = -1;
};

// One place of a set.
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

  // At run time.
  Base::Callback<void()> _onTapped;
};

// The places of one set.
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

// The three sets side by side, below the items for them. A tap on a place begins to change them.
class BattleSetsEditor : public SceneObject, public IBattleSetEditor {
 public:
  void Setup();
  void ChangeCurrentSet(int32_t index, bool isInstant);
  void ShowPreviousSet() { ChangeCurrentSet(CurrentSetIndex() - 1, false); }
  void ShowNextSet() { ChangeCurrentSet(CurrentSetIndex() + 1, false); }
  int32_t CurrentSetIndex() const { return _currentSetIndex; }
  // The set in view is another one, or has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<int32_t>>
      CurrentSetStateChangedEvent;

  bool IsInEditMode() const override { return _isInEditMode; }
  void EnterEditMode() { SetEditMode(true); }
  // Saves what was changed.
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

  // At run time.
  std::array<std::shared_ptr<BattleSetDraft>, Model::BattleSetsModel::BATTLE_SETS_COUNT>
      _battleSets;
  int32_t _currentSetIndex = 0;
  bool _isInEditMode = false;
  bool _isStale = false;
};

}  // namespace Brannick::Ui
