#include "ui/toolkit/lists/hero_filters.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "platform/fields/class_info.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ColorFilterSlotSelectableGridCollectionSlot, HeroColorGridCollectionSlot,
                           GenericFilter, ColorFilter,
                           HeroClassFilterSlotSelectableGridCollectionSlot, HeroClassFilter>
    registered;
const Platform::Registered<ColorFilterSlotGridCollection> colors("ColorFilterSlotGridCollection");
const Platform::Registered<HeroClassFilterSlotGridCollection> classes(
    "HeroClassFilterSlotGridCollection");
const Platform::Registered<ColorFilterSlotSelectableGridCollectionExtension> colorChoice(
    "ColorFilterSlotSelectableGridCollectionExtension");
const Platform::Registered<HeroClassFilterSlotSelectableGridCollectionExtension> classChoice(
    "HeroClassFilterSlotSelectableGridCollectionExtension");

// There is one sprite for each colour. The first one, for `None`, means all colours.
int SpriteOf(const ColorFilterConfig& filter) {
  return static_cast<int>(filter.Color) + 1;
}

template <class Enum, class Config>
std::vector<std::shared_ptr<Config>> ChipsOf() {
  std::vector<std::shared_ptr<Config>> chips;
  for (const Base::EnumEntry& entry : Base::kEnumEntries<Enum>) {
    const auto value = static_cast<Enum>(entry.number);
    if (value != Enum::None) chips.push_back(std::make_shared<Config>(Config{value}));
  }
  return chips;
}

// Removes heroes that fit none of the selected entries. Without a selection all heroes stay.
template <class Config, class Fits>
void Keep(GenericFilter::Heroes& heroes, const std::vector<std::shared_ptr<Config>>& selected,
          const Fits& fits) {
  if (selected.empty()) return;
  std::erase_if(heroes, [&](const auto& hero) {
    const auto kind = hero->Template();  // keeps the template of an unknown hero alive
    return std::ranges::none_of(selected,
                                [&](const auto& entry) { return fits(*entry, kind->Data()); });
  });
}

}  // namespace

void ColorFilterSlotSelectableGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                            const ItemPointer& item) {
  _allSwitch->SetState(item->Color == Tables::HeroColor::None);
  _spriteSwitch->SetState(SpriteOf(*item));
}

void ColorFilterSlotSelectableGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields(FIELDS(_allSwitch, _spriteSwitch));
}

void HeroColorGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  _spriteSwitch->SetState(SpriteOf(*item));
}

void HeroColorGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_spriteSwitch));
}

void ColorFilter::Spawn() {
  auto chips = ChipsOf<Tables::HeroColor, ColorFilterConfig>();
  if (_includeAll) chips.insert(chips.begin(), std::make_shared<ColorFilterConfig>());
  Show(std::move(chips));
}

void ColorFilter::ApplyFilters(Heroes& heroes) const {
  Keep(heroes, Selected(), [](const ColorFilterConfig& entry, const auto& hero) {
    return entry.Color == Tables::HeroColor::None || entry.Color == hero.Color();
  });
}

void ColorFilter::OnSelectedFilterChanged(const ItemPointer& item, bool isAdded) {
  const bool isLast = !isAdded && Selected().size() <= 1;
  if (_alwaysOneMustBeSelected && isLast) return SetSelectedItems(Items(Selected()));
  Filter::OnSelectedFilterChanged(item, isAdded);
}

void ColorFilter::Describe(Platform::Fields& fields) {
  Filter::Describe(fields);
  fields(FIELDS(_filter, _includeAll, _alwaysOneMustBeSelected));
}

void HeroClassFilterSlotSelectableGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                                const ItemPointer& item) {
  const auto name = Services().DataRoot()->HeroesClassesNamesCache().Find(item->HeroClass);
  if (name) ShowFile(*_classImage, name->Data().IconFile());
}

void HeroClassFilterSlotSelectableGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields(FIELDS(_classImage));
}

void HeroClassFilter::Spawn() {
  Show(ChipsOf<Tables::HeroClass, HeroClassFilterConfig>());
}

void HeroClassFilter::ApplyFilters(Heroes& heroes) const {
  Keep(heroes, Selected(), [](const HeroClassFilterConfig& entry, const auto& hero) {
    return entry.HeroClass == hero.Class();
  });
}

void HeroClassFilter::Describe(Platform::Fields& fields) {
  Filter::Describe(fields);
  fields(FIELDS(_filter));
}

}  // namespace Brannick::Ui
