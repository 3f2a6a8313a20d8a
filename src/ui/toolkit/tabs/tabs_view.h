#pragma once

#include "platform/content/arrangement.h"
#include "ui/toolkit/tabs/tabs.h"

namespace Platform {
class CanvasGroup;
}

namespace Brannick::Ui {

class ScrollRectSnap;

struct TabsViewTabChangedEventArgs : Ostrel::Core::EventArgs {
  explicit TabsViewTabChangedEventArgs(int index) : NewTabIndex(index) {}
  int NewTabIndex;
};

// Shows one of its tabs, and marks its button.
class TabsViewConstant : public ExtendedBehaviour {
 public:
  // Returns false if the tab can't be selected. If there is no tab with this index, also logs an
  // error.
  bool SwitchToTab(int index, bool isInstant);
  void SwitchToTab(int index) { SwitchToTab(index, false); }
  template <class Enum>
  TabInstanceWithEnum<Enum>* TrySwitchingToTabWithEnum(Enum type, bool isInstant);

  // Returns the tab at this position in the list, or null.
  TabInstance* GetTabByIndex(int index) const;
  // Returns the tab with this index, or null.
  template <class Enum>
  TabInstanceWithEnum<Enum>* FindTab(int index) const;

  void NotifyButtons(int selectedPlace);
  void NotifyButtonsByButtonIndex(int index) const;

  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<TabsViewTabChangedEventArgs> TabChangedEvent;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  virtual bool TrySwitchToTabInternal(int index, bool isInstant) = 0;

  // Returns null and logs an error if there is no such tab.
  TabInstance* FindTabOrLog(int index) const;
  TabsViewTabSet::List Tabs() const;

 private:
  using Click = Ostrel::Core::GenericEventArgs<TabButton*>;
  void OnButtonClicked(const Click& click) { SwitchToTab(click.Data()->Index(), false); }
  void ShowChange(int index) const;

  Platform::Handle<TabsViewTabSet> _tabSet;
  Platform::Handle<TabsViewButtonSet> _buttonSet;
  int _defaultTabOnStart = -1;
  Platform::Handle<MultiSwitch> _tabChangedSwitch;
};

// For tabs at the same position, of which only one is visible.
class TabsViewConstantNoScroll : public TabsViewConstant {
 protected:
  bool TrySwitchToTabInternal(int index, bool isInstant) override;
};

// For tabs that are side by side in a scroll view. The player can also swipe.
class TabsViewConstantScrollable : public TabsViewConstant, public Platform::IArranger {
 public:
  bool IsMoving() const;
  void Arrange(Platform::UnplacedObjects& open) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  bool TrySwitchToTabInternal(int index, bool isInstant) override;

 private:
  void SetInteractable(bool isInteractable) const;
  void OnDragStart() { SetInteractable(false); }
  void OnSnapEnd() { SetInteractable(true); }

  Platform::Handle<ScrollRectSnap> _scrollRectSnap;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;  // on the content of the tabs
};

template <class Enum>
TabInstanceWithEnum<Enum>* TabsViewConstant::TrySwitchingToTabWithEnum(Enum type, bool isInstant) {
  auto* const tab = FindTab<Enum>(static_cast<int>(type));
  return tab && SwitchToTab(tab->Index(), isInstant) ? tab : nullptr;
}

template <class Enum>
TabInstanceWithEnum<Enum>* TabsViewConstant::FindTab(int index) const {
  for (const auto& each : Tabs()) {
    auto* const tab = dynamic_cast<TabInstanceWithEnum<Enum>*>(each.Get());
    if (tab && tab->Index() == index) return tab;
  }
  return nullptr;
}

}  // namespace Brannick::Ui
