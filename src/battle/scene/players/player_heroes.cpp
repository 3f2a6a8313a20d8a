/*
 * Runs the team row, which shows either the player's team before the fight or the heroes in it.
 * `PreBattleInit` chooses the team and attaches the slots to its places; after that, changes of
 * the team arrive in `NotifyOnSlotHeroInstanceChanged`, which rebuilds the card of the slot.
 * `Init` fills the same slots from the running fight instead. Both start with `ReturnToPool`,
 * which ends the previous use of the row. `_isTeamKept` records that the row has called `KeepTeam`
 * and still owes the matching `ReleaseTeam`, which `RestoreTeam` makes.
 */
#include "battle/scene/players/player_heroes.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/players/player_hero.h"
#include "battle/scene/players/player_hero_slot.h"
#include "battle/scene/players/player_heroes_inventory.h"
#include "battle/scene/screen/pre_battle_transitions.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "framework/core/engine/prefab_pool.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticPlayerHeroes> registered;

// The pause between two rounds over the whole row, not between neighbouring slots.
constexpr float kSecondsBetweenBumps = 3;

}  // namespace

void VanticPlayerHeroes::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_slots));
}

void VanticPlayerHeroes::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { RefreshTeam(); }}, true);
}

Model::HeroesTeams& VanticPlayerHeroes::Teams() {
  return Services().DataRoot()->HeroesTeams();
}

Model::PlayerHeroesTeam& VanticPlayerHeroes::Team() const {
  return Teams().GetTeam(_teamNo);
}

void VanticPlayerHeroes::PreBattleInit(BattleScene::VanticGameController& controller) {
  // Must run before `_teamNo` changes, because `RestoreTeam` releases the team under the old
  // number.
  ReturnToPool();
  _controller = &controller;
  _playerHeroPool = PoolOf(controller, "VanticBattlePlayerHero");
  _teamNo = Teams().GetTeamNumberForLevelType(controller.Config()->LevelType);
  // Team numbers start at 1, so both 0 and `kTeamsCount` + 1 fall back to team 1.
  if (_teamNo < 1 || _teamNo > Model::HeroesTeams::kTeamsCount) {
    GLog::Warning(Base::Format("Team with id {0} does not exist. Setting to default.", _teamNo));
    _teamNo = 1;
  }
  ResumePreBattle();
}

void VanticPlayerHeroes::RemoveForbiddenHeroes() const {
  for (Model::PlayerHeroesTeamHeroSlot& place : Team().Slots()) {
    if (place.HasHero() && !_controller->IsHeroInstanceAllowedInCurrentBattle(*place.Hero())) {
      place.RemoveHero();
    }
  }
}

void VanticPlayerHeroes::ResumePreBattle() {
  // `OnHide` may have left the team kept. Keeping it again would then add a call without a
  // matching release. The call comes before the forbidden heroes are removed, so that
  // `RestoreTeam` can bring them back.
  if (!std::exchange(_isTeamKept, true)) Teams().KeepTeam(_teamNo);
  RemoveForbiddenHeroes();
  auto& places = Team().Slots();
  // The shorter list sets the limit: with 5 slots and 4 places, the last slot stays unattached and
  // is shown empty.
  for (size_t i = 0; i < std::min(_slots.size(), places.size()); ++i)
    _slots[i]->AttachToHeroesTeams(*this, places[i]);
  RefreshTeam();
  // A second resume would otherwise leave two routines bumping the same slots.
  _bumpingCoroutine.Stop();
  _bumpingCoroutine = StartRoutine(BumpEmptySlots());
}

void VanticPlayerHeroes::RefreshTeam() {
  // The inventory can also be updated during the fight. The slots are detached then, and a refresh
  // would take away the cards of the fighting heroes.
  if (!_isTeamKept) return;
  for (const auto& slot : _slots)
    NotifyOnSlotHeroInstanceChanged(*slot);
  // Only fills in a missing selection, so an update doesn't move the one that the player has made.
  if (_controller->IsInTeamEditMode() && !_selectedSlot) SetFirstEmptySlotAsSelected();
}

// The loop has no end of its own. `ReturnToPool` and `ResumePreBattle` stop it.
Platform::Routine VanticPlayerHeroes::BumpEmptySlots() {
  while (true) {
    for (const auto& slot : _slots)
      slot->Bump();
    co_await Platform::WaitSeconds(kSecondsBetweenBumps);
  }
}

