#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "framework/core/events/weak_event.h"
#include "platform/content/arrangement.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"

namespace Platform {
class GameObject;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class ScrollRectEx;
class ScrollRectSnap;
class VirtualGridLayoutGroup;

// Add this to an element to raise an event with the index of the item that the element shows.
class SmartTemplateSpawnerElement : public ExtendedBehaviour {
 public:
  void Setup(int index) { _setupEvent(index); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<int> _setupEvent;
};

// The arguments of the event that is raised when an element shows another item.
struct SetupObjectEventArgs : Ostrel::Core::EventArgs {
  SetupObjectEventArgs(Platform::GameObject& object, int index)
      : SpawnedObject(&object), ItemIndex(index) {}
  Platform::GameObject* SpawnedObject;
  int ItemIndex;
};

// A list of any length. Only the visible entries exist, as copies of a template, and elements that
// leave the view are reused for entries that enter it. The list can also be endless, in which case
// it repeats its items.
class LoopGrid : public ExtendedBehaviour, public Platform::IArranger {
 public:
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  void SpawnElements(int elementsCount);
  void Clear();
  // Makes the next update set up all visible elements again.
  void ClearSpawnerIndexCache();

  // Moves to the page with this item.
  void Snap(int elementIndex, bool isInstant);
  int GetCurrentElementIndex() const;

  // Returns the visible elements, in their order.
  std::vector<Platform::GameObject*> Elements() const;
  VirtualGridLayoutGroup& VirtualGrid();
  ScrollRectEx& Scroll() const;
  // From now on, one entry fills the view and the others are beside it. `neighbours` is the width
  // of the part of the others that is visible at each edge.
  ScrollRectSnap& ShowPages(float neighbours = 0);

  bool ClearPoolOnDisable() const { return _clearPoolOnDisable; }
  void SetClearPoolOnDisable(bool clears) { _clearPoolOnDisable = clears; }

  void OnLateUpdate() override;
  void Arrange(Platform::UnplacedObjects& open) override;
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<SetupObjectEventArgs> SetupObjectEvent;
  Event ItemsAnchoredPositionsChangedEvent;
  Event ItemsActiveChangedEvent;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  struct Element {
    Platform::Handle<Platform::GameObject> Object;
    int Entry = -1;  // index of the entry; an endless list has several for each item
    int Item = -1;   // index of the item that is shown
  };

  bool HasGrid();
  int VirtualCount() const;
  int EntriesPerPage() const;
  const Platform::RectTransform& View() const;
  void SizeCells();
  void FitContent() const;
  void OnPositionChanged(Platform::Vector2) { Update(); }
  void Update();
  void Rearrange(int first, int count);
  Platform::GameObject* TakeFree();
  void Show(size_t index);
  void Drop();

  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<VirtualGridLayoutGroup> _grid;  // on the content of the scroll view
  Platform::Handle<Platform::GameObject> _elementTemplate;
  bool _looping = false;
  int _fakeLoopsCounts = 5;
  Platform::Handle<ScrollRectSnap> _snap;
  bool _clearPoolOnDisable = false;
  Platform::Handle<Platform::RectTransform> _customViewport;  // replaces `_scroll`'s viewport

  // Set at run time, not by layouts.
  int _elementsCount = 0;
  std::vector<Element> _shown;  // in the order of the entries
  std::vector<Platform::Handle<Platform::GameObject>> _free;
  int _first = 0;
  Platform::Vector2 _placeInView;  // the grid's position in the custom viewport
  bool _sizesCells = false;        // whether this class sets the size of the cells
  float _neighbourWidth = 0;       // visible width of the entries beside a page
};

}  // namespace Brannick::Ui
