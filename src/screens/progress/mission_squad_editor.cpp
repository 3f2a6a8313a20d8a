#include "screens/progress/mission_squad_editor.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/lists/hero_filters.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

// A button that switches one sort order of the hero list on and off.
class MissionSorter : public SceneObject {
 public:
  bool Selected() const { return _isSelected; }
  void SetAsSelected() {
    _isSelected = !_isSelected;
    _selected->SetState(_isSelected);
    SelectedSorterChangedEvent();
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_selectedOnStart, _selected));
    fields.Call("SetAsSelected", &MissionSorter::SetAsSelected);
  }

  Base::Event<> SelectedSorterChangedEvent;

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    _isSelected = _selectedOnStart;
    _selected->SetState(_isSelected);
  }

 private:
  bool _selectedOnStart = false;
  Platform::Handle<MultiSwitch> _selected;

  // Set at run time, not by layouts.
  bool _isSelected = false;
};

// The sort orders of the hero list. A later one only counts between heroes that are equal in the
// earlier ones.
class MissionSorters : public SceneObject {
 public:
  void ApplySorters(GenericFilter::Heroes& heroes) const {
    struct Key {
      uint32_t Power = 0;
      int Stars = 0;
      std::string Name;
      std::shared_ptr<Model::HeroInstance> Hero;
    };
    std::vector<Key> keys;
    for (const auto& hero : heroes) {
      keys.push_back({_byPower->Selected() ? hero->Power() : 0,
                      _byStars->Selected() ? hero->Stars() : 0,
                      _byName->Selected() ? hero->Template()->Name() : "", hero});
    }
    std::ranges::stable_sort(keys, [](const Key& one, const Key& other) {
      if (one.Power != other.Power) return one.Power > other.Power;
      if (one.Stars != other.Stars) return one.Stars > other.Stars;
      return Base::CompareNames(one.Name, other.Name) < 0;
    });
    std::ranges::transform(keys, heroes.begin(), &Key::Hero);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_byPower, _byStars, _byName));
  }

  Base::Event<> SelectedSortersChangedEvent;

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    for (const auto& sorter : {_byPower, _byStars, _byName})
      sorter->SelectedSorterChangedEvent.Add({this, [this] { SelectedSortersChangedEvent(); }});
  }

 private:
  Platform::Handle<MissionSorter> _byPower;
  Platform::Handle<MissionSorter> _byStars;
  Platform::Handle<MissionSorter> _byName;
};

// The filter bars of the hero list. The list shrinks to make room while they are open.
class MissionFilters : public SceneObject {
 public:
  void Setup() {
    for (const auto& filter : _filters)
      if (_state) filter->Spawn();
  }
  void ApplyFilters(GenericFilter::Heroes& heroes) const {
    for (const auto& filter : _filters)
      if (!heroes.empty()) filter->ApplyFilters(heroes);
  }
  void Show() {
    _state = !_state;
    _barsSwitch->SetState(_state);
    Setup();
    if (!_itemsGridSize) _itemsGridSize = _itemsGrid->SizeDelta();
    _move.Kill();
    _move = Platform::Tween::Property(
        *_itemsGrid, &Platform::RectTransform::SizeDelta, &Platform::RectTransform::SetSizeDelta,
        _state ? *_itemsGridSize - _itemsGridMoveOffset : *_itemsGridSize, _itemsGridMoveDuration);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.Optional(FIELDS(_filters));
    fields(FIELDS(_barsSwitch, _itemsGrid, _defaultState, _itemsGridMoveOffset,
                  _itemsGridMoveDuration));
    fields.Press("Show", &MissionFilters::Show);
  }

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> SelectedFiltersChangedEvent;

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    for (const auto& filter : _filters) {
      filter->SelectedFiltersChangedEvent.SubscribeOnceAsWeak(
          {this, [this](const auto&) { SelectedFiltersChangedEvent.Invoke({}); }});
    }
    if (_defaultState) Show();
  }

 private:
  std::vector<Platform::Handle<GenericFilter>> _filters;
  Platform::Handle<MultiSwitch> _barsSwitch;
  Platform::Handle<Platform::RectTransform> _itemsGrid;
  bool _defaultState = false;
  Platform::Vector2 _itemsGridMoveOffset{0, 76};
  float _itemsGridMoveDuration = 0.2F;

  // Set at run time, not by layouts.
  bool _state = false;
  std::optional<Platform::Vector2> _itemsGridSize;  // size of the list while the bars are hidden
  Platform::Tween _move;
};

namespace {

const Platform::Registered<MissionSorter, MissionSorters, MissionFilters, MissionSquadEditor>
    registered;

}  // namespace