void VanticPlayerHeroes::Init(BattleScene::VanticGameController& controller) {
  ReturnToPool();
  _controller = &controller;
  _playerHeroPool = PoolOf(controller, "VanticBattlePlayerHero");
  // Switches all slots to the fight first, because those without a hero aren't touched again
  // below.
  for (const auto& slot : _slots)
    slot->Setup(nullptr, false);
  for (Battle::IBattleHero* const hero : controller.GameConfig().BattlePlayerHeroes().Heroes()) {
    const auto last = static_cast<int32_t>(_slots.size()) - 1;
    // X counts from 1, so 3 means the slot with index 2. Values outside the row go to its nearest
    // end: with 5 slots, 0 becomes index 0 and 9 becomes index 4.
    VanticBattlePlayerHeroSlot& slot =
        *_slots[static_cast<size_t>(std::clamp(hero->PositionForSkills().X - 1, 0, last))];
    VanticBattlePlayerHero* const card = SpawnCard(slot);
    if (!card) continue;
    card->Init(*hero, controller, _playerHeroPool);
    slot.Setup(card, false);
    _vanticBattlePlayerHeroes.emplace_back(card);
  }
}

// Returns null if there is no pool, no object or no card component on it, so callers must check
// the result.
VanticBattlePlayerHero* VanticPlayerHeroes::SpawnCard(VanticBattlePlayerHeroSlot& slot) const {
  Platform::GameObject* const object =
      _playerHeroPool ? _playerHeroPool->GetOrCreate(&slot.HeroSocket()) : nullptr;
  auto* const card = object ? object->Get<VanticBattlePlayerHero>() : nullptr;
  if (card) {
    object->SetActive(true);
  } else {
    GLog::Error(Base::Format(
        "Returned GameObject from pool: {0} doesn't have component with class type: {1}",
        _playerHeroPool ? _playerHeroPool->Name() : "", "VanticBattlePlayerHero"));
  }
  return card;
}

void VanticPlayerHeroes::ReturnToPool() {
  _bumpingCoroutine.Stop();
  ChangeSelectedSlot(nullptr);
  // Must come before the list is cleared, because the highlight reaches the cards through it.
  HighlightHeroes(false);
  _vanticBattlePlayerHeroes.clear();
  RestoreTeam();
  for (const auto& slot : _slots)
    slot->Clear();
}

// Restores the saved team, with the heroes that this battle doesn't allow. The slots are detached
// from the team first. Otherwise, they would create new cards on a hidden screen.
void VanticPlayerHeroes::RestoreTeam() {
  for (const auto& slot : _slots) {
    // False cancels the drag: the slot moves back, but no hero changes his place.
    slot->OnEndHold(false);
    slot->DetachFromHeroesTeams();
  }
  // The flag is cleared together with the release, so several calls in a row release the team only
  // once.
  if (std::exchange(_isTeamKept, false)) Teams().ReleaseTeam(_teamNo);
}

// Keeps the player's team if it differs from the saved one, because RestoreTeam would undo his
// changes. The teams differ if the server has refused a change, or accepted it without sending the
// heroes.
void VanticPlayerHeroes::OnHide() {
  // If the player's changes are kept, the slots stay attached and the flag stays set.
  // `ResumePreBattle` then continues with the same team, unless `CustomOnDisable` has restored it
  // in the meantime.
  if (!_isTeamKept || !HasPlayerChangedTeam()) return RestoreTeam();
  for (const auto& slot : _slots)
    slot->OnEndHold(false);
}

void VanticPlayerHeroes::CustomOnDisable() {
  RestoreTeam();
  SceneObject::CustomOnDisable();
}

VanticBattlePlayerHero* VanticPlayerHeroes::GetVanticBattleHero(
    const Battle::IBattleHero* hero) const {
  for (const auto& card : _vanticBattlePlayerHeroes) {
    // `BattleHero` is only asked for after `HasBattleHero`, and cards that no longer exist are
    // skipped.
    if (card && card->HasBattleHero() && &card->BattleHero() == hero) return card.Get();
  }
  return nullptr;
}

bool VanticPlayerHeroes::IsAnyHeroPlayingDeathAnimation() const {
  return std::ranges::any_of(_vanticBattlePlayerHeroes, [](const auto& card) {
    return card && card->IsPlayingDeathAnimation();
  });
}

void VanticPlayerHeroes::HighlightHeroes(bool isHighlighted) const {
  for (const auto& card : _vanticBattlePlayerHeroes)
    if (card) card->TutorialTagChangeActive(isHighlighted);
}

