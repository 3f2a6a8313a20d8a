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

// Keeps things that stand outside of a scroll view, so that it doesn't cut them off, at markers
// inside of it, and hides those whose markers are far off the screen.
class ReparentClip : public SceneObject {
 public:
  // In pixels: half a screen beyond either side.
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
    bool IsEnabled = true;  // at run time

    void Describe(Platform::Fields& fields);
  };

  void Reposition(bool isForced);
  static void Show(Element& element, bool isShown);

  std::vector<Element> _elements;
  int _framesToUpdate = 3;  // in which everything is shown anew, for layouts that still settle

  // At run time.
  int _frames = 0;
};

}  // namespace Brannick::Ui
