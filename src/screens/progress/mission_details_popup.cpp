#include <algorithm>
#include <array>
#include <chrono>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/missions/missions.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/progress/mission_details.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/lists/hero_filters.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Requirement = std::shared_ptr<Model::MissionRequirement>;

// What some of the heroes must be, and how many already are.
class MissionRequirementBehaviour : public SceneObject {
 public:
  enum class Type : int32_t { Color, Stars, Class };
  friend constexpr auto EnumNames(Type) {
    using enum Type;
    return std::to_array<Base::EnumEntry>({{Color, "Color"}, {Stars, "Stars"}, {Class, "Class"}});
  }

  void Setup(Requirement requirement) {
    _requirement = std::move(requirement);
    const std::string kind = ShowKind();
    _tooltipOpener->SetCustomText(Services().Localization()->Translate(
        "T_MISSION_REQUIREMENT_TOOLTIP", {_requirement->Amount(), kind}));
  }

  bool Validate(const MissionHeroes& heroes) const {
    const int amount = _requirement->Amount();
    const int valid = std::min(_requirement->CountValid(heroes), amount);
    const bool isMet = valid >= amount;
    _amountText->SetText(Base::Format("{0}/{1}", valid, amount));
    _metSwitch->SetState(isMet);
    return isMet;
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_amountText, _metSwitch, _starsAmount, _classImage, _tooltipOpener));
    fields.SwitchOf<Type>(FIELDS(_typeSwitch));
    fields.SwitchOf<Tables::HeroColor>(FIELDS(_colorSwitch));
  }

 private:
  // Returns what it is called.
  std::string ShowKind() const {
    Model::Localization& texts = *Services().Localization();
    if (const auto* const color =
            dynamic_cast<const Model::ColorMissionRequirement*>(_requirement.get())) {
      _typeSwitch->SetState(Type::Color);
      _colorSwitch->SetState(color->HeroColor());
      return texts.Translate("T_HERO_COLOR_" + Base::ToUpper(Base::EnumText(color->HeroColor())));
    }
    if (const auto* const stars =
            dynamic_cast<const Model::StarsMissionRequirement*>(_requirement.get())) {
      _typeSwitch->SetState(Type::Stars);
      _starsAmount->SetText(std::to_string(stars->MinStars()));
      return texts.Translate(Base::Format("T_HERO_REQUIREMENT_{0}_STARS", stars->MinStars()));
    }
    const auto& wanted = dynamic_cast<const Model::ClassMissionRequirement&>(*_requirement);
    auto& names = Services().DataRoot()->HeroesClassesNamesCache();
    _typeSwitch->SetState(Type::Class);
    if (const auto name = names.Find(wanted.HeroClass()); name && name->Data().IconFile() != 0) {
      _classImage->LoadAssetAsync(*Services().AssetsLoader(), name->Data().IconFile());
    }
    return names.GetTranslatedHeroClassName(wanted.HeroClass());
  }

  Platform::Handle<Platform::Label> _amountText;
  Platform::Handle<MultiSwitch> _metSwitch;
  Platform::Handle<MultiSwitch> _typeSwitch;
  Platform::Handle<MultiSwitch> _colorSwitch;
  Platform::Handle<Platform::Label> _starsAmount;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
  Platform::Handle<TooltipWithMessageOpener> _tooltipOpener;

  // At run time.
  Requirement _requirement;
};

// Switches one of the orders on and off.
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

  // At run time.
  bool _isSelected = false;
};

// The orders of the list; each counts where those before it are equal.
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