bool VanticPlayerHeroes::HasPlayerChangedTeam() const {
  const auto saved = Teams().GetSavedTeam(_teamNo);
  // Forbidden heroes of the saved team are compared as 0, so their removal doesn't look like a
  // change by the player. If 11, 12, 13 are saved and 12 is forbidden, the row is compared with
  // 11, 0, 13. A team that was never saved counts as changed.
  return !saved || !std::ranges::equal(Team().HeroIds(), *saved, {}, {}, [&](const auto& hero) {
    const bool isIn = hero && _controller->IsHeroInstanceAllowedInCurrentBattle(*hero);
    return isIn ? hero->InstanceId().value_or(0) : 0;
  });
}

void VanticPlayerHeroes::SendSelectedTeamToServer(bool blockInput, const Action& then) {
  // `then` is also passed as the action for a refusal, so the caller continues either way.
  HasPlayerChangedTeam() ? SendFightersToServer(blockInput, then, then) : then();
}

void VanticPlayerHeroes::SendFightersToServer(bool blockInput, const Action& then,
                                              const Action& refused) {
  // A copy, because the player may edit the team before the answer arrives, which must be checked
  // against what was sent.
  const std::vector<uint64_t> ids = Team().HeroIds();
  Model::HeroesTeams& teams = Teams();
  if (!teams.HasTeamChanged(ids, _teamNo)) return then();
  // Keeps the new team until the server has answered this request. Until then, its answers to other
  // requests may still contain the old team.
  teams.KeepTeam(_teamNo);
  // The callbacks hold the model and the team number instead of reading them from the row, which
  // may show another team by then. The release here belongs to the request's own `KeepTeam`, not
  // to `_isTeamKept`.
  Brannick::Send<Net::EditTeamRequest>(Services(), &teams, _teamNo, ids, blockInput)
      .Finally([&teams, number = _teamNo] { teams.ReleaseTeam(number); })
      .Then([&teams, ids, number = _teamNo, then, refused](const auto& answer) {
        // An answer with an alert is only a refusal if the new team hasn't been saved.
        const bool isRefused = answer.AlertType() && teams.HasTeamChanged(ids, number);
        isRefused ? refused() : then();
      })
      .Else(refused);
}

bool VanticPlayerHeroes::CanInsertHeroInstance(const HeroPointer& hero) const {
  return hero && _selectedSlot && Team().CanInsertHero(hero, IndexOf(_selectedSlot.Get()));
}

void VanticPlayerHeroes::InsertHeroInstance(const HeroPointer& hero) {
  if (!_selectedSlot) return;
  Team().InsertHero(hero, IndexOf(_selectedSlot.Get()));
  // Moves on to the next empty slot. Once the team is full, nothing is selected, and
  // `CanInsertHeroInstance` returns false.
  SetFirstEmptySlotAsSelected();
}

void VanticPlayerHeroes::RemoveHeroInstance(const HeroPointer& hero) {
  // Without the check of `hero`, null would match the first empty slot, whose hero is null too.
  const auto slot = std::ranges::find_if(
      _slots, [&](const auto& each) { return hero && each->HeroInstance() == hero; });
  // The slot is found and selected before the removal, because afterwards it no longer has the
  // hero. The next hero that is inserted then takes the freed place.
  if (slot != _slots.end()) ChangeSelectedSlot(slot->Get());
  Team().RemoveHero(hero);
}

void VanticPlayerHeroes::ChangeSelectedSlot(VanticBattlePlayerHeroSlot* slot) {
  if (_selectedSlot.Get() == slot) return;
  if (_selectedSlot) _selectedSlot->SetSelectionState(false);
  if (slot) slot->SetSelectionState(true);
  _selectedSlot = slot;
}

void VanticPlayerHeroes::SetFirstEmptySlotAsSelected() {
  // If no slot is empty, the index -1 becomes a huge number.
  const auto place = static_cast<size_t>(Team().GetFirstEmptySlot());
  ChangeSelectedSlot(place < _slots.size() ? _slots[place].Get() : nullptr);
}

// For a slot outside the row, or null, the result is the number of slots, which is not a valid
// index.
int32_t VanticPlayerHeroes::IndexOf(const VanticBattlePlayerHeroSlot* slot) const {
  const auto found =
      std::ranges::find_if(_slots, [=](const auto& each) { return each.Get() == slot; });
  return static_cast<int32_t>(found - _slots.begin());
}

