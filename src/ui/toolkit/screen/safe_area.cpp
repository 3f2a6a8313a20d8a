#include "ui/toolkit/screen/safe_area.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "framework/core/engine/math_extensions.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SafeAreaManager, SafeArea, ScreenArea> registered;

bool Differ(float a, float b) {
  return !Ostrel::Vantic::MathExtensions::AlmostEquals(a, b, 0.00001F);
}

// Returns the anchors that stretch a child of the safe area over the whole screen. If the safe area
// has no size, the child can only fill the safe area.
Corners ScreenWithin(const Corners& safeArea) {
  const Platform::Vector2 start = safeArea.Min;
  const Platform::Vector2 size = safeArea.Max - start;
  if (!(size.X > 0 && size.Y > 0)) return {};
  return {{-start.X / size.X, -start.Y / size.Y}, {(1 - start.X) / size.X, (1 - start.Y) / size.Y}};
}

}  // namespace

void SafeAreaManager::CustomAwake() {
  SceneObject::CustomAwake();
  // There are no services yet if a developer has started the game in this scene. `BootSceneGuard`
  // then loads the boot scene, and later this scene again.
  if (auto* const services = ServiceLocator()) services->SetSafeAreaManager(this);
}

void SafeAreaManager::CustomStart() {
  SceneObject::CustomStart();
  Refresh();
}

const Platform::ScreenArea& SafeAreaManager::GetSafeArea() {
  return Platform::Host::Current().Device().Screen.SafeArea;
}

Platform::ScreenArea SafeAreaManager::AddOffsets(Platform::ScreenArea area,
                                                 Platform::Vector2 screen) const {
  if (Differ(area.Y, 0)) {
    area.Y += static_cast<float>(_bottomMarginOffset);
    area.Height -= static_cast<float>(_bottomMarginOffset);
  }
  if (Differ(area.Y + area.Height, screen.Y)) area.Height -= static_cast<float>(_topMarginOffset);
  if (Differ(area.X, 0)) {
    area.X += static_cast<float>(_leftMarginOffset);
    area.Width -= static_cast<float>(_leftMarginOffset);
  }
  if (Differ(area.X + area.Width, screen.X)) area.Width -= static_cast<float>(_rightMarginOffset);
  return area;
}

void SafeAreaManager::AdjustMargins(Platform::Vector2& anchorMin,
                                    Platform::Vector2& anchorMax) const {
  if (_ignoreLeftMargin) anchorMin.X = 0;
  if (_ignoreBottomMargin) anchorMin.Y = 0;
  if (_ignoreRightMargin) anchorMax.X = 1;
  if (_ignoreTopMargin) anchorMax.Y = 1;
}

void SafeAreaManager::Refresh() {
  const Platform::ScreenArea raw = GetSafeArea();
  if (raw == _lastRawSafeArea) return;
  _lastRawSafeArea = raw;
  const Platform::Screen& device = Platform::Host::Current().Device().Screen;
  const Platform::Vector2 screen{static_cast<float>(device.Width),
                                 static_cast<float>(device.Height)};
  const Platform::ScreenArea area = AddOffsets(raw, screen);
  Platform::Vector2 min{area.X / screen.X, area.Y / screen.Y};
  Platform::Vector2 max{(area.X + area.Width) / screen.X, (area.Y + area.Height) / screen.Y};
  AdjustMargins(min, max);
  _currentSafeArea = {min, max};
  _currentScreenArea = ScreenWithin(_currentSafeArea);
  SafeAreaChangedEvent.Invoke({_currentSafeArea, _currentScreenArea});
  GLog::Info(
      Base::Format("New safe area applied. Safe Area: x1={0}, y1={1}, x2={2}, y2={3}, "
                   "original screen size: w={4}, h={5}",
                   min.X, min.Y, max.X, max.Y, device.Width, device.Height));
}

void SafeAreaManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_ignoreTopMargin, _ignoreBottomMargin, _ignoreLeftMargin, _ignoreRightMargin,
                _topMarginOffset, _bottomMarginOffset, _leftMarginOffset, _rightMarginOffset));
}

void SafeArea::CustomStart() {
  SceneObject::CustomStart();
  auto* const manager = Services().SafeAreaManager();
  if (!manager) return;
  OnSafeAreaChange(manager->CurrentSafeArea(), manager->CurrentScreenArea());
  manager->SafeAreaChangedEvent.SubscribeOnceAsWeak({this, &SafeArea::OnSafeAreaChanged});
}

void SafeArea::OnSafeAreaChange(const Corners& safeArea, const Corners& /*screenRect*/) {
  _rectTransform->SetAnchors(safeArea.Min, safeArea.Max);
}

void SafeArea::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_rectTransform));
}

void ScreenArea::OnSafeAreaChange(const Corners& /*safeArea*/, const Corners& screenRect) {
  _rectTransform->SetAnchors(screenRect.Min, screenRect.Max);
  _rectTransform->SetOffsetMin({-1, -1});
  _rectTransform->SetOffsetMax({1, 1});
}

}  // namespace Brannick::Ui
