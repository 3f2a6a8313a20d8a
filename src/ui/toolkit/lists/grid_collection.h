#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "base/enum_names.h"
#include "base/event.h"
#include "base/format.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_event.h"
#include "services/log/glog.h"
#include "ui/toolkit/lists/dynamic_grid_controller.h"
#include "ui/toolkit/lists/loop_grid.h"

namespace Brannick::Ui {

// How a slot looks in a list from which the player can select items.
enum class SelectedState : int32_t {
  Neutral,  // nothing in the list is selected
  NotSelected,
  Selected,
  NotAvailable,
};
constexpr auto EnumNames(SelectedState) {
  using enum SelectedState;
  return std::to_array<Base::EnumEntry>({{Neutral, "Neutral"},
                                         {NotSelected, "NotSelected"},
                                         {Selected, "Selected"},
                                         {NotAvailable, "NotAvailable"}});
}

// The types that belong to a list of T.
template <class T>
struct GridTypes {
  using ItemPointer = std::shared_ptr<T>;
  using Items = std::vector<ItemPointer>;
  // A list uses the screen's vector of items and doesn't copy it. If the screen changes the vector,
  // slots that are set up later show the new items. Only a filtered list has its own copy.
  using ItemsPointer = std::shared_ptr<const Items>;

  // Settings of a screen for all slots of a list. Screens that need more settings derive their own
  // class.
  struct SlotConfig {
    virtual ~SlotConfig() = default;
    // Returns whether a tap may select or deselect an item. If not, the tap calls
    // `ClickedNotSelectableAction`.
    Base::Callback<bool(const ItemPointer&, SelectedState)> CanSelectionStateChange;
    Base::Callback<void(const ItemPointer&)> ClickedNotSelectableAction;
  };
  using SlotConfigPointer = std::shared_ptr<const SlotConfig>;

  struct Config {
    SlotConfigPointer ItemSlotConfig = std::make_shared<SlotConfig>();
  };
};

// Shows one item of a list. `Setup` may be called again with another item.
template <class T>
class GridCollectionSlot : public SceneObject {
 public:
  using ItemType = T;
  using ItemPointer = typename GridTypes<T>::ItemPointer;
  using ConfigPointer = typename GridTypes<T>::SlotConfigPointer;

  const ItemPointer& Item() const { return _item; }
  virtual void Setup(const ConfigPointer& /*config*/, const ItemPointer& item) { _item = item; }

 private:
  ItemPointer _item;
};

template <class T>
class BasicGridCollectionSlot : public GridCollectionSlot<T> {
 public:
  using typename GridCollectionSlot<T>::ItemPointer;
  using typename GridCollectionSlot<T>::ConfigPointer;

  void Setup(const ConfigPointer& config, const ItemPointer& item) override {
    GridCollectionSlot<T>::Setup(config, item);
    SetupItem(config, item);
    _itemChangedEvent(Ui::Item(item));
  }
  void Describe(Platform::Fields& fields) override {
    GridCollectionSlot<T>::Describe(fields);
    fields(FIELDS(_itemChangedEvent));
  }

 protected:
  virtual void SetupItem(const ConfigPointer& config, const ItemPointer& item) = 0;

 private:
  ItemChangedEvent _itemChangedEvent;
};

// A list of items, each with its own slot. Long lists are shown by a loop grid, short ones by a
// controller that creates all slots at once. A screen only names the class of the slots:
//
//   using HeroGrid = CollectionOf<HeroCardSlot>;
//   const Platform::Registered<HeroGrid> registered("HeroGrid");
template <class T>
class BasicGridCollection : public ExtendedBehaviour {
 public:
  using ItemPointer = typename GridTypes<T>::ItemPointer;
  using Items = typename GridTypes<T>::Items;
  using ItemsPointer = typename GridTypes<T>::ItemsPointer;
  using Config = typename GridTypes<T>::Config;
  using Slot = GridCollectionSlot<T>;

  virtual void Setup(const Config& config, ItemsPointer items) { Show(config, std::move(items)); }
  void Setup(const Config& config, Items items) {
    Setup(config, std::make_shared<const Items>(std::move(items)));
  }
  void Setup(Items items) { Setup(Config(), std::move(items)); }
  void Setup(ItemsPointer items) { Setup(Config(), std::move(items)); }
  // Shows the same items again, after their content has changed.
  virtual void Refresh() { Setup(Config(_config), _items); }
  void Clear() {
    if (_loopGrid) return _loopGrid->Clear();
    if (_itemsGrid) _itemsGrid->Clear();
  }

  // Null if there is no item at this index.
  ItemPointer GetItemAtIndex(int index) const {
    return HasItemAt(index) ? (*_items)[index] : nullptr;
  }
  const Config& CurrentConfig() const { return _config; }
  LoopGrid* Grid() const { return _loopGrid.Get(); }

  void Describe(Platform::Fields& fields) override {
    ExtendedBehaviour::Describe(fields);
    fields(FIELDS(_loopGrid));
    fields.Optional(FIELDS(_itemsGrid));
  }

  // Raised when a slot is set up, with its item and the item's index.
  Base::Event<const ItemPointer&, Slot&, int> SetupGridItemEvent;