void VanticPlayerHeroes::NotifyOnSlotHeroInstanceChanged(VanticBattlePlayerHeroSlot& slot) {
  // The old card goes back even if the hero is still the same, because his level or other data may
  // have changed. The pool may hand out the same card again below.
  slot.Clear();
  const HeroPointer hero = slot.HeroInstance();
  VanticBattlePlayerHero* const card = hero ? SpawnCard(slot) : nullptr;
  if (card) {
    card->SetupFromHeroInstance(*hero, _playerHeroPool);
    card->SetActions({.Click = {&slot, &VanticBattlePlayerHeroSlot::OnSlotClicked},
                      .Hint = {this,
                               [this, hero] {
                                 auto* const picker =
                                     _controller->FindPart<VanticPlayerHeroesInventory>();
                                 if (picker) picker->OpenHeroDetailsScreen(hero);
                               }},
                      .HoldBegin = {&slot, &VanticBattlePlayerHeroSlot::OnStartHold}});
  }
  slot.Setup(card, true);
  // Must follow the creation of the card, because its animations are among the children that are
  // searched here.
  for (auto* const leaving :
       slot.Object().GetAllInChildren<PreBattleTransitionSubscribeAnimation>(true))
    leaving->AttachToTransition(_controller->TransitionsController());
}

void VanticPlayerHeroes::OnSlotClicked(VanticBattlePlayerHeroSlot& slot) {
  if (!_controller->IsInTeamEditMode()) {
    // Outside the edit mode, a tap doesn't remove a hero. It starts the transition, and the
    // callback then selects the tapped slot if it is empty, or else the first empty one.
    return _controller->TransitionIntoTeamEdit({this, [this, place = Platform::Handle(&slot)] {
                                                  place->HeroInstance()
                                                      ? SetFirstEmptySlotAsSelected()
                                                      : ChangeSelectedSlot(place.Get());
                                                }});
  }
  const HeroPointer hero = slot.HeroInstance();
  if (!hero) return ChangeSelectedSlot(&slot);
  RemoveHeroInstance(hero);
  PlaySound(Sounds::HeroTakenOut);
}

// Called when the player drops a card at `place`. Inside the row, the hero moves to the slot at
// this point. Outside the row, he leaves the team, but only while the player is editing it.
void VanticPlayerHeroes::DropSlot(VanticBattlePlayerHeroSlot& slot,
                                  const Platform::Vector3& place) {
  const Platform::RectTransform& row = *Transform().AsRectangle();
  const bool isEditing = _controller->IsInTeamEditMode();
  if (row.Contains(place)) {
    const Platform::Rect area = row.Rect();
    const auto places = static_cast<int32_t>(_slots.size());
    // The share of the row's width to the left of the drop. With 5 slots, a left edge at -250 and
    // a width of 500, a drop at 130 gives 0.76, then 3.8 and so index 3. A drop on the right edge
    // gives 5, which is clamped to 4.
    const float fraction = (row.ToLocal(place).X - area.X) / area.Width;
    InsertDroppedIntoTeam(
        IndexOf(&slot),
        std::clamp(static_cast<int32_t>(fraction * static_cast<float>(places)), 0, places - 1));
  } else if (isEditing) {
    RemoveDroppedFromTeam(slot);
  }
  // The start of the drag cleared the selection, so it is set again here.
  if (isEditing) SetFirstEmptySlotAsSelected();
}

void VanticPlayerHeroes::RemoveDroppedFromTeam(const VanticBattlePlayerHeroSlot& slot) const {
  Team().RemoveHero(slot.HeroInstance());
}

void VanticPlayerHeroes::InsertDroppedIntoTeam(int32_t from, int32_t to) const {
  if (from == to) return;
  Model::PlayerHeroesTeam::Places heroes;
  // The new order is prepared in a copy, so the team receives it in a single call.
  std::ranges::transform(Team().Slots(), heroes.begin(),
                         [](const auto& place) { return place.Hero(); });
  const auto at = [&](int32_t index) { return heroes.begin() + index; };
  // The heroes in between move up by one place towards the gap. From A B C D E, moving 1 to 3
  // gives A C D B E, and moving 3 to 1 gives A D B C E.
  if (from < to) {
    std::rotate(at(from), at(from + 1), at(to + 1));
  } else {
    std::rotate(at(to), at(from), at(from + 1));
  }
  auto* const picker = _controller->FindPart<VanticPlayerHeroesInventory>();
  // A move keeps the same heroes in the team, so the picker's power tracking is paused while the
  // places are rewritten.
  if (picker) picker->DisablePowerTracking();
  Team().SetNewData(std::move(heroes));
  if (picker) picker->EnablePowerTracking();
}

}  // namespace Brannick::BattleScene
