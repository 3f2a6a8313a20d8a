#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class TabInstance;
class TabsViewConstant;
struct TabsViewTabChangedEventArgs;

// Animates the home and explore tabs of the main screen. Both tabs share the menus at the sides,
// which slide in when the player comes back from another tab. When one of the two tabs opens, its
// background changes its size.
class MainScreenTween : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  template <class T>
  using List = std::vector<Platform::Handle<T>>;
  struct Menu {
    Platform::Handle<Platform::CanvasGroup> Group;
    Platform::Vector2 Shown;
    Platform::Vector2 Hidden;
    Platform::Tween Slide;
  };
  struct Background {
    Platform::Handle<Platform::RectTransform> Rectangle;
    Platform::Vector3 Scale;
    Platform::Tween Pop;
  };

  void OnTabChanged(const TabsViewTabChangedEventArgs& args);
  void AddMenus(const List<Platform::CanvasGroup>& groups, Platform::Vector2 delta);
  void ShowMenus();
  void HideMenus();
  void Pop(const List<Platform::RectTransform>& components, const Platform::Vector3& from,
           std::vector<Background>& backgrounds) const;

  List<Platform::CanvasGroup> _homeMenuComponentsLeft;
  List<Platform::CanvasGroup> _homeMenuComponentsRight;
  Platform::Vector2 _menuDeltaLeft{-200, 0};
  Platform::Vector2 _menuDeltaRight{200, 0};
  float _menuAnimationDuration = 0.25F;
  float _menuAnimationDelay = 0.1F;
  Platform::Curve _menuCurve = Platform::Curve::Smooth();
  List<Platform::RectTransform> _homeBackgroundComponents;
  List<Platform::RectTransform> _exploreBackgroundComponents;
  Platform::Vector3 _homeBackgroundScale{1.08F, 1.08F, 1};
  Platform::Vector3 _exploreBackgroundScale{1.08F, 1.08F, 1};
  float _backgroundAnimationDuration = 0.4F;
  float _backgroundAnimationDelay = 0;
  Platform::Curve _backgroundCurve = Platform::Curve::Smooth();
  Platform::Handle<TabsViewConstant> _mainScreenTabsConstant;
  Platform::Handle<TabInstance> _homeTab;
  Platform::Handle<TabInstance> _exploreTab;

  // Set at run time, not by layouts. The original positions and scales are stored once, before the
  // first animation.
  Platform::Handle<TabInstance> _previousTab;
  std::vector<Menu> _menus;
  std::vector<Background> _homeBackgrounds;
  std::vector<Background> _exploreBackgrounds;
  bool _menusHidden = false;
};

}  // namespace Brannick::Ui
