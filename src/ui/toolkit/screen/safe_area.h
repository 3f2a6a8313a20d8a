#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "platform/device/device.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

// The anchors of a rectangle: two opposite corners, as fractions of its parent's size.
struct Corners {
  Platform::Vector2 Min{0, 0};
  Platform::Vector2 Max{1, 1};

  bool operator==(const Corners&) const = default;
};

struct SafeAreaChangedEventArgs : Ostrel::Core::EventArgs {
  SafeAreaChangedEventArgs(const Corners& safeArea, const Corners& screenRect)
      : SafeArea(safeArea), ScreenRect(screenRect) {}

  Corners SafeArea;
  Corners ScreenRect;
};

// Computes the part of the screen that no notch or rounded corner hides. It asks the device once,
// when its scene starts. At edges where the device reports a margin, the game adds its own.
class SafeAreaManager : public SceneObject {
 public:
  void Refresh();

  const Corners& CurrentSafeArea() const { return _currentSafeArea; }
  // The anchors that stretch a child of the safe area over the whole screen.
  const Corners& CurrentScreenArea() const { return _currentScreenArea; }

  // Returns the safe area that the device reports, in pixels.
  static const Platform::ScreenArea& GetSafeArea();
  // Moves the edges whose margin is ignored back to the edges of the screen.
  void AdjustMargins(Platform::Vector2& anchorMin, Platform::Vector2& anchorMax) const;

  Ostrel::Core::BevitorWeakEvent<SafeAreaChangedEventArgs> SafeAreaChangedEvent;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  Platform::ScreenArea AddOffsets(Platform::ScreenArea area, Platform::Vector2 screen) const;

  bool _ignoreTopMargin = false;
  bool _ignoreBottomMargin = false;
  bool _ignoreLeftMargin = false;
  bool _ignoreRightMargin = false;
  int32_t _topMarginOffset = 0;
  int32_t _bottomMarginOffset = 0;
  int32_t _leftMarginOffset = 0;
  int32_t _rightMarginOffset = 0;

  // Set at run time, not by layouts.
  Corners _currentSafeArea;
  Corners _currentScreenArea;
  Platform::ScreenArea _lastRawSafeArea;
};

// Shrinks a full-screen rectangle to the safe area.
class SafeArea : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;
  virtual void OnSafeAreaChange(const Corners& safeArea, const Corners& screenRect);

  Platform::Handle<Platform::RectTransform> _rectTransform;

 private:
  void OnSafeAreaChanged(const SafeAreaChangedEventArgs& args) {
    OnSafeAreaChange(args.SafeArea, args.ScreenRect);
  }
};

// Stretches a background inside a SafeArea over the whole screen, and one unit beyond each edge.
class ScreenArea : public SafeArea {
 protected:
  void OnSafeAreaChange(const Corners& safeArea, const Corners& screenRect) override;
};

}  // namespace Brannick::Ui
