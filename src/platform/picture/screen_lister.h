#pragma once

#include "platform/picture/drawing.h"
#include "platform/ui/sorting.h"

namespace Platform {

class Canvas;
class GameObject;
class RectTransform;
class ScrollView;
class Transform;

// Turns what all scenes show at the moment into a display list. Canvases, renderers and sorting
// groups are drawn in one order: by sorting layer, by order in it, by their places in the tree.
class ScreenLister {
 public:
  ScreenLister(int width, int height);

  DisplayList List() &&;

 private:
  // What an object has from those above it.
  struct Around {
    Affine Place;
    const RectTransform* Frame = nullptr;
    Vector2 Size;                                      // of the frame
    const Platform::ScrollView* ScrollView = nullptr;  // the innermost one; null outside of all
    int32_t Clip = -1;
    Rect Window;  // that the clips leave open, in pixels
    float Alpha = 1;
    const Platform::Canvas* Canvas = nullptr;
    SortingPlace CanvasPlace;
    Drawing::Surface Ground;
  };
  // Items that follow each other and belong to one place.
  struct Run {
    SortingPlace Place;
    bool IsCanvas = false;
    size_t First = 0;
    size_t End = 0;
  };

  // What a wide window shows on both sides of the game, so many pixels each.
  void DrawBeside(float margin);
  static Vector2 PositionOf(const Transform& transform, const Around& around);
  Rect Screen() const {
    return {0, 0, static_cast<float>(_list.Width), static_cast<float>(_list.Height)};
  }
  static bool EnterSpace(const Transform& transform, Around& around);
  // Two corners of the frame on the screen. The frame must be upright.
  struct Edges {
    Vector2 UpperLeft;
    Vector2 LowerRight;
  };
  static Edges EdgesOf(const Around& around);
  static void AlignContent(const Edges& view, Around& content);
  void EnterCanvas(const Platform::Canvas& canvas, Around& around) const;
  void Visit(const GameObject& object, Around around);
  void VisitGroup(const GameObject& object, const SortingGroup& group, const Around& around);
  void VisitParts(const GameObject& object, Around around);
  void Clip(Around& around, const Rect& area);
  static bool IsInView(const Around& around);
  template <class Part>
  void Draw(const Part& part, Around& around, SortingPlace place, bool isCanvas);
  void Sort();

  DisplayList _list;
  int32_t _wholeClip = -1;  // that cuts everything
  Drawing _drawing{_list};
  std::vector<Run> _runs;
  size_t _closedRuns = 0;  // those that take in nothing more
};

}  // namespace Platform
