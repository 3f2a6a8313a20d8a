#pragma once

#include "platform/picture/drawing.h"
#include "platform/ui/sorting.h"

namespace Platform {

class Canvas;
class GameObject;
class RectTransform;
class ScrollView;
class Transform;

// Creates a display list of everything that the scenes show at the moment. Canvases, renderers and
// sorting groups are sorted together: by sorting layer, then by their order in it, then by their
// position in the tree.
class ScreenLister {
 public:
  ScreenLister(int width, int height);

  DisplayList List() &&;

 private:
  // What an object inherits from its ancestors.
  struct Around {
    Affine Place;
    const RectTransform* Frame = nullptr;
    Vector2 Size;                                      // of the rectangle `Frame`
    const Platform::ScrollView* ScrollView = nullptr;  // the innermost one, or null
    int32_t Clip = -1;
    Rect Window;  // the area that the clips leave visible, in pixels
    float Alpha = 1;
    const Platform::Canvas* Canvas = nullptr;
    SortingPlace CanvasPlace;
    Drawing::Surface Ground;
  };
  // Consecutive items with the same sorting position.
  struct Run {
    SortingPlace Place;
    bool IsCanvas = false;
    size_t First = 0;
    size_t End = 0;
  };

  // Draws the pictures on both sides of the game, which only a wide window shows. `margin` is the
  // width of one side in pixels.
  void DrawBeside(float margin);
  static Vector2 PositionOf(const Transform& transform, const Around& around);
  Rect Screen() const {
    return {0, 0, static_cast<float>(_list.Width), static_cast<float>(_list.Height)};
  }
  static bool EnterSpace(const Transform& transform, Around& around);
  // Two opposite corners of the rectangle `Frame`, in pixels. Only valid if the rectangle isn't
  // rotated.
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
  int32_t _wholeClip = -1;  // index of a clip that applies to everything, or -1
  Drawing _drawing{_list};
  std::vector<Run> _runs;
  size_t _closedRuns = 0;  // number of runs to which no items are added any more
};

}  // namespace Platform
