#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

// Moves objects to markers inside a scroll view. The objects themselves are outside the scroll
// view, so that it doesn't clip them. Objects whose markers are far off the screen are hidden.
class ReparentClip : public SceneObject {
 public:
  // In pixels, from half a screen before the left edge to half a screen after the right one.
  struct Bounds {
    float From = 0;
    float To = 0;
  };
  static Bounds GetScreenWidthBounds(int screenWidth);
  static bool IsInScreenRange(const Platform::Vector3& worldPosition);

  void ForceReposition() { Reposition(true); }

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  struct Element {
    Platform::Handle<Platform::RectTransform> Movable;
    Platform::Handle<Platform::RectTransform> Marker;
    Platform::Handle<Platform::CanvasGroup> Group;
    bool IsEnabled = true;  // not stored in layouts; set at run time

    void Describe(Platform::Fields& fields);
  };

  void Reposition(bool isForced);
  static void Show(Element& element, bool isShown);

  std::vector<Element> _elements;
  // The number of frames after enabling in which all objects are updated, since the layout may
  // still change.
  int _framesToUpdate = 3;

  // Set at run time, not by layouts.
  int _frames = 0;
};

}  // namespace Brannick::Ui
