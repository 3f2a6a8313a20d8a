#pragma once

#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/tabs/tabs.h"

namespace Brannick::Ui {

struct TabButtonSlot {
  int Index = 0;
};

// One of a row of buttons, or dots, each of which stands for a page.
class TabButtonSlotGridCollectionSlot : public BasicGridCollectionSlot<TabButtonSlot> {
 public:
  TabButtonGeneric* Button() const { return _button.Get(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<TabButtonGeneric> _button;
};
using TabButtonSlotGridCollection = ShortCollectionOf<TabButtonSlotGridCollectionSlot>;

// Shows a list page by page, with one item on each page, and marks the button of the visible page.
template <class T>
class TabsGridCollectionExtension : public GridCollectionExtension<T> {
 public:
  using typename GridCollectionExtension<T>::Items;

  int CurrentIndex() const { return _snap ? std::max(_snap->CurrentTarget(), 0) : 0; }
  void IncrementIndex() { SelectButton(CurrentIndex() + 1); }
  void DecrementIndex() { SelectButton(CurrentIndex() - 1); }
  void SelectButton(int index) {
    if (!_snap || index < 0 || index >= _count || index == CurrentIndex()) return;
    MarkButton(index);
    _snap->Snap(index, false);
  }

  void Describe(Platform::Fields& fields) override {
    GridCollectionExtension<T>::Describe(fields);
    fields(FIELDS(_grid));
    fields.Optional(FIELDS(_snap));
    fields.Press("Previous", &TabsGridCollectionExtension::DecrementIndex);
    fields.Press("Next", &TabsGridCollectionExtension::IncrementIndex);
  }

 protected:
  void InitializeInternal() override {
    GridCollectionExtension<T>::InitializeInternal();
    if (!_snap && this->ItemsCollection().Grid()) {
      _snap = &this->ItemsCollection().Grid()->ShowPages();
    }
    this->ItemsCollection().BeforeSetupEvent.Add(
        {this, &TabsGridCollectionExtension::OnBeforeSetup});
    if (_snap) _snap->OnSnapEndEvent.Add({this, &TabsGridCollectionExtension::OnSnapEnd});
    if (_grid) _grid->SetupGridItemEvent.Add({this, &TabsGridCollectionExtension::OnSetupButton});
  }

 private:
  using Click = Ostrel::Core::GenericEventArgs<TabButton*>;

  void OnBeforeSetup(const Items& items) {
    _count = static_cast<int>(items.size());
    _buttons.clear();
    if (!_grid) return;
    std::vector<std::shared_ptr<TabButtonSlot>> tabs;
    for (int i = 0; i < _count; ++i)
      tabs.push_back(std::make_shared<TabButtonSlot>(TabButtonSlot{i}));
    _grid->Setup(std::move(tabs));
  }
  void OnSetupButton(const std::shared_ptr<TabButtonSlot>&, GridCollectionSlot<TabButtonSlot>& slot,
                     int index) {
    TabButton* const button = static_cast<TabButtonSlotGridCollectionSlot&>(slot).Button();
    if (!button) return;
    _buttons.emplace_back(button);
    button->SetIsSelected(index == CurrentIndex());
    button->ButtonClickedEvent.SubscribeOnceAsWeak(
        {this, &TabsGridCollectionExtension::OnButtonClicked});
  }
  void OnSnapEnd() { MarkButton(CurrentIndex()); }
  void OnButtonClicked(const Click& click) { SelectButton(click.Data()->Index()); }
  void MarkButton(int index) {
    const auto buttons = _buttons;
    for (const auto& button : buttons) {
      if (button) button->SetIsSelected(button->Index() == index);
    }
  }

  Platform::Handle<TabButtonSlotGridCollection> _grid;
  Platform::Handle<ScrollRectSnap> _snap;  // if unset, `LoopGrid::ShowPages` provides it

  // Set at run time, not by layouts.
  int _count = 0;
  std::vector<Platform::Handle<TabButton>> _buttons;
};

}  // namespace Brannick::Ui
