#pragma once

#include "data/tables/static/enumerations.h"
#include "ui/toolkit/lists/selection.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Brannick::Model {
class HeroInstance;
}

namespace Brannick::Ui {

// A row of buttons with which the player filters a list of heroes.
class GenericFilter : public SceneObject {
 public:
  using Heroes = std::vector<std::shared_ptr<Model::HeroInstance>>;

  // Creates the buttons.
  virtual void Spawn() = 0;
  // Without a selection all heroes stay.
  virtual void ApplyFilters(Heroes& heroes) const = 0;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> SelectedFiltersChangedEvent;
};

template <class T>
class Filter : public GenericFilter {
 public:
  using ItemPointer = std::shared_ptr<T>;
  using Items = std::vector<ItemPointer>;

  const Items& Spawned() const { return _spawned; }
  const Items& Selected() const { return _selected; }
  // Selects items without raising an event.
  void SetSelectedItems(const Items& values) {
    Items chips;
    for (const ItemPointer& value : values) {
      const auto chip =
          std::ranges::find_if(_spawned, [&](const auto& each) { return *each == *value; });
      if (chip != _spawned.end()) chips.push_back(*chip);
    }
    _selected = chips;
    SelectableGrid().SetSelectedItems(std::move(chips));
  }

 protected:
  virtual ExtendableGridCollection<T>& Grid() const = 0;
  // Returns the component that lets the player select buttons. If the layout has none, adds one
  // that allows several selected buttons.
  SelectableGridCollectionExtension<T>& SelectableGrid() const {
    using Selection = SelectableGridCollectionExtension<T>;
    if (auto* const drawn = Grid().Object().template Get<Selection>()) return *drawn;
    auto& selection = Grid().template Get<Selection>();
    selection.SetMultipleSelection(true);
    return selection;
  }

  void CustomOnEnable() override {
    GenericFilter::CustomOnEnable();
    SelectableGrid().SelectedSlotChangedEvent.Add(Handler());
  }
  void CustomOnDisable() override {
    SelectableGrid().SelectedSlotChangedEvent.Remove(Handler());
    GenericFilter::CustomOnDisable();
  }
  virtual void OnSelectedFilterChanged(const ItemPointer& /*item*/, bool /*isAdded*/) {
    _selected = SelectableGrid().SelectedItems();
    SelectedFiltersChangedEvent.Invoke({});
  }
  void Show(Items chips) {
    _spawned = std::move(chips);
    Grid().Setup(_spawned);
    SetSelectedItems(Items(_selected));
  }

 private:
  using Changed = decltype(SelectableGridCollectionExtension<T>::SelectedSlotChangedEvent);
  typename Changed::Handler Handler() { return {this, &Filter::OnSelectedFilterChanged}; }

  Items _spawned;
  Items _selected;
};

// A colour to filter heroes by. None means all colours.
struct ColorFilterConfig {
  Tables::HeroColor Color = Tables::HeroColor::None;
  bool operator==(const ColorFilterConfig&) const = default;
};

class ColorFilterSlotSelectableGridCollectionSlot
    : public SelectableGridCollectionSlot<ColorFilterConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<MultiSwitch> _allSwitch;
  Platform::Handle<MultiSwitch> _spriteSwitch;
};
using ColorFilterSlotGridCollection =
    ShortCollectionOf<ColorFilterSlotSelectableGridCollectionSlot>;
using ColorFilterSlotSelectableGridCollectionExtension =
    SelectableGridCollectionExtension<ColorFilterConfig>;

// Shows a colour that can't be selected.
class HeroColorGridCollectionSlot : public BasicGridCollectionSlot<ColorFilterConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<MultiSwitch> _spriteSwitch;
};

class ColorFilter : public Filter<ColorFilterConfig> {
 public:
  void Spawn() override;
  void ApplyFilters(Heroes& heroes) const override;
  void Describe(Platform::Fields& fields) override;

 protected:
  ExtendableGridCollection<ColorFilterConfig>& Grid() const override { return *_filter; }
  void OnSelectedFilterChanged(const ItemPointer& item, bool isAdded) override;

 private:
  Platform::Handle<ColorFilterSlotGridCollection> _filter;
  bool _includeAll = true;
  bool _alwaysOneMustBeSelected = false;
};

struct HeroClassFilterConfig {
  Tables::HeroClass HeroClass = Tables::HeroClass::None;
  bool operator==(const HeroClassFilterConfig&) const = default;
};

class HeroClassFilterSlotSelectableGridCollectionSlot
    : public SelectableGridCollectionSlot<HeroClassFilterConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
};
using HeroClassFilterSlotGridCollection =
    ShortCollectionOf<HeroClassFilterSlotSelectableGridCollectionSlot>;
using HeroClassFilterSlotSelectableGridCollectionExtension =
    SelectableGridCollectionExtension<HeroClassFilterConfig>;

class HeroClassFilter : public Filter<HeroClassFilterConfig> {
 public:
  void Spawn() override;
  void ApplyFilters(Heroes& heroes) const override;
  void Describe(Platform::Fields& fields) override;

 protected:
  ExtendableGridCollection<HeroClassFilterConfig>& Grid() const override { return *_filter; }

 private:
  Platform::Handle<HeroClassFilterSlotGridCollection> _filter;
};

}  // namespace Brannick::Ui
