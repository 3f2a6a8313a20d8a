#pragma once

#include <string_view>
#include <vector>

#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"
#include "platform/ui/axis.h"

namespace Platform {

class GameObject;
class RectTransform;

// Implemented by components that say how large their rectangle should be. Negative sizes are
// ignored. If an object has several of these components, the highest priority wins, then the
// largest size.
class ILayoutElement {
 public:
  virtual ~ILayoutElement() = default;
  // Called before the sizes on this axis are read, and after the same call for all children.
  virtual void CalculateLayoutInputHorizontal() {}
  virtual void CalculateLayoutInputVertical() {}
  virtual float MinWidth() const { return -1; }
  virtual float PreferredWidth() const { return -1; }
  virtual float FlexibleWidth() const { return -1; }  // its share of the space that is left over
  virtual float MinHeight() const { return -1; }
  virtual float PreferredHeight() const { return -1; }
  virtual float FlexibleHeight() const { return -1; }
  virtual int LayoutPriority() const { return 0; }
};

// Implemented by components that place and size rectangles. Parents are called before their
// children.
class ILayoutController {
 public:
  virtual ~ILayoutController() = default;
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;
};

// Controls the rectangles of its children.
class ILayoutGroup : public ILayoutController {};
// Controls its own rectangle. Called before the groups on the same object.
class ILayoutSelfController : public ILayoutController {};

// Implemented by components that can take their object out of its parent's layout.
class ILayoutIgnorer {
 public:
  virtual ~ILayoutIgnorer() = default;
  virtual bool IgnoresLayout() const = 0;
};

struct LayoutSizes {
  float Min = 0;
  float Preferred = 0;  // at least the minimum
  float Flexible = 0;
  bool IsKnown = false;  // whether any component gave a minimum or preferred size
};

// Updates the layouts that have changed, twice in every frame. Each update computes first all
// widths, then all heights. In both steps, sizes are collected from the bottom of the tree up, and
// then rectangles are placed from the top down.
class Layout : public RuntimeSystem {
 public:
  explicit Layout(Runtime& runtime);
  static Layout& Current() { return Runtime::Current().System<Layout>(); }

  // Must be called after a change that affects the layout of this rectangle, or the layout that it
  // is part of. `cause` must be a literal, such as "_preferredWidth". It is logged if the layout
  // never settles.
  void MarkDirty(RectTransform& rectangle, std::string_view cause = "the settings");
  // Called by rectangles when their size or pivot has changed.
  void TellResized(RectTransform& rectangle);

  // Lays out this rectangle and its descendants at once, or if another layout is running, right
  // after it.
  void Rebuild(RectTransform& rectangle);
  // Lays out an object that isn't awake yet, so that it has its sizes when it wakes up.
  void Prepare(RectTransform& sleeping) { LayOut(sleeping); }
  // Updates all layouts that have changed, at once.
  void Update();

  static LayoutSizes SizesOf(const RectTransform& rectangle, Axis axis);
  // Whether a layout group on the parent object places this rectangle.
  static bool IsPartOfGroup(const RectTransform& rectangle);
  static bool TakesPart(const GameObject& child);

 private:
  struct Mark {
    Handle<RectTransform> Root;
    Handle<RectTransform> Changed;
    std::string_view Cause;
  };

  static RectTransform* RootOf(RectTransform& rectangle);
  void Settle(const GameObject* scope);
  std::vector<Mark> TakeMarks(const GameObject* scope);
  static void GiveUp(const std::vector<Mark>& marks);
  void LayOut(RectTransform& root);

  std::vector<Mark> _marks;
  RectTransform* _root = nullptr;  // of the layout that is being calculated, or null
  bool _callsHooks = false;
  Subscription _phase;
};

}  // namespace Platform
