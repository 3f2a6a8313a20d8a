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
  // False, with an error in the log, when there is no tab of that index.
  bool SwitchToTab(int index, bool isInstant);
  void SwitchToTab(int index) { SwitchToTab(index, false); }
  template <class Enum>
  TabInstanceWithEnum<Enum>* TrySwitchingToTabWithEnum(Enum type, bool isInstant);

  // By its place; null when there is none.
  TabInstance* GetTabByIndex(int place) const;
  // By its index.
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

  // Null, with an error in the log, when there is none.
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

// The tabs lie in one place and show themselves.
class TabsViewConstantNoScroll : public TabsViewConstant {
 protected:
  bool TrySwitchToTabInternal(int index, bool isInstant) override;
};

// The tabs lie side by side in a scroll view. The player may also swipe.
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
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;  // over what is in the tabs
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
