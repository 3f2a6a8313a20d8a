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

// On an element of a list that wants to hear which entry it shows.
class SmartTemplateSpawnerElement : public ExtendedBehaviour {
 public:
  void Setup(int index) { _setupEvent(index); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<int> _setupEvent;
};

// An element shows another entry from now on.
struct SetupObjectEventArgs : Ostrel::Core::EventArgs {
  SetupObjectEventArgs(Platform::GameObject& object, int index)
      : SpawnedObject(&object), ItemIndex(index) {}
  Platform::GameObject* SpawnedObject;
  int ItemIndex;
};

// A list of any length: only the entries in view are there, as copies of a template, and those that
// leave it become those that enter. It can seem endless: then the entries come again and again.
class LoopGrid : public ExtendedBehaviour, public Platform::IArranger {
 public:
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  void SpawnElements(int elementsCount);
  void Clear();
  // What is in view is set up anew by the next look.
  void ClearSpawnerIndexCache();

  // To the page with that item.
  void Snap(int elementIndex, bool isInstant);
  int GetCurrentElementIndex() const;

  // Those in view, in their order.
  std::vector<Platform::GameObject*> Elements() const;
  VirtualGridLayoutGroup& VirtualGrid();
  ScrollRectEx& Scroll() const;
  // Has one entry fill the view from now on, with the others beside it. Of those so many units may
  // be seen at the edges.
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
    int Entry = -1;  // of the virtual list
    int Item = -1;   // that it shows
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
  void Show(size_t place);
  void Drop();

  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<VirtualGridLayoutGroup> _grid;  // on the content of the scroll view
  Platform::Handle<Platform::GameObject> _elementTemplate;
  bool _looping = false;
  int _fakeLoopsCounts = 5;
  Platform::Handle<ScrollRectSnap> _snap;
  bool _clearPoolOnDisable = false;
  Platform::Handle<Platform::RectTransform>
      _customViewport;  // counts in place of the scroll view's

  // At run time.
  int _elementsCount = 0;
  std::vector<Element> _shown;  // entry by entry
  std::vector<Platform::Handle<Platform::GameObject>> _free;
  int _first = 0;
  Platform::Vector2 _placeInView;  // of a view of its own
  bool _sizesCells = false;        // no layout says how large they are
  float _neighbours = 0;           // what is seen of them beside a page
};

}  // namespace Brannick::Ui