 protected:
  void Show(const Config& config, ItemsPointer items) {
    _items = items ? std::move(items) : std::make_shared<const Items>();
    _config = config;
    const auto count = static_cast<int>(_items->size());
    if (_loopGrid && _itemsGrid) GLog::Warning("Both LoopGrid and ItemsGrid are set", this);
    if (_loopGrid) {
      _loopGrid->SetupObjectEvent.SubscribeOnceAsWeak({this, &BasicGridCollection::OnLoopGrid});
      _loopGrid->SpawnElements(count);
    } else if (_itemsGrid) {
      const typename DynamicHandler::Handler handler(this, &BasicGridCollection::OnItemsGrid);
      _itemsGrid->SetupObjectEvent.Remove(handler);
      _itemsGrid->SetupObjectEvent.Add(handler);
      _itemsGrid->SetItems({_items->begin(), _items->end()});
      _itemsGrid->SpawnItems();
    } else {
      GLog::Error("Neither LoopGrid not ItemsGrid is set", this);
    }
  }

  virtual void SetupGridItem(const ItemPointer& item, Slot& slot, int index) {
    slot.Setup(_config.ItemSlotConfig, item);
    SetupGridItemEvent(item, slot, index);
  }

  Platform::Handle<LoopGrid> _loopGrid;
  Platform::Handle<DynamicGridController> _itemsGrid;

 private:
  using DynamicHandler = decltype(DynamicGridController::SetupObjectEvent);

  void OnLoopGrid(const SetupObjectEventArgs& args) {
    SetupSlot(*args.SpawnedObject, args.ItemIndex);
  }
  void OnItemsGrid(const Ui::Item&, Platform::GameObject& object, int index) {
    SetupSlot(object, index);
  }
  void SetupSlot(Platform::GameObject& object, int index) {
    Slot* const slot = object.Get<Slot>();
    const ItemPointer item = GetItemAtIndex(index);
    if (!slot) {
      GLog::Warning("Items collection grid slot game object is not a GridCollectionSlot", this);
    } else if (!HasItemAt(index)) {
      GLog::Warning("Invalid item index", this, {Base::Format("Index: {0}", index)});
    } else if (!item) {
      GLog::Warning("Items collection grid item is null", this);
    } else {
      SetupGridItem(item, *slot, index);
    }
  }
  bool HasItemAt(int index) const {
    return _items && index >= 0 && static_cast<size_t>(index) < _items->size();
  }

  // Set at run time, not by layouts.
  ItemsPointer _items;
  Config _config;
};

template <class T>
class GridCollectionExtension;

// A list that can have extensions on its object, which filter and sort its items or make them
// selectable.
template <class T>
class ExtendableGridCollection : public BasicGridCollection<T> {
 public:
  using typename BasicGridCollection<T>::Config;
  using typename BasicGridCollection<T>::Items;
  using typename BasicGridCollection<T>::ItemsPointer;
  using BasicGridCollection<T>::Setup;

  void Setup(const Config& config, ItemsPointer items) override {
    for (auto* const extension : this->Object().template GetAll<GridCollectionExtension<T>>())
      extension->Initialize(*this);
    if (!items) items = std::make_shared<const Items>();
    _originalItems = items;
    if (ApplyItemsFilterEvent) {
      const auto filtered = std::make_shared<Items>(*items);
      ApplyItemsFilterEvent(*filtered);
      AfterApplyItemsFilterEvent(*filtered);
      items = filtered;
    }
    BeforeSetupEvent(*items);
    this->Show(config, std::move(items));
  }
  // Filters and sorts all original items again, and shows the result.
  void Refresh() override { Setup(Config(this->CurrentConfig()), _originalItems); }

  // Null before the first setup.
  const ItemsPointer& OriginalItems() const { return _originalItems; }

  // Returns an extension, which is created if the layout has none.
  template <class Extension>
  Extension& Get() {
    return this->Object().template GetOrAdd<Extension>();
  }

  Base::Event<Items&> ApplyItemsFilterEvent;
  Base::Event<const Items&> AfterApplyItemsFilterEvent;
  Base::Event<const Items&> BeforeSetupEvent;

 private:
  ItemsPointer _originalItems;
};

template <class T>
class GridCollectionExtension : public ExtendedBehaviour {
 public:
  using ItemPointer = typename GridTypes<T>::ItemPointer;
  using Items = typename GridTypes<T>::Items;

  void Initialize(ExtendableGridCollection<T>& collection) {
    if (_itemsCollection) return;
    _itemsCollection = &collection;
    InitializeInternal();
  }
  ExtendableGridCollection<T>& ItemsCollection() const { return *_itemsCollection; }

 protected:
  virtual void InitializeInternal() {}

 private:
  Platform::Handle<ExtendableGridCollection<T>> _itemsCollection;
};

// A collection with slots of this class, which are created automatically if no layout defines them.
template <class SlotClass>
class CollectionOf : public ExtendableGridCollection<typename SlotClass::ItemType> {
 public:
  void Describe(Platform::Fields& fields) override {
    ExtendedBehaviour::Describe(fields);
    fields.SpawnerOf<SlotClass>("_loopGrid", {this->_loopGrid});
    fields.Optional("_itemsGrid", {this->_itemsGrid});
  }
};

// Like `CollectionOf`, but for a few items that are all visible, such as buttons.
template <class SlotClass>
class ShortCollectionOf : public ExtendableGridCollection<typename SlotClass::ItemType> {
 public:
  void Describe(Platform::Fields& fields) override {
    ExtendedBehaviour::Describe(fields);
    fields.SpawnerOf<SlotClass>("_itemsGrid", {this->_itemsGrid});
    fields.Optional("_loopGrid", {this->_loopGrid});
  }
};

}  // namespace Brannick::Ui
