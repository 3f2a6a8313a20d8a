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

// The anchors of a rectangle: its corners as parts of what it lies in.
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

// Knows which part of the screen no notch and no rounded corner hides. Looks once, when its scene
// begins; the margins of the game are added where the device reports one.
class SafeAreaManager : public SceneObject {
 public:
  void Refresh();

  const Corners& CurrentSafeArea() const { return _currentSafeArea; }
  // The whole screen, as seen from within the safe area.
  const Corners& CurrentScreenArea() const { return _currentScreenArea; }

  // What the device reports, in pixels.
  static const Platform::ScreenArea& GetSafeArea();
  // Moves edges that are to be ignored to the screen's.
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

  // At run time.
  Corners _currentSafeArea;
  Corners _currentScreenArea;
  Platform::ScreenArea _lastRawSafeArea;
};

// Fits a rectangle that spans the screen into the safe area.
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

// Lets a background inside of such a rectangle reach the edges of the screen again, and a little
// further.
class ScreenArea : public SafeArea {
 protected:
  void OnSafeAreaChange(const Corners& safeArea, const Corners& screenRect) override;
};

}  // namespace Brannick::Ui
