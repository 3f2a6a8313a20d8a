#include "ui/cards/teams/heroes_team_editor.h"

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/poses.h"
#include "ui/cards/teams/team_might.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroTeamSlot, SingleHeroesTeam, HeroesTeamEditor> registered;

Model::HeroesTeams& Teams() {
  return SceneObject::Services().DataRoot()->HeroesTeams();
}

}  // namespace

void HeroTeamSlot::Setup(SingleHeroesTeam& team, int32_t index) {
  _team = &team;
  _place = index;
  if (auto* const data = Data()) {
    data->HeroInstanceChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { UpdateDisplayedCard(); }}, true);
  }
  if (auto* const editor = team.TeamEditor()) {
    editor->IsInEditModeChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const IsInTeamEditModeEventArgs&) { UpdateDisplayedCard(); }}, true);
  }
  UpdateDisplayedCard();
}

Model::PlayerHeroesTeamHeroSlot* HeroTeamSlot::Data() const {
  auto* const team = _team ? _team->PlayerHeroesTeamData() : nullptr;
  return team ? &team->Slots()[static_cast<size_t>(_place)] : nullptr;
}

HeroPointer HeroTeamSlot::Hero() const {
  const auto* const data = Data();
  return data ? data->Hero() : nullptr;
}

void HeroTeamSlot::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_team) UpdateDisplayedCard();
}

void HeroTeamSlot::UpdateDisplayedCard() {
  const HeroPointer hero = Hero();
  if (_heroInstance) {
    _heroInstance->Object().SetActive(hero != nullptr);
    if (hero) _heroInstance->Setup(hero);
  }
  if (_heroCardActiveSwitch) _heroCardActiveSwitch->SetState(hero != nullptr);
  if (_team) _team->TeamStateChanged();
}

void HeroTeamSlot::SetActive(bool isActive) {
  if (std::exchange(_isSlotActive, isActive) == isActive) return;
  if (_slotActive) _slotActive->SetState(isActive);
}

void HeroTeamSlot::SetHero(HeroPointer hero) {
  if (auto* const data = Data()) data->SetHero(std::move(hero));
}

void HeroTeamSlot::RemoveHero() {
  if (_team && Hero()) _team->RemoveHeroCard(Hero(), true);
}

void HeroTeamSlot::OnSlotClicked() {
  auto* const editor = _team ? _team->TeamEditor() : nullptr;
  if (!editor) return;
  const HeroPointer hero = Hero();
  if (editor->IsInEditMode()) {
    if (hero) {
      RemoveHero();
      if (_removedSound) _removedSound->Play();
    }
    return _team->ChangeActiveSlot(this);
  }
  if (!hero) return editor->OnClickEditTeam();
  HeroInstanceDetailsConfig config;
  config.UsePlayerHeroes = false;
  config.SelectedHero = hero;
  for (const auto& slot : _team->Slots())
    if (const auto each = slot->Hero(); each && each->InstanceId()) config.Heroes.push_back(each);
  Open(std::move(config));
}

void HeroTeamSlot::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_heroInstance, _slotActive));
  fields.Optional(FIELDS(_heroCardActiveSwitch, _removedSound));
  fields.Press("OnSlotClicked", &HeroTeamSlot::OnSlotClicked);
}

HeroesTeamEditor* SingleHeroesTeam::TeamEditor() const {
  return _teamEditor.Get();
}

Model::PlayerHeroesTeam* SingleHeroesTeam::PlayerHeroesTeamData() const {
  return _isSetUp ? &Teams().GetTeam(_index) : nullptr;
}

void SingleHeroesTeam::Setup(int32_t teamNumber, HeroesTeamEditor* editor) {
  _index = teamNumber;
  _isSetUp = true;
  _teamEditor = editor;
  if (_teamMightTracker && editor) _teamMightTracker->SetTeamLevel(editor->TeamToEdit());
  if (!editor || !editor->IsInEditMode()) SetFirstEmptyAsActive();
  for (size_t i = 0; i < _slots.size() && i < Model::PlayerHeroesTeam::Size; ++i)
    if (_slots[i]) _slots[i]->Setup(*this, static_cast<int32_t>(i));
}

void SingleHeroesTeam::ChangeActiveSlot(HeroTeamSlot* slot) {
  if (_activeSlot.Get() == slot) return;
  if (_activeSlot) _activeSlot->SetAsInactiveSlot();
  if (slot) slot->SetAsActiveSlot();
  _activeSlot = slot;
}

void SingleHeroesTeam::SetFirstEmptyAsActive() {
  const auto* const team = PlayerHeroesTeamData();
  const int32_t index = team ? team->GetFirstEmptySlot() : -1;
  const bool exists = index >= 0 && static_cast<size_t>(index) < _slots.size();
  ChangeActiveSlot(exists ? _slots[static_cast<size_t>(index)].Get() : nullptr);
}

