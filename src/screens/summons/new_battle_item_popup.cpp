/*
 * Steps through a list of battle items, showing a tooltip and a picture for each. Setup starts at
 * index 0, and the continue button asks for the index after _current. ShowNewItemScreen does the
 * rest: it skips what can't be shown, records the shown item in the local data, and closes the
 * popup at the end of the list.
 */
#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/item_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/battle_consumable_tooltip.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

// Explains new battle items one after the other, and remembers that the player has seen them.
class NewBattleItemPopup : public PanelOf<NewBattleItemPopupConfig> {
 public:
  NewBattleItemPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnContinueButtonPressed() { ShowNewItemScreen(_current + 1); }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_tooltip, _image));
    fields.Press("OnContinueButtonPressed", &NewBattleItemPopup::OnContinueButtonPressed);
  }

 protected:
  void Setup(NewBattleItemPopupConfig& config) override {
    // Kept in the popup, because the button reads the items long after Setup has returned.
    _items = config.NewItems;
    // All pictures are requested up front, so that later steps needn't start loading theirs only
    // when shown.
    for (const BattleItem& item : _items)
      if (item.ItemTemplate) PreloadFile(item.ItemTemplate->Data().Infographic());
    ShowNewItemScreen(0);
  }

 private:
  // Shows the first item from this index on that has a picture, or closes the popup.
  void ShowNewItemScreen(size_t index) {
    const auto hasNoPicture = [](const BattleItem& item) {
      return !item.ItemTemplate || item.ItemTemplate->Data().Infographic() == 0;
    };
    // With three items of which the second has no picture, the first press asks for index 1 and
    // shows index 2. The next press asks for 3, which is the size, and closes the popup. An empty
    // list closes it at once. Skipped items aren't recorded as seen.
    while (index < _items.size() && hasNoPicture(_items[index]))
      ++index;
    _current = index;
    if (index >= _items.size()) return Close();
    const BattleItem& item = _items[index];
    _tooltip->Show(item, {});
    ShowFile(*_image, item.ItemTemplate->Data().Infographic());
    const uint16_t id = item.ItemTemplate->Data().Id();
    Services().LocalData()->SeenItemTooltips().Modify([id](std::vector<uint16_t>& seen) {
      // Keeps each id once, even if the item is shown again.
      if (std::ranges::count(seen, id) == 0) seen.push_back(id);
    });
  }

  Platform::Handle<BattleConsumableTooltip> _tooltip;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;

  // Set at run time, not by layouts.
  std::vector<BattleItem> _items;
  size_t _current = 0;
};

const Platform::Registered<NewBattleItemPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
