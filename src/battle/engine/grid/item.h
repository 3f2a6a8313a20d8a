#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/grid/item_class.h"

namespace Brannick::Core::Battle {

// An item on the grid. A slot holds at most one item on each layer.
class ItemBase : public Shared {
 public:
  static constexpr ItemTag kTag = ItemTag::ItemBase;
  static constexpr ItemClass kClass{"ItemBase", TagsOf(kTag)};

  // The exact class of the item.
  const ItemClass& Class() const { return *_class; }
  // Whether the item's class is T or derives from it, or whether it has the trait T.
  template <typename T>
  bool Is() const {
    return _class->Has(T::kTag);
  }
  template <typename T>
  ItemFor<T>* As() {
    return Is<T>() ? static_cast<ItemFor<T>*>(this) : nullptr;
  }
  template <typename T>
  const ItemFor<T>* As() const {
    return Is<T>() ? static_cast<const ItemFor<T>*>(this) : nullptr;
  }

  bool IsDestroyed() const { return _isDestroyed; }
  // Returns the covered slots, the top left one first. Empty while the item is off the grid.
  std::span<Slot* const> Slots() const { return {_slots.begin(), _slots.size()}; }
  Point2Int GetSize() const { return _class->size; }
  std::int32_t GetLayer() const { return _class->layer; }

  // Returns the current parameters of the item. An equal item can be created from them.
  virtual ConstructorData GetConstructorData() const { return {}; }
  // Returns a short text with the item's kind and state, such as "CH2".
  virtual std::string GetItemStateAsString() const { return std::string(Class().stateCode); }
  virtual std::string ToString() const { return std::string(Class().name); }

  void AddSlot(Slot& slot);
  void RemoveSlot(Slot& slot);
  // Takes the item off the grid without destroying it.
  virtual void RemoveItem();
  void NotifyItemRemoved();
  // Hits the item, and returns true if this destroyed it. If `addCommand` is true, the hit is
  // recorded in `commands`, or in the CommandsGatherer if `commands` is null.
  virtual bool Destroy(bool addCommand, CommandList* commands);

  // For items with the trait IMatchColor: the colours of neighbouring matches that hit the item.
  // For most items, these are all colours.
  virtual std::span<const ElementColor> GetMatchReactionColors() const;
  // For items with the trait IColorBombReaction: the colours of the colour bombs that hit the item.
  virtual std::span<const ElementColor> GetBombReactionColors() const { return {}; }
  // For items with the trait IDoActionWhenReachGridBorder: whether the item has already acted. The
  // next function is the action.
  virtual bool ExecutedActionWhenReachGridBorder() const { return false; }
  virtual void DoActionWhenReachGridBorder(CommandList&) {}

 protected:
  explicit ItemBase(const ItemClass& itemClass) : _class(&itemClass) {}

  void RecordDestroy(CommandList* commands);
  void SetDestroyed() { _isDestroyed = true; }

 private:
  const ItemClass* _class;
  bool _isDestroyed = false;
  InlineList<Slot*, 4> _slots;
};

// An item that takes several hits.
class ItemBaseWithStatesBase : public ItemBase {
 public:
  static constexpr ItemTag kTag = ItemTag::ItemBaseWithStatesBase;
  static constexpr ItemClass kClass{"ItemBaseWithStatesBase", "", ItemBase::kClass, TagsOf(kTag)};

  // The hits that the item can still take.
  std::int32_t CurrentState() const { return _currentState; }
  std::int32_t GetMaxStates() const { return Class().maxStates; }

  ConstructorData GetConstructorData() const override { return {CurrentState()}; }
  std::string GetItemStateAsString() const override;
  bool Destroy(bool addCommand, CommandList* commands) override;

 protected:
  explicit ItemBaseWithStatesBase(const ItemClass& itemClass)
      : ItemBaseWithStatesBase(itemClass, itemClass.maxStates) {}
  ItemBaseWithStatesBase(const ItemClass& itemClass, std::int32_t currentState)
      : ItemBase(itemClass), _currentState(currentState) {}

  virtual void UpdateState() { --_currentState; }

 private:
  std::int32_t _currentState;
};

}  // namespace Brannick::Core::Battle