// Bars that choose whom the list shows. The list makes room for them when the player wants them.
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
    fields(FIELDS(_filters, _barsSwitch, _itemsGrid, _defaultState, _itemsGridMoveOffset,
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

  // At run time.
  bool _state = false;
  std::optional<Platform::Vector2> _itemsGridSize;  // without the bars
  Platform::Tween _move;
};

// The heroes whom the player sends, and below them all whom he could choose.
class MissionSquadEditor : public SceneObject {
 public:
  using SelectedHeroesChangedEventArgs = Ostrel::Core::GenericEventArgs<MissionHeroes>;

  void Setup(uint16_t slotsCount) {
    _slotsCount = slotsCount;
    _isInEditMode = false;
    _editModeSwitch->SetState(false);
    Selection().SetSelectedItemNoRefresh(nullptr);
    _selectedHeroes.clear();
    _filters->Setup();
    ShowHeroes();
  }

  // Those whom a filter hides stay out.
  void SetSelected(const MissionHeroes& heroes) {
    std::vector<HeroSlotPointer> selected;
    for (const auto& hero : heroes) {
      const auto slot = std::ranges::find_if(_slots, [&](const HeroSlotPointer& each) {
        return each->HeroInstance->InstanceId() == hero->InstanceId();
      });
      if (slot != _slots.end()) selected.push_back(*slot);
    }
    Selection().SetSelectedItems(std::move(selected));
    RefreshSelection();
  }

  // All of them, also those whom a filter would hide.
  void Choose(const MissionHeroes& heroes) {
    SetSelected(heroes);
    if (_selectedHeroes.size() < heroes.size()) ListHeroes(heroes, heroes);
  }

  bool IsInEditMode() const { return _isInEditMode; }
  void ToggleEditMode() {
    _isInEditMode = !_isInEditMode;
    _editModeSwitch->SetState(_isInEditMode);
    if (_isInEditMode) _previouslySelected = _selectedHeroes;
  }
  void OnBackButtonPressed() {
    SetSelected(_previouslySelected);
    if (_isInEditMode) ToggleEditMode();
  }
  void OnDoneButtonPressed() { DoneButtonPressedEvent(); }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_allHeroesGrid, _squadMembersGrid, _editModeSwitch, _noHeroesToShowSwitch));
    fields(FIELDS(_filters, _sorters));
    fields.Press("OnDoneButtonPressed", &MissionSquadEditor::OnDoneButtonPressed);
  }

  Ostrel::Core::BevitorWeakEvent<SelectedHeroesChangedEventArgs> SelectedHeroesChangedEvent;
  Base::Event<> DoneButtonPressedEvent;

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    Selection().SetMultipleSelection(true);
    Selection().SelectedSlotChangedEvent.Add(
        {this, [this](const HeroSlotPointer&, bool) { RefreshSelection(); }});
    _filters->SelectedFiltersChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { ShowHeroes(); }});
    _sorters->SelectedSortersChangedEvent.Add({this, &MissionSquadEditor::ShowHeroes});
  }

 private:
  using Selectable = HeroSlotSelectableGridCollectionExtension;

  Selectable& Selection() const { return _allHeroesGrid->Get<Selectable>(); }

  void ShowHeroes() { ListHeroes(MissionHeroes(_selectedHeroes), {}); }
  void ListHeroes(const MissionHeroes& selected, const MissionHeroes& unfiltered) {
    GenericFilter::Heroes heroes;
    for (const auto& [id, hero] : Services().DataRoot()->HeroesInventory().Data()) {
      if (!hero->Template()->Data().IsTrainer()) heroes.push_back(hero);
    }
    GenericFilter::Heroes hidden = heroes;
    _filters->ApplyFilters(heroes);
    std::erase_if(hidden, [&](const auto& hero) {
      return std::ranges::find(heroes, hero) != heroes.end() ||
             std::ranges::find(unfiltered, hero) == unfiltered.end();
    });
    std::ranges::copy(hidden, std::back_inserter(heroes));
    _sorters->ApplySorters(heroes);
    _slots = HeroSlots(heroes);
    for (const auto& slot : _slots)
      slot->CanBeChosen = [](const HeroPointer& hero) { return !hero->OnMission(); };
    _noHeroesToShowSwitch->SetState(_slots.empty());
    const auto config = std::make_shared<HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
    config->CanSelectionStateChange = [self = Platform::Handle(this)](const auto& slot,
                                                                      auto state) {
      return self && self->CanChange(*slot, state);
    };
    _allHeroesGrid->Grid()->VirtualGrid().SetChildAlignment(Platform::Alignment::UpperCenter);
    _allHeroesGrid->Setup({config}, _slots);
    SetSelected(selected);
  }

  bool CanChange(const HeroSlot& slot, SelectedState state) const {
    if (state == SelectedState::Selected) return true;
    if (slot.IsEmpty()) return false;
    if (_selectedHeroes.size() >= _slotsCount) return Refuse("T_ALL_SLOTS_FILLED");
    return !slot.HeroInstance->OnMission() || Refuse("T_HERO_ON_MISSION");
  }
  bool Refuse(std::string_view tag) const {
    Toast(tag);
    return false;
  }

  void RefreshSelection() {
    _selectedHeroes.clear();
    for (const auto& slot : Selection().SelectedItems())
      _selectedHeroes.push_back(slot->HeroInstance);
    auto members = HeroSlots(_selectedHeroes);
    while (members.size() < _slotsCount)
      members.push_back(std::make_shared<HeroSlot>());
    const auto config = std::make_shared<HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
    config->CanSelectionStateChange = [](const auto&, auto) { return false; };
    config->ClickedNotSelectableAction = [self = Platform::Handle(this)](const auto& member) {
      if (self) self->OnMemberTapped(*member);
    };
    _squadMembersGrid->Grid()->VirtualGrid().SetChildAlignment(Platform::Alignment::UpperCenter);
    _squadMembersGrid->Setup({config}, std::move(members));
    SelectedHeroesChangedEvent.Invoke(SelectedHeroesChangedEventArgs(_selectedHeroes));
  }

  void OnMemberTapped(const HeroSlot& member) {
    if (!_isInEditMode) return ToggleEditMode();
    if (member.IsEmpty()) return;
    MissionHeroes others = _selectedHeroes;
    std::erase(others, member.HeroInstance);
    SetSelected(others);
  }

  Platform::Handle<HeroSlotGridCollection> _allHeroesGrid;
  Platform::Handle<HeroSlotGridCollection> _squadMembersGrid;
  Platform::Handle<MultiSwitch> _editModeSwitch;
  Platform::Handle<MultiSwitch> _noHeroesToShowSwitch;
  Platform::Handle<MissionFilters> _filters;
  Platform::Handle<MissionSorters> _sorters;

  // At run time.
  size_t _slotsCount = 0;
  bool _isInEditMode = false;
  std::vector<HeroSlotPointer> _slots;
  MissionHeroes _selectedHeroes;
  MissionHeroes _previouslySelected;
};

