#pragma once

#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/tabs/tabs.h"

namespace Brannick::Ui {

struct TabButtonSlot {
  int Index = 0;
};

// One of a row of buttons, or dots, that stand for pages.
class TabButtonSlotGridCollectionSlot : public BasicGridCollectionSlot<TabButtonSlot> {
 public:
  TabButtonGeneric* Button() const { return _button.Get(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<TabButtonGeneric> _button;
};
using TabButtonSlotGridCollection = CollectionOf<TabButtonSlotGridCollectionSlot>;

// Has a button for each thing of a list whose things fill a page each, and keeps it in step with
// the page that is seen.
template <class T>
class TabsGridCollectionExtension : public GridCollectionExtension<T> {
 public:
  using typename GridCollectionExtension<T>::Items;

  int CurrentIndex() const { return std::max(_snap->CurrentTarget(), 0); }
  void IncrementIndex() { SelectButton(CurrentIndex() + 1); }
  void DecrementIndex() { SelectButton(CurrentIndex() - 1); }
  void SelectButton(int index) {
    if (index < 0 || static_cast<size_t>(index) >= _buttons.size()) return;
    MarkButton(index);
    if (index != CurrentIndex()) _snap->Snap(index, false);
  }

  void Describe(Platform::Fields& fields) override {
    GridCollectionExtension<T>::Describe(fields);
    fields(FIELDS(_grid, _snap));
    fields.Press("IncrementIndex", &TabsGridCollectionExtension::IncrementIndex);
    fields.Press("DecrementIndex", &TabsGridCollectionExtension::DecrementIndex);
  }

 protected:
  void InitializeInternal() override {
    GridCollectionExtension<T>::InitializeInternal();
    this->ItemsCollection().BeforeSetupEvent.Add(
        {this, &TabsGridCollectionExtension::OnBeforeSetup});
    _snap->OnSnapEndEvent.Add({this, &TabsGridCollectionExtension::OnSnapEnd});
    _grid->SetupGridItemEvent.Add({this, &TabsGridCollectionExtension::OnSetupButton});
  }

 private:
  using Click = Ostrel::Core::GenericEventArgs<TabButton*>;

  void OnBeforeSetup(const Items& items) {
    _buttons.assign(items.size(), nullptr);
    std::vector<std::shared_ptr<TabButtonSlot>> tabs;
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
      tabs.push_back(std::make_shared<TabButtonSlot>(TabButtonSlot{i}));
    _grid->Setup(std::move(tabs));
    MarkButton(CurrentIndex());
  }
  void OnSetupButton(const std::shared_ptr<TabButtonSlot>& tab,
                     GridCollectionSlot<TabButtonSlot>& slot, int) {
    TabButton* const button = static_cast<TabButtonSlotGridCollectionSlot&>(slot).Button();
    if (!button || static_cast<size_t>(tab->Index) >= _buttons.size()) return;
    _buttons[tab->Index] = button;
    button->ButtonClickedEvent.SubscribeOnceAsWeak(
        {this, &TabsGridCollectionExtension::OnButtonClicked});
  }
  void OnButtonClicked(const Click& click) { SelectButton(click.Data()->Index()); }
  void OnSnapEnd() { MarkButton(CurrentIndex()); }
  void MarkButton(int index) {
    for (int i = 0; i < static_cast<int>(_buttons.size()); ++i) {
      if (_buttons[i]) _buttons[i]->SetIsSelected(i == index);
    }
  }

  Platform::Handle<TabButtonSlotGridCollection> _grid;
  Platform::Handle<ScrollRectSnap> _snap;

  // At run time.
  std::vector<Platform::Handle<TabButton>> _buttons;
};

}  // namespace Brannick::Ui
