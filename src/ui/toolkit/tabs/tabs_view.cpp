#include "ui/toolkit/tabs/tabs_view.h"

#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "services/log/glog.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TabsViewConstant, TabsViewConstantNoScroll, TabsViewConstantScrollable>
    registered;

// Stretches a rectangle over the height of its parent, and over a part of its width, given as
// fractions.
void Span(Platform::RectTransform& rectangle, float from, float to) {
  rectangle.SetAnchors({from, 0}, {to, 1});
  rectangle.SetAnchoredPosition({});
  rectangle.SetSizeDelta({});
}

}  // namespace

TabsViewTabSet::List TabsViewConstant::Tabs() const {
  return _tabSet ? _tabSet->Tabs() : TabsViewTabSet::List();
}

void TabsViewConstant::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (!_buttonSet) return;
  for (const auto& button : _buttonSet->Buttons()) {
    if (!button) continue;
    button->ButtonClickedEvent.SubscribeOnceAsWeak({this, &TabsViewConstant::OnButtonClicked},
                                                   true);
  }
}

void TabsViewConstant::CustomStart() {
  ExtendedBehaviour::CustomStart();
  if (_defaultTabOnStart != -1) SwitchToTab(_defaultTabOnStart, true);
}

bool TabsViewConstant::SwitchToTab(int index, bool isInstant) {
  if (!TrySwitchToTabInternal(index, isInstant)) return false;
  ShowChange(index);
  return true;
}

void TabsViewConstant::ShowChange(int index) const {
  const auto tabs = Tabs();
  for (size_t i = 0; _tabChangedSwitch && i < tabs.size(); ++i) {
    if (tabs[i] && tabs[i]->Index() == index) {
      return _tabChangedSwitch->SetState(static_cast<int>(i));
    }
  }
}

TabInstance* TabsViewConstant::GetTabByIndex(int index) const {
  const auto tabs = Tabs();
  return index >= 0 && static_cast<size_t>(index) < tabs.size() ? tabs[index].Get() : nullptr;
}

TabInstance* TabsViewConstant::FindTabOrLog(int index) const {
  for (const auto& tab : Tabs()) {
    if (tab && tab->Index() == index) return tab.Get();
  }
  GLog::Error("Could not snap to tab: could not find tab with given index", this,
              {Base::Format("Index: {0}", index)});
  return nullptr;
}

void TabsViewConstant::NotifyButtons(int selectedPlace) {
  if (!_buttonSet) return;
  const auto buttons = _buttonSet->Buttons();
  for (size_t i = 0; i < buttons.size(); ++i) {
    if (buttons[i]) buttons[i]->SetIsSelected(static_cast<int>(i) == selectedPlace);
  }
  if (selectedPlace < 0 || static_cast<size_t>(selectedPlace) >= buttons.size()) return;
  if (const auto& selected = buttons[selectedPlace]) {
    TabChangedEvent.Invoke(TabsViewTabChangedEventArgs(selected->Index()));
  }
}

void TabsViewConstant::NotifyButtonsByButtonIndex(int index) const {
  if (!_buttonSet) return;
  for (const auto& button : _buttonSet->Buttons()) {
    if (button) button->SetIsSelected(button->Index() == index);
  }
}

void TabsViewConstant::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_tabSet, _buttonSet));
  fields(FIELDS(_defaultTabOnStart));
  fields.Optional(FIELDS(_tabChangedSwitch));
  fields.Call<TabsViewConstant, void, int>("SwitchToTab", &TabsViewConstant::SwitchToTab);
}

bool TabsViewConstantNoScroll::TrySwitchToTabInternal(int index, bool isInstant) {
  const TabInstance* const shown = FindTabOrLog(index);
  if (!shown || !shown->CanGetSelected()) return false;
  for (const auto& tab : Tabs()) {
    if (tab) tab->SetState(tab == shown, isInstant);
  }
  NotifyButtonsByButtonIndex(index);
  return true;
}

void TabsViewConstantScrollable::CustomAwake() {
  TabsViewConstant::CustomAwake();
  if (!_scrollRectSnap) return;
  _scrollRectSnap->TargetIndexChangedEvent.Add(
      {static_cast<TabsViewConstant*>(this), &TabsViewConstant::NotifyButtons});
  _scrollRectSnap->OnDragStartEvent.Add({this, &TabsViewConstantScrollable::OnDragStart});
  _scrollRectSnap->OnSnapEndEvent.Add({this, &TabsViewConstantScrollable::OnSnapEnd});
}

bool TabsViewConstantScrollable::TrySwitchToTabInternal(int index, bool isInstant) {
  const TabInstance* const shown = FindTabOrLog(index);
  if (!shown) return false;
  _scrollRectSnap->Snap(&shown->TabRoot(), isInstant);
  if (isInstant) NotifyButtons(_scrollRectSnap->CurrentTarget());
  return true;
}

bool TabsViewConstantScrollable::IsMoving() const {
  return _scrollRectSnap && _scrollRectSnap->IsMoving();
}

// Allows or blocks taps in the tabs, which look the same in both cases.
void TabsViewConstantScrollable::SetInteractable(bool isInteractable) const {
  if (_canvasGroup) _canvasGroup->SetBlocksRayCasts(isInteractable);
}

// Places the tabs side by side on the content, each as large as the view.
void TabsViewConstantScrollable::Arrange(Platform::UnplacedObjects& open) {
  auto* const scroll =
      _scrollRectSnap ? _scrollRectSnap->Object().Get<Platform::ScrollView>() : nullptr;
  if (!scroll || !scroll->Content() || !open.erase(&scroll->Content()->Object())) return;
  Platform::GameObject& content = scroll->Content()->Object();
  const auto tabs = Tabs();
  const auto count = static_cast<float>(std::max(tabs.size(), size_t{1}));
  content.SetParent(&scroll->Viewport().Object(), false);
  Span(*scroll->Content(), 0, count);
  scroll->SetScrollsVertically(false);
  if (!_canvasGroup) _canvasGroup = &content.GetOrAdd<Platform::CanvasGroup>();
  for (size_t i = 0; i < tabs.size(); ++i) {
    if (!tabs[i] || !open.erase(&tabs[i]->Object())) continue;
    tabs[i]->Object().SetParent(&content, false);
    const auto place = static_cast<float>(i);
    Span(*tabs[i]->Transform().AsRectangle(), place / count, (place + 1) / count);
  }
}

void TabsViewConstantScrollable::Describe(Platform::Fields& fields) {
  TabsViewConstant::Describe(fields);
  fields(FIELDS(_scrollRectSnap));
  fields.Optional(FIELDS(_canvasGroup));
}

}  // namespace Brannick::Ui