void MissionSquadEditor::CustomAwake() {
  SceneObject::CustomAwake();
  Selection().SetMultipleSelection(true);
  Selection().SelectedSlotChangedEvent.Add(
      {this, [this](const HeroSlotPointer& slot, bool isSelected) {
         if (isSelected) {
           _selectedHeroes.push_back(slot->HeroInstance);
         } else {
           std::erase(_selectedHeroes, slot->HeroInstance);
         }
         ShowSquad();
       }});
  _filters->SelectedFiltersChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { ShowHeroes(); }});
  _sorters->SelectedSortersChangedEvent.Add({this, &MissionSquadEditor::ShowHeroes});
}

void MissionSquadEditor::Setup(uint16_t slotsCount) {
  _slotsCount = slotsCount;
  _largestSquadSwitch->SetState(slotsCount > 4);
  _isInEditMode = false;
  _editModeSwitch->SetState(false);
  _selectedHeroes.clear();
  _filters->Setup();
  ShowHeroes();
}

void MissionSquadEditor::ToggleEditMode() {
  _isInEditMode = !_isInEditMode;
  _editModeSwitch->SetState(_isInEditMode);
  if (_isInEditMode) _previouslySelected = _selectedHeroes;
}

void MissionSquadEditor::OnBackButtonPressed() {
  ChangeSquad(_previouslySelected);
  if (_isInEditMode) ToggleEditMode();
}

void MissionSquadEditor::SetSelected(const MissionHeroes& heroes) {
  MissionHeroes shown;
  for (const auto& hero : heroes) {
    const auto slot = std::ranges::find_if(_slots, [&](const HeroSlotPointer& each) {
      return each->HeroInstance->InstanceId() == hero->InstanceId();
    });
    if (slot != _slots.end()) shown.push_back((*slot)->HeroInstance);
  }
  ChangeSquad(std::move(shown));
}

void MissionSquadEditor::ShowHeroes() {
  GenericFilter::Heroes heroes;
  for (const auto& [id, hero] : Services().DataRoot()->HeroesInventory().Data()) {
    if (!hero->Template()->Data().IsTrainer()) heroes.push_back(hero);
  }
  _filters->ApplyFilters(heroes);
  _sorters->ApplySorters(heroes);
  _slots = HeroSlots(heroes);
  for (const auto& slot : _slots)
    slot->CanBeChosen = [](const HeroPointer& hero) { return !hero->OnMission(); };
  _noHeroesToShowSwitch->SetState(_slots.empty());
  const auto config = std::make_shared<HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
  config->CanSelectionStateChange = {
      this, [this](const auto& slot, auto state) { return CanChange(*slot, state); }};
  _allHeroesGrid->Setup({config}, _slots);
  // If the filters hide all heroes, the squad stays as it is.
  _slots.empty() ? ChangeSquad(_selectedHeroes) : SetSelected(_selectedHeroes);
}

void MissionSquadEditor::ChangeSquad(MissionHeroes heroes) {
  std::vector<HeroSlotPointer> selected;
  std::ranges::copy_if(_slots, std::back_inserter(selected), [&](const HeroSlotPointer& each) {
    return std::ranges::find(heroes, each->HeroInstance) != heroes.end();
  });
  _selectedHeroes = std::move(heroes);
  Selection().SetSelectedItems(std::move(selected));
  ShowSquad();
}

// Shows a message if the squad is full or the hero is on another mission.
bool MissionSquadEditor::CanChange(const HeroSlot& slot, SelectedState state) const {
  if (state == SelectedState::Selected) return true;
  if (slot.IsEmpty()) return false;
  const bool isFull = _selectedHeroes.size() >= _slotsCount;
  if (!isFull && !slot.HeroInstance->OnMission()) return true;
  Toast(isFull ? "T_ALL_SLOTS_FILLED" : "T_HERO_ON_MISSION");
  return false;
}

void MissionSquadEditor::ShowSquad() {
  auto members = HeroSlots(_selectedHeroes);
  while (members.size() < _slotsCount)
    members.push_back(std::make_shared<HeroSlot>());
  const auto config = std::make_shared<HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
  config->CanSelectionStateChange = [](const auto&, auto) { return false; };
  config->ClickedNotSelectableAction = {this,
                                        [this](const auto& member) { OnMemberTapped(*member); }};
  _squadMembersGrid->Setup({config}, std::move(members));
  SelectedHeroesChangedEvent.Invoke(SelectedHeroesChangedEventArgs(_selectedHeroes));
}

// The first tap only starts edit mode. After that, each tap removes a hero.
void MissionSquadEditor::OnMemberTapped(const HeroSlot& member) {
  if (!_isInEditMode) return ToggleEditMode();
  if (member.IsEmpty()) return;
  MissionHeroes others = _selectedHeroes;
  std::erase(others, member.HeroInstance);
  ChangeSquad(std::move(others));
}

void MissionSquadEditor::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_allHeroesGrid, _squadMembersGrid, _editModeSwitch, _noHeroesToShowSwitch));
  fields(FIELDS(_largestSquadSwitch, _filters, _sorters));
  fields.Press("OnDoneButtonPressed", &MissionSquadEditor::OnDoneButtonPressed);
}

}  // namespace Brannick::Ui
