#pragma once

#include <string_view>
#include <vector>

#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"
#include "platform/ui/axis.h"

namespace Platform {

class GameObject;
class RectTransform;

// Implemented by components that say how large their rectangle wants to be. What is below zero says
// nothing. Of several on one object the highest priority counts, then the largest size.
class ILayoutElement {
 public:
  virtual ~ILayoutElement() = default;
  // Before the sizes of that axis are read; those of the children are known by then.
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

// Implemented by components that place and size rectangles, after those above them did so.
class ILayoutController {
 public:
  virtual ~ILayoutController() = default;
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;
};

// Controls the rectangles of its children.
class ILayoutGroup : public ILayoutController {};
// Controls its own rectangle, which it does before the groups on the same object.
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
  bool IsKnown = false;  // whether anybody gave a minimum or a preferred size
};

// Lays out what has changed, twice in every frame. On each axis, the widths first, all sizes are
// asked for from the bottom up, and all rectangles placed from the top down.
class Layout : public RuntimeSystem {
 public:
  explicit Layout(Runtime& runtime);
  static Layout& Current() { return Runtime::Current().System<Layout>(); }

  // Something changed that the layout of this rectangle, or the one that it is part of, depends on.
  // The cause, a literal such as "_preferredWidth", is named if that never comes to an end.
  void MarkDirty(RectTransform& rectangle, std::string_view cause = "the settings");
  // For rectangles, when their size has changed.
  void TellResized(RectTransform& rectangle);

  // Lays out this rectangle at once, with all below it. While a layout is being made, right after
  // it.
  void Rebuild(RectTransform& rectangle);
  // Lays out what still sleeps, so that it has its sizes before it wakes.
  void Prepare(RectTransform& sleeping) { LayOut(sleeping); }
  // Lays out at once whatever is dirty.
  void Update();

  static LayoutSizes SizesOf(const RectTransform& rectangle, Axis axis);
  // Whether a group on the parent object places this one.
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
  RectTransform* _root = nullptr;  // of the layout at work
  bool _callsHooks = false;
  Subscription _phase;
};

}  // namespace Platform
