/*
 * Moves the shared menus and scales the backgrounds when the open tab of the main screen changes.
 * CustomStart finds the two tabs and subscribes OnTabChanged, which picks between Pop with
 * ShowMenus, and HideMenus. The resting positions and scales are captured on the first hide or
 * pop, and later tweens end at these stored values, so an interrupted tween can't shift them.
 */
#include "ui/toolkit/animations/main_screen_tween.h"

#include "app/contract/main_screen.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MainScreenTween> registered;

}  // namespace

void MainScreenTween::CustomStart() {
  SceneObject::CustomStart();
  if (!_mainScreenTabsConstant) return;
  const auto find = [this](MainScreenType type) {
    return _mainScreenTabsConstant->FindTab<MainScreenType>(static_cast<int>(type));
  };
  // A tab set by the layout is kept. The lookup by type only fills an empty handle.
  if (!_homeTab) _homeTab = find(MainScreenType::Home);
  if (!_exploreTab) _exploreTab = find(MainScreenType::Explore);
  _mainScreenTabsConstant->TabChangedEvent.SubscribeOnceAsWeak(
      {this, &MainScreenTween::OnTabChanged}, true);
}

void MainScreenTween::OnTabChanged(const TabsViewTabChangedEventArgs& args) {
  // `NewTabIndex` is counted from 1, but `GetTabByIndex` counts from 0.
  TabInstance* const tab = _mainScreenTabsConstant->GetTabByIndex(args.NewTabIndex - 1);
  // Without this check, a repeated event for the open tab would restart its background from the
  // start scale.
  if (_previousTab == tab) return;
  _previousTab = tab;
  // The null test comes first because a missing tab would otherwise equal a `_homeTab` that was
  // not found.
  if (tab && _homeTab == tab) {
    Pop(_homeBackgroundComponents, _homeBackgroundScale, _homeBackgrounds);
    ShowMenus();
  } else if (tab && _exploreTab == tab) {
    Pop(_exploreBackgroundComponents, _exploreBackgroundScale, _exploreBackgrounds);
    ShowMenus();
  } else {
    HideMenus();
  }
}

// Stores where each menu rests and where it hides. With the default left delta of (-200, 0), a
// menu that rests at (100, 0) hides at (-100, 0).
void MainScreenTween::AddMenus(const List<Platform::CanvasGroup>& groups, Platform::Vector2 delta) {
  for (const auto& group : groups) {
    auto* const rectangle = group ? group->Transform().AsRectangle() : nullptr;
    if (!rectangle) continue;
    const Platform::Vector2 shown = rectangle->AnchoredPosition();
    _menus.push_back({group, shown, shown + delta, {}});
  }
}

void MainScreenTween::HideMenus() {
  // Changing from one foreign tab to another finds the menus already hidden and stops here.
  if (std::exchange(_menusHidden, true)) return;
  // The positions must be read before the first move below. Read later, they would record a hidden
  // or half-moved menu as its resting place.
  if (_menus.empty()) {
    AddMenus(_homeMenuComponentsLeft, _menuDeltaLeft);
    AddMenus(_homeMenuComponentsRight, _menuDeltaRight);
  }
  for (Menu& menu : _menus) {
    // A slide that is still running would carry the menu back to its shown position.
    menu.Slide.Kill();
    if (!menu.Group) continue;
    menu.Group->Transform().AsRectangle()->SetAnchoredPosition(menu.Hidden);
    menu.Group->SetAlpha(0);
    menu.Group->SetBlocksRayCasts(false);  // the hidden menu would block touches of the next tab
  }
}

void MainScreenTween::ShowMenus() {
  // The flag starts as false, so nothing slides until HideMenus has run once and filled `_menus`.
  // Switching between home and explore also leaves the menus alone.
  if (!std::exchange(_menusHidden, false)) return;
  for (Menu& menu : _menus) {
    if (!menu.Group) continue;
    menu.Group->SetBlocksRayCasts(true);
    // The alpha stays 0 until the tween reports its start, so the menu isn't made visible by this
    // call itself.
    menu.Slide =
        Platform::Tweens::AnchoredPosition(*menu.Group->Transform().AsRectangle(), menu.Shown,
                                           _menuAnimationDuration)
            .SetDelay(_menuAnimationDelay)
            .SetEase(_menuCurve)
            .OnStart({menu.Group.Get(), [group = menu.Group.Get()] { group->SetAlpha(1); }});
  }
}

void MainScreenTween::Pop(const List<Platform::RectTransform>& components,
                          const Platform::Vector3& from,
                          std::vector<Background>& backgrounds) const {
  // Captured once, before the scale is first changed. A background at scale 1 with the default
  // start of 1.08 jumps to 1.08 and shrinks back to 1.
  if (backgrounds.empty()) {
    for (const auto& rectangle : components) {
      if (rectangle) backgrounds.push_back({rectangle, rectangle->LocalScale(), {}});
    }
  }
  for (Background& background : backgrounds) {
    // Stopped before the scale is set, or the old tween would overwrite the start value.
    background.Pop.Kill();
    if (!background.Rectangle) continue;
    background.Rectangle->SetLocalScale(from);
    background.Pop = Platform::Tweens::Scale(*background.Rectangle, background.Scale,
                                             _backgroundAnimationDuration)
                         .SetDelay(_backgroundAnimationDelay)
                         .SetEase(_backgroundCurve);
  }
}

void MainScreenTween::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_homeMenuComponentsLeft, _homeMenuComponentsRight,
                         _homeBackgroundComponents, _exploreBackgroundComponents));
  fields(FIELDS(_menuDeltaLeft, _menuDeltaRight, _menuAnimationDuration, _menuAnimationDelay,
                _menuCurve, _homeBackgroundScale, _exploreBackgroundScale,
                _backgroundAnimationDuration, _backgroundAnimationDelay, _backgroundCurve));
  fields.Above(FIELDS(_mainScreenTabsConstant));
  fields.Optional(FIELDS(_homeTab, _exploreTab));
}

}  // namespace Brannick::Ui