bool SingleHeroesTeam::CanInsertHeroCard(const HeroPointer& hero) const {
  const auto* const team = PlayerHeroesTeamData();
  return team && _activeSlot && team->CanInsertHero(hero, GetActiveSlotIndex());
}

bool SingleHeroesTeam::InsertHeroCard(const HeroPointer& hero) {
  if (!_activeSlot) return false;
  _activeSlot->SetHero(hero);
  SetFirstEmptyAsActive();
  return true;
}

void SingleHeroesTeam::RemoveHeroCard(const HeroPointer& hero, bool sendToServer) {
  auto* const team = PlayerHeroesTeamData();
  if (!team) return;
  if (auto* const slot = GetSlotForHero(hero)) ChangeActiveSlot(slot);
  team->RemoveHero(hero);
  if (sendToServer) SendStateToServer();
}

HeroTeamSlot* SingleHeroesTeam::GetSlotForHero(const HeroPointer& hero) const {
  const auto slot =
      std::ranges::find_if(_slots, [&](const auto& each) { return each && each->Hero() == hero; });
  return slot == _slots.end() ? nullptr : slot->Get();
}

int32_t SingleHeroesTeam::GetSlotIndex(const HeroTeamSlot* slot) const {
  const auto found =
      std::ranges::find_if(_slots, [&](const auto& each) { return slot && each.Get() == slot; });
  return found == _slots.end() ? -1 : static_cast<int32_t>(found - _slots.begin());
}

void SingleHeroesTeam::TeamStateChanged() {
  if (_teamEditor) _teamEditor->TeamsEditorStateChanged();
}

void SingleHeroesTeam::RefreshPowerDisplay(bool isInstant) {
  if (_teamMightTracker) _teamMightTracker->UpdateMaxTeamMight(isInstant);
}

bool SingleHeroesTeam::IsDefenceTeam() const {
  const auto* const team = PlayerHeroesTeamData();
  return team && team->IsDefenceTeam();
}

// Until the server has answered, answers to other requests may still contain the old team. KeepTeam
// protects the new one from them.
void SingleHeroesTeam::SendStateToServer(Base::Callback<void()> onAnswered) {
  auto* const team = PlayerHeroesTeamData();
  if (!team) return;
  const int32_t number = _index;
  Model::HeroesTeams* const teams = &Teams();
  teams->KeepTeam(number);
  Brannick::Send<Net::EditTeamRequest>(Services(), teams, number, team->HeroIds(), true)
      .Finally([teams, number] { teams->ReleaseTeam(number); })
      .Then([onAnswered = std::move(onAnswered)] {
        if (onAnswered) onAnswered();
      });
}

void SingleHeroesTeam::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_slots, _teamMightTracker));
}

int32_t HeroesTeamEditor::TeamIndex() const {
  return Teams().GetTeamNumberForLevelType(_teamToEdit);
}

int32_t HeroesTeamEditor::EditedTeam() const {
  return Teams().GetTeam(TeamIndex()).GetTeamServerIndex();
}

void HeroesTeamEditor::CustomStart() {
  SceneObject::CustomStart();
  _initialized = true;
  Setup(true);
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { UpdateData(); }}, true);
}

void HeroesTeamEditor::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_initialized) Setup(true);
}

void HeroesTeamEditor::CustomOnDisable() {
  if (_isInEditMode) SetEditMode(false, false);
  SceneObject::CustomOnDisable();
}

void HeroesTeamEditor::Setup(bool isInstant) {
  _team->Setup(EditedTeam(), this);
  if (!_isInEditMode) {
    _team->ChangeActiveSlot(nullptr);
  } else if (_team->GetActiveSlotIndex() < 0) {  // a hero of the team may have been used up
    _team->SetFirstEmptyAsActive();
  }
  RefreshPower(isInstant);
  Teams().UpdateAllDisplayedHeroCards();
}

void HeroesTeamEditor::UpdateData() {
  Setup(false);
}

void HeroesTeamEditor::RefreshPower(bool isInstant) {
  _team->RefreshPowerDisplay(isInstant);
}

bool HeroesTeamEditor::CanInsertHeroCard(const HeroPointer& hero) const {
  return hero && _isInEditMode && _team->CanInsertHeroCard(hero);
}

void HeroesTeamEditor::InsertCard(const HeroPointer& hero) {
  if (!hero) return;
  if (_team->InsertHeroCard(hero)) PlaySound(Sounds::HeroChosen);
  RefreshPower(false);
}

void HeroesTeamEditor::RemoveCard(const HeroPointer& hero) {
  _team->RemoveHeroCard(hero, false);
  PlaySound(Sounds::HeroTakenOut);
  RefreshPower(false);
}