class MissionDetailsPopup : public PanelOf<MissionDetailsPopupConfig> {
 public:
  MissionDetailsPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnAutofillButtonPressed() {
    if (!_mission) return;
    if (Validate()) return Toast("T_ALERT_AUTOFILL_HEROES_ALREADY_SELECTED");
    MissionHeroes candidates;
    for (const auto& [id, hero] : Services().DataRoot()->HeroesInventory().Data()) {
      if (!hero->OnMission() && !hero->Template()->Data().IsTrainer()) candidates.push_back(hero);
    }
    const MissionHeroesSelector selector(_mission->Template()->Data().ReqHeroCount(),
                                         std::move(candidates), _mission->Requirements());
    MissionHeroes picked;
    const bool isMet = selector.SelectHeroes(picked);
    _missionSquadEditor->Choose(picked);
    _isAutofillUsed = true;
    if (!isMet) Toast("T_ALERT_CANT_AUTOFILL");
  }
  void OnStartButtonPressed() {
    if (!_mission) return;
    if (!Validate()) {
      Toast("T_ALERT_START_BUTTON_MISSION_REQUIREMENTS_NOT_MET");
      if (_selectedHeroes.empty()) _bumpAutofill->Bump();
      return;
    }
    if (const auto start = OpenedWith().OnMissionStart) start(_selectedHeroes, _isAutofillUsed);
    Close();
  }
  // First out of the changes in the squad.
  void OnSystemBackButtonPressed() override {
    if (!AcceptsSystemBackButton()) return;
    if (_missionSquadEditor->IsInEditMode()) return _missionSquadEditor->OnBackButtonPressed();
    Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_missionTitle, _missionRarity, _reward, _time, _requirements));
    fields(FIELDS(_missionSquadEditor, _allRequirementsMetSwitch, _bumpAutofill));
    fields.Press("OnAutofillButtonPressed", &MissionDetailsPopup::OnAutofillButtonPressed);
    fields.Press("OnStartButtonPressed", &MissionDetailsPopup::OnStartButtonPressed);
  }

 protected:
  void CustomAwake() override {
    PanelOf::CustomAwake();
    FollowTables<Tables::PlayerMissionRef>(*this, &MissionDetailsPopup::CloseIfGone);
    _missionSquadEditor->DoneButtonPressedEvent.Add({this, &MissionDetailsPopup::EndEditing});
    _missionSquadEditor->SelectedHeroesChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const MissionSquadEditor::SelectedHeroesChangedEventArgs& args) {
           _selectedHeroes = args.Data();
           Validate();
         }});
  }

  void Setup(MissionDetailsPopupConfig& config) override {
    _mission = config.Mission;
    _isAutofillUsed = false;
    if (!_mission) return;
    const auto& row = _mission->Template()->Data();
    const auto requirements = _mission->Requirements();
    _rowsInUse = std::min(requirements.size(), _requirements.size());
    for (size_t i = 0; i < _requirements.size(); ++i) {
      _requirements[i]->Object().SetActive(i < _rowsInUse);
      if (i < _rowsInUse) _requirements[i]->Setup(requirements[i]);
    }
    _missionTitle->SetText(_mission->Template()->Name());
    _missionRarity->Setup(row.Quality());
    _time->SetText(Services().StringFormatter()->FormatToHumanReadable(
        std::chrono::seconds(row.Duration()), 1));
    const auto rewards = row.RewardItems();
    _reward->Object().SetActive(!rewards.empty());
    if (!rewards.empty()) _reward->Setup(Model::RewardEntrySlot::From(*rewards.begin()));
    _missionSquadEditor->Setup(row.ReqHeroCount());
    Validate();
  }

 private:
  void EndEditing() {
    if (!Validate()) return Toast("T_DONE_BUTTON_ALERT_MISSION_REQUIREMENTS_NOT_MET");
    if (_missionSquadEditor->IsInEditMode()) _missionSquadEditor->ToggleEditMode();
    _isAutofillUsed = false;
  }
  // Each row counts anew.
  bool Validate() const {
    bool isMet = _mission && _selectedHeroes.size() == _mission->Template()->Data().ReqHeroCount();
    for (size_t i = 0; i < _rowsInUse; ++i)
      isMet &= _requirements[i]->Validate(_selectedHeroes);
    _allRequirementsMetSwitch->SetState(isMet);
    return isMet;
  }
  void CloseIfGone() {
    auto& missions = Services().DataRoot()->PlayerMissionsCache();
    if (!_mission || !missions.Find(_mission->Data().Id())) Close();
  }

  Platform::Handle<Platform::Label> _missionTitle;
  Platform::Handle<HeroStars> _missionRarity;
  Platform::Handle<RewardEntryBehaviour> _reward;
  Platform::Handle<Platform::Label> _time;
  std::vector<Platform::Handle<MissionRequirementBehaviour>> _requirements;
  Platform::Handle<MissionSquadEditor> _missionSquadEditor;
  Platform::Handle<MultiSwitch> _allRequirementsMetSwitch;
  Platform::Handle<BumpBehaviour> _bumpAutofill;

  // At run time.
  std::shared_ptr<Model::MissionInstance> _mission;
  MissionHeroes _selectedHeroes;
  size_t _rowsInUse = 0;
  bool _isAutofillUsed = false;
};

const Platform::Registered<MissionRequirementBehaviour, MissionSorter, MissionSorters,
                           MissionFilters, MissionSquadEditor, MissionDetailsPopup>
    registered;

}  // namespace
}  // namespace Brannick::Ui
