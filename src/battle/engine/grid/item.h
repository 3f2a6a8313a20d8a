#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/grid/item_class.h"

namespace Brannick::Core::Battle {

// Something that lies on the grid: one item for each layer of a slot.
class ItemBase : public Shared {
 public:
  static constexpr ItemTag kTag = ItemTag::ItemBase;
  static constexpr ItemClass kClass{"ItemBase", TagsOf(kTag)};

  // The exact class of the item.
  const ItemClass& Class() const { return *_class; }
  // Whether the item is a T: a class, also by derivation, or a trait.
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
  // The covered slots, the top-left one first; none while the item is off the grid.
  std::span<Slot* const> Slots() const { return {_slots.begin(), _slots.size()}; }
  Point2Int GetSize() const { return _class->size; }
  std::int32_t GetLayer() const { return _class->layer; }

  // The present parameters of the item: it can be built again from them.
  virtual ConstructorData GetConstructorData() const { return {}; }
  // A short code of kind and state.
  virtual std::string GetItemStateAsString() const { return std::string(Class().stateCode); }
  virtual std::string ToString() const { return std::string(Class().name); }

  void AddSlot(Slot& slot);
  void RemoveSlot(Slot& slot);
  // Takes the item off the grid without destroying it.
  virtual void RemoveItem();
  void NotifyItemRemoved();
  // Destroys or hits the item; true when it is gone. The record goes to the list, if there is one,
  // else to the gatherer.
  virtual bool Destroy(bool addCommand, CommandList* commands);

  // For IMatchColor: the colours of neighbouring matches that hit it. Most items take all.
  virtual std::span<const ElementColor> GetMatchReactionColors() const;
  // For IColorBombReaction.
  virtual std::span<const ElementColor> GetBombReactionColors() const { return {}; }
  // For IDoActionWhenReachGridBorder.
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
