/*
 * Holds one BattleSetDraft of set 0 and lets two views change it: the item list, through the
 * IBattleSetEditor methods, and the slots, through a tap callback. Each change goes into the draft
 * first, and then Refresh() shows the draft in both views, so neither view is the source of the
 * set. The server gets the draft when SendToServerAndClose runs.
 */
#include "app/contract/panel_behaviour.h"
#include "data/tables/player/inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/summons/battle_sets.h"
#include "screens/summons/inventory_items.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

// Edits the first battle set right before a battle. If the player leaves without confirming, his
// changes are discarded.
class EditBattleSetPanel : public PanelOf<EditBattleSetPanelConfig>, public IBattleSetEditor {
 public:
  void SendToServerAndClose() {
    // Close waits in the continuation, so the panel stays open while the request is under way.
    _draft.SendStateToServer(true).For(this).Then([this] { Close(); });
  }

  // The item list marks and accepts items only if its editor is in edit mode, and this panel has
  // no other mode.
  bool IsInEditMode() const override { return true; }
  const Places& CurrentItems() const override { return _draft.Items(); }
  bool CanInsertItemCard(const ItemPointer& item) const override {
    return _draft.CanInsertItemCard(item);
  }
  void InsertCard(const ItemPointer& item) override {
    _draft.InsertItemCard(item);
    Refresh();
  }
  void RemoveCard(const ItemPointer& item) override {
    _draft.RemoveItemCard(item);
    Refresh();
  }
  void OnItemRefused() const override { Toast("T_BATTLE_ITEM_DECK_FULL"); }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_battleSet, _battleItems));
    fields.Press("SendToServerAndClose", &EditBattleSetPanel::SendToServerAndClose);
  }

 protected:
  void Setup(EditBattleSetPanelConfig&) override {
    _draft.Load();
    _draft.SetFirstEmptyAsActive();
    // Builds the list from the inventory. Refresh() alone only updates the marks in it.
    _battleItems->Refresh();
    Refresh();
  }

 private:
  void Refresh() {
    _battleSet->Show(_draft, true, [this](int32_t slot) {
      _draft.OnSlotClicked(slot);
      Refresh();
    });
    _battleItems->UpdateBattleItemsGridSlotsSelectionState();
  }

  Platform::Handle<BattleSet> _battleSet;
  Platform::Handle<InventoryScreenTabData> _battleItems;

  // Set at run time, not by layouts.
  BattleSetDraft _draft;
};

const Platform::Registered<EditBattleSetPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
