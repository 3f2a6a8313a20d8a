#include "screens/summons/battle_sets.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "model/items/items_inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/summons/inventory_items.h"
#include "ui/cards/items/item_card.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

Model::BattleSetModel& BattleSetDraft::Model() const {
  return SceneObject::Services().DataRoot()->BattleSets().Sets()[_index];
}

BattleSetDraft::Places BattleSetDraft::Saved() const {
  Places places;
  std::ranges::transform(Model().Slots(), places.begin(),
                         [](const auto& slot) { return slot.Item(); });
  return places;
}

void BattleSetDraft::DropMissingItems() {
  auto& inventory = SceneObject::Services().DataRoot()->CurrentPlayerItemsInventory();
  for (ItemPointer& item : _items) {
    if (item) item = inventory.Find(item->Data().Id());
  }
}

Sent BattleSetDraft::SendStateToServer(bool waitForResponse) const {
  Model().SetNewData(_items);
  return Model().SendStateToServer(SceneObject::Services(), waitForResponse);
}

void BattleSetDraft::SetFirstEmptyAsActive() {
  const auto* const empty = std::ranges::find(_items, nullptr);
  _activeSlot = empty == _items.end() ? -1 : static_cast<int32_t>(empty - _items.begin());
}

bool BattleSetDraft::CanInsertItemCard(const ItemPointer& item) const {
  return _activeSlot >= 0 && !_items[_activeSlot] && std::ranges::count(_items, item) == 0;
}

bool BattleSetDraft::InsertItemCard(const ItemPointer& item) {
  if (!CanInsertItemCard(item)) return false;
  _items[_activeSlot] = item;
  SetFirstEmptyAsActive();
  return true;
}

void BattleSetDraft::RemoveItemCard(const ItemPointer& item) {
  const auto* const held = std::ranges::find(_items, item);
  if (item && held != _items.end()) OnSlotClicked(static_cast<int32_t>(held - _items.begin()));
}

void BattleSetDraft::OnSlotClicked(int32_t slot) {
  _items[slot] = nullptr;
  _activeSlot = slot;
}

void BattleSetSlot::Setup(const State& state, Base::Callback<void()> onTapped) {
  _onTapped = std::move(onTapped);
  _slotEmptySwitch->SetState(!state.Item);
  _slotActive->SetState(state.IsSlotActive);
  _removeSwitch->SetState(state.IsEditing && state.Item);
  if (state.Item) _itemCard->Setup(state.Item);
}

void BattleSetSlot::OnClick() {
  if (const auto tell = _onTapped) tell();
}

void BattleSetSlot::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_itemCard, _slotEmptySwitch, _slotActive, _removeSwitch));
  fields.Press("OnClick", &BattleSetSlot::OnClick);
}

void BattleSet::Show(const BattleSetDraft& draft, bool isEditing, const OnTapped& onTapped) {
  for (int32_t i = 0; i < std::ssize(_slots) && i < std::ssize(draft.Items()); ++i) {
    _slots[i]->Setup({draft.Items()[i], isEditing && i == draft.ActiveSlot(), isEditing},
                     [onTapped, i] { onTapped(i); });
  }
}

void BattleSet::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_slots));
}

void BattleSetsEditor::CustomAwake() {
  SceneObject::CustomAwake();
  for (int32_t i = 0; i < std::ssize(_battleSets); ++i)
    _battleSets[i] = std::make_shared<BattleSetDraft>(i);
  _sets->SetupGridItemEvent.Add({this, [this](const auto&, auto&, int) { _isStale = true; }});
  _sets->Grid()->ShowPages().TargetIndexChangedEvent.Add(
      {this, &BattleSetsEditor::HandleSnapIndexChanged});
}

// In edit mode, unsaved changes are kept.
void BattleSetsEditor::Setup() {
  for (const auto& set : _battleSets)
    _isInEditMode ? set->DropMissingItems() : set->Load();
  if (!_isInEditMode) _sets->Setup({_battleSets.begin(), _battleSets.end()});
  SetsEditorStateChanged();
}

void BattleSetsEditor::ChangeCurrentSet(int32_t index, bool isInstant) {
  _sets->Grid()->Snap(std::clamp<int32_t>(index, 0, std::ssize(_battleSets) - 1), isInstant);
}

void BattleSetsEditor::HandleSnapIndexChanged(int index) {
  if (index < 0 || index >= std::ssize(_battleSets) || index == _currentSetIndex) return;
  _currentSetIndex = index;
  CurrentSet().SetFirstEmptyAsActive();
  SetsEditorStateChanged();
}

void BattleSetsEditor::SetEditMode(bool isOn) {
  if (std::exchange(_isInEditMode, isOn) == isOn) return;
  IsInEditModeChangedEvent.Invoke(Ostrel::Core::GenericEventArgs<bool>(isOn));
  SetsEditorStateChanged();
}

