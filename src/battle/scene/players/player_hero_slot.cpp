/*
 * Links a slot of the row to a place in the player's team and carries out the dragging of its
 * card. After `AttachToHeroesTeams`, a change of the place is passed to the row, which clears the
 * slot and calls `Setup` with a new card or null. `OnStartHold` begins a drag, `OnUpdate` moves
 * the slot with the pointer, and `OnEndHold` puts the slot back before the row decides where the
 * hero goes.
 */
#include "battle/scene/players/player_hero_slot.h"

#include "battle/scene/players/player_hero.h"
#include "battle/scene/players/player_heroes.h"
#include "model/heroes/heroes_teams.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/input.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattlePlayerHeroSlot> registered;

}  // namespace

void VanticBattlePlayerHeroSlot::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_slotNotEmptyBroadcast, _slotSelectedSwitch, _isInPreBattleBroadcast, _heroSocket,
                _emptySlotBumpBehaviour));
  fields.Optional(FIELDS(_tutorialTag));
  fields.Press("OnSlotClicked", &VanticBattlePlayerHeroSlot::OnSlotClicked);
}

void VanticBattlePlayerHeroSlot::AttachToHeroesTeams(VanticPlayerHeroes& row,
                                                     Model::PlayerHeroesTeamHeroSlot& place) {
  // Without this, a slot that is attached again would keep its subscription to the previous place.
  DetachFromHeroesTeams();
  _row = &row;
  _preBattleModel = &place;
  place.HeroInstanceChangedEvent.SubscribeOnceAsWeak(
      {this, &VanticBattlePlayerHeroSlot::HandleHeroInstanceChangedEvent});
}

void VanticBattlePlayerHeroSlot::HandleHeroInstanceChangedEvent(const Ostrel::Core::EventArgs&) {
  if (_row) _row->NotifyOnSlotHeroInstanceChanged(*this);
}

void VanticBattlePlayerHeroSlot::DetachFromHeroesTeams() {
  if (!_preBattleModel) return;
  _preBattleModel->HeroInstanceChangedEvent.Unsubscribe(
      {this, &VanticBattlePlayerHeroSlot::HandleHeroInstanceChangedEvent});
  // From now on `HeroInstance` returns null, so taps and holds have no effect.
  _preBattleModel = nullptr;
}

void VanticBattlePlayerHeroSlot::Setup(VanticBattlePlayerHero* card, bool isInPreBattle) {
  _battleHero = card;
  _slotNotEmptyBroadcast->SetState(card != nullptr);
  _isInPreBattleBroadcast->SetState(isInPreBattle);
  // Tags count from 1: the slot with sibling index 0 gets "_1".
  if (_tutorialTag) _tutorialTag->SetupTag("_" + std::to_string(Object().SiblingIndex() + 1));
  if (!isInPreBattle) SetSelectionState(false);
  if (card) card->Transform().AsRectangle()->SetAnchoredPosition({});
}

// Call this before `Setup` replaces a card, because `Setup` only overwrites the handle and doesn't
// return the old card.
void VanticBattlePlayerHeroSlot::Clear() {
  const auto card = std::exchange(_battleHero, {});
  if (card) card->ReturnToPool();
}

void VanticBattlePlayerHeroSlot::SetSelectionState(bool isSelected) const {
  _slotSelectedSwitch->SetState(isSelected);
}

void VanticBattlePlayerHeroSlot::Bump() const {
  if (!_battleHero) _emptySlotBumpBehaviour->Bump();
}

VanticBattlePlayerHeroSlot::HeroPointer VanticBattlePlayerHeroSlot::HeroInstance() const {
  return _preBattleModel ? _preBattleModel->Hero() : nullptr;
}

void VanticBattlePlayerHeroSlot::OnSlotClicked() {
  if (!_preBattleModel || !_row) return;
  _row->OnSlotClicked(*this);
  if (_tutorialTag) _tutorialTag->OnClick();
}

void VanticBattlePlayerHeroSlot::OnStartHold() {
  // If there is a hero, `_row` has been set too, because `AttachToHeroesTeams` sets both.
  if (!HeroInstance() || _dragging) return;
  _dragging = true;
  _siblingIndex = Object().SiblingIndex();
  Object().MakeLast();
  _row->ChangeSelectedSlot(nullptr);
}

// The slot itself checks for the end of a drag, because its card may be replaced during the drag.
void VanticBattlePlayerHeroSlot::OnUpdate() {
  if (!_dragging) return;
  const Platform::Input& input = Platform::Input::Current();
  // A second finger ends the drag as a drop at the slot's last position.
  if (!input.IsHeld() || input.TouchCount() > 1) return OnEndHold(true);
  const Platform::Vector3 pointer =
      Platform::Camera::Main().ScreenToWorldPoint(input.PointerPosition());
  const auto* const parent = Transform().Parent();
  Transform().SetLocalPosition((parent ? parent->ToLocal(pointer) : pointer).Flat());
}

void VanticBattlePlayerHeroSlot::OnEndHold(bool isDropped) {
  // Clearing the flag first makes further calls harmless, so the row can call this for slots that
  // aren't being dragged.
  if (!std::exchange(_dragging, false)) return;
  // Read before the slot moves back, otherwise the row would get the slot's home position instead
  // of the drop point.
  const Platform::Vector3 place = Transform().Position();
  Transform().AsRectangle()->SetAnchoredPosition({});
  Object().SetSiblingIndex(_siblingIndex);
  if (isDropped) _row->DropSlot(*this, place);
}

}  // namespace Brannick::BattleScene