void HeroesTeamEditor::ToggleCard(const HeroPointer& hero) {
  if (Services().DataRoot()->HeroesTeams().IsPartOfTeam(hero, EditedTeam())) {
    RemoveCard(hero);
  } else if (CanInsertHeroCard(hero)) {
    InsertCard(hero);
  }
}

void HeroesTeamEditor::TeamsEditorStateChanged() {
  HeroesTeamStateChangedEventArgs args;
  args.CurrentTeam = _team.Get();
  args.CurrentTeamIndex = TeamIndex();
  HeroesTeamStateChangedEvent.Invoke(args);
  RefreshPower(false);
}

void HeroesTeamEditor::OnBackButtonPressed() {
  if (_isInEditMode && !_teamEditAnimation.IsPlaying()) OnClickEditTeam();
}

void HeroesTeamEditor::OnClickEditTeam() {
  if (!_teamEditAnimation.IsPlaying()) SetEditMode(!_isInEditMode, true);
}

// Cards read the mode and the edited team, so both are set before the event is raised.
void HeroesTeamEditor::SetEditMode(bool isOn, bool isAnimated) {
  const int32_t number = EditedTeam();
  _isInEditMode = isOn;
  Teams().SetCurrentTeamIndex(isOn ? number : -1);
  if (isOn) Teams().KeepTeam(number);
  IsInTeamEditModeEventArgs args;
  args.IsInTeamEditMode = isOn;
  IsInEditModeChangedEvent.Invoke(args);
  if (isOn) {
    OpenTeamEdit(isAnimated);
    _team->SetFirstEmptyAsActive();
  } else {
    LeaveTeamEdit(isAnimated);
    // The editor no longer protects the team from old data of the server. `LeaveTeamEdit` has sent
    // a request with the new team, and this request protects the team until the server answers.
    Teams().ReleaseTeam(number);
  }
  if (_upgradeModeBroadcast) _upgradeModeBroadcast->SetState(isOn);
}

void HeroesTeamEditor::BlockerChangeActive(bool isActive) {
  if (_blocker) _blocker->SetActive(isActive);
}

void HeroesTeamEditor::OpenTeamEdit(bool isAnimated) {
  MoveTo(true, isAnimated);
}

void HeroesTeamEditor::LeaveTeamEdit(bool isAnimated) {
  if (!MoveTo(false, isAnimated)) return;
  _team->ChangeActiveSlot(nullptr);
  _team->SendStateToServer();
}

// Returns false while another animation is running.
bool HeroesTeamEditor::MoveTo(bool isEditing, bool isAnimated) {
  if (isAnimated && _teamEditAnimation.IsPlaying()) return false;
  _teamEditAnimation.Kill();
  const Movement movement{isAnimated ? _animationDuration : 0, _animationCurve};
  const auto mark = [&](const Rectangle& opened, const Rectangle& closed) {
    return isEditing ? opened : closed;
  };
  _teamEditAnimation =
      Ui::MoveTo(_topRect, mark(_topPositionTeamEditOpened, _topPositionTeamEditClosed), movement);
  BlockerChangeActive(static_cast<bool>(_teamEditAnimation));
  if (_teamEditAnimation) {
    _teamEditAnimation.OnComplete({this, [this] { BlockerChangeActive(false); }});
  }
  ResizeTo(_topLayout, mark(_topFlexibleSizeTeamEditOpened, _topFlexibleSizeTeamEditClosed),
           movement);
  ResizeTo(_backgroundRect, mark(_backgroundSizeTeamEditOpened, _backgroundSizeTeamEditClosed),
           movement);
  Ui::MoveTo(_teamEditBottomMenuRect, mark(_teamEditBottomMenuOpened, _teamEditBottomMenuClosed),
             movement);
  for (const auto& group : {_teamEditCanvas, _editButtonCanvas, _capacityButtonCanvas})
    FadeTo(group, !isEditing, movement);
  return true;
}

void HeroesTeamEditor::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_team, _animationDuration, _animationCurve, _teamToEdit));
  fields.Optional(
      FIELDS(_upgradeModeBroadcast, _blocker, _topRect, _topPositionTeamEditOpened,
             _topPositionTeamEditClosed, _topLayout, _topFlexibleSizeTeamEditOpened,
             _topFlexibleSizeTeamEditClosed, _backgroundRect, _backgroundSizeTeamEditOpened,
             _backgroundSizeTeamEditClosed, _teamEditBottomMenuRect, _teamEditBottomMenuOpened,
             _teamEditBottomMenuClosed, _teamEditCanvas, _editButtonCanvas, _capacityButtonCanvas));
  fields.Press("OnClickEditTeam", &HeroesTeamEditor::OnClickEditTeam);
}

}  // namespace Brannick::Ui