void BattleSetsEditor::ExitEditMode() {
  if (!_isInEditMode) return;
  for (const auto& set : _battleSets) {
    if (!set->IsChanged() && set->Index() != _currentSetIndex) continue;
    set->SendStateToServer(false).For(this).Else([this] { Setup(); });
  }
  SetEditMode(false);
}

// If the player leaves in edit mode, his changes are saved.
void BattleSetsEditor::CustomOnDisable() {
  ExitEditMode();
  SceneObject::CustomOnDisable();
}

bool BattleSetsEditor::CanInsertItemCard(const ItemPointer& item) const {
  return _isInEditMode && CurrentSet().CanInsertItemCard(item);
}

void BattleSetsEditor::InsertCard(const ItemPointer& item) {
  if (_isInEditMode && CurrentSet().InsertItemCard(item)) SetsEditorStateChanged();
}

void BattleSetsEditor::RemoveCard(const ItemPointer& item) {
  if (!_isInEditMode) return;
  CurrentSet().RemoveItemCard(item);
  SetsEditorStateChanged();
}

// The tap that starts edit mode doesn't remove an item.
void BattleSetsEditor::OnSlotClicked(int32_t slot) {
  if (!_isInEditMode && CurrentItems()[slot]) {
    CurrentSet().SetFirstEmptyAsActive();
  } else {
    CurrentSet().OnSlotClicked(slot);
  }
  _isInEditMode ? SetsEditorStateChanged() : EnterEditMode();
}

void BattleSetsEditor::SetsEditorStateChanged() {
  _isInEditModeBroadcast->SetState(_isInEditMode);
  _currentSetNumberLabel->SetText({_currentSetIndex + 1});
  UpdateCurrentSetNumberDisplayArrows();
  ShowSets();
  _battleItems->UpdateBattleItemsGridSlotsSelectionState();
  CurrentSetStateChangedEvent.Invoke(Ostrel::Core::GenericEventArgs<int32_t>(_currentSetIndex));
}

void BattleSetsEditor::UpdateCurrentSetNumberDisplayArrows() {
  _currentSetDisplayLeftArrowSwitch->SetState(_currentSetIndex > 0);
  _currentSetDisplayRightArrowSwitch->SetState(_currentSetIndex + 1 < std::ssize(_battleSets));
}

void BattleSetsEditor::ShowSets() {
  for (auto* const set : _sets->Object().GetAllInChildren<BattleSet>()) {
    const auto draft = set->Item();
    if (!draft) continue;
    set->Show(*draft, _isInEditMode && draft->Index() == _currentSetIndex,
              [this](int32_t slot) { OnSlotClicked(slot); });
  }
}

void BattleSetsEditor::OnLateUpdate() {
  if (std::exchange(_isStale, false)) ShowSets();
}

void BattleSetsEditor::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_sets, _currentSetNumberLabel, _isInEditModeBroadcast,
                _currentSetDisplayLeftArrowSwitch, _currentSetDisplayRightArrowSwitch));
  fields.SameObject(FIELDS(_battleItems));
  fields.Press("ShowPreviousSet", &BattleSetsEditor::ShowPreviousSet);
  fields.Press("ShowNextSet", &BattleSetsEditor::ShowNextSet);
  fields.Press("ExitEditMode", &BattleSetsEditor::ExitEditMode);
}

namespace {

// A mark for one of the sets, which shows whether this set is the current one. It may have a
// number.
class BattleSetsEditorSetNumberDisplayElement : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override {
    _index = parameters.ItemIndex;
    if (_indexLabel) _indexLabel->SetText({_index + 1});
    _editor->CurrentSetStateChangedEvent.SubscribeOnceAsWeak(
        {this, &BattleSetsEditorSetNumberDisplayElement::HandleCurrentSetStateChangedEvent});
    _isCurrentTeamSwitch->SetState(_index == _editor->CurrentSetIndex());
  }
  void HandleCurrentSetStateChangedEvent(const Ostrel::Core::GenericEventArgs<int32_t>& current) {
    _isCurrentTeamSwitch->SetState(_index == current.Data());
  }
  void Describe(Platform::Fields& fields) override {
    TemplateSpawnerConfigurableItem::Describe(fields);
    fields.Above(FIELDS(_editor));
    fields.SameObject(FIELDS(_isCurrentTeamSwitch));
    fields.Optional(FIELDS(_indexLabel));
  }

 private:
  Platform::Handle<BattleSetsEditor> _editor;
  Platform::Handle<TextSetter> _indexLabel;
  Platform::Handle<MultiSwitch> _isCurrentTeamSwitch;

  // Set at run time, not by layouts.
  int32_t _index = 0;
};

const Platform::Registered<BattleSetSlot, BattleSet, BattleSetsEditor,
                           BattleSetsEditorSetNumberDisplayElement>
    registered;
const Platform::Registered<BattleSetsGridCollection> sets("BattleSetsGridCollection");

}  // namespace
}  // namespace Brannick::Ui
