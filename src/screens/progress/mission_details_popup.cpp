#include <algorithm>
#include <array>
#include <chrono>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "framework/core/engine/color_extensions.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/missions/missions.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/progress/mission_details.h"
#include "screens/progress/mission_squad_editor.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Requirement = std::shared_ptr<Model::MissionRequirement>;

// A requirement of a mission: which heroes are needed, how many, and how many are already selected.
class MissionRequirementBehaviour : public SceneObject {
 public:
  enum class Type : int32_t { Color, Stars, Class };

  void Setup(Requirement requirement) {
    _requirement = std::move(requirement);
    const std::string kind = ShowKind();
    _tooltipOpener->SetCustomText(Services().Localization()->Translate(
        "T_MISSION_REQUIREMENT_TOOLTIP", {_requirement->Amount(), kind}));
  }

  bool Validate(const MissionHeroes& heroes) const {
    const int amount = _requirement->Amount();
    const int valid = _requirement->CountValid(heroes);
    const bool isMet = valid >= amount;
    using Ostrel::Vantic::ColorExtensions::ToRGBHex;
    _amountText->SetText(
        isMet ? Base::Format("<color={0}>{1} / {2}", ToRGBHex(_requirementsMet), amount, amount)
              : Base::Format("<color={0}>{1}</color> / {2}", ToRGBHex(_requirementsNotMet), valid,
                             amount));
    _metSwitch->SetState(isMet);
    return isMet;
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_amountText, _metSwitch, _starsAmount, _classImage, _tooltipOpener,
                  _requirementsNotMet, _requirementsMet, _typeSwitch, _colorSwitch));
  }

 private:
  // Shows the kind of hero that is required, and returns its name.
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
    if (const auto name = names.Find(wanted.HeroClass())) {
      ShowFile(*_classImage, name->Data().IconFile());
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
  Platform::Color _requirementsNotMet{1, 0, 0, 1};
  Platform::Color _requirementsMet{0, 1, 0, 1};

  // Set at run time, not by layouts.
  Requirement _requirement;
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
    _missionSquadEditor->SetSelected(picked);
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
  // In edit mode, this only undoes the changes to the squad. Otherwise it closes the popup.
  void OnSystemBackButtonPressed() override {
    if (!AcceptsSystemBackButton()) return;
    if (_missionSquadEditor->IsInEditMode()) return _missionSquadEditor->OnBackButtonPressed();
    Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_missionTitle, _reward, _time, _requirements));
    fields.SpawnerOf<HeroStar>(FIELDS(_missionRarity));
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
    _missionRarity->Spawn(row.Quality());
    _time->SetText(Services().StringFormatter()->FormatToHumanReadable(
        std::chrono::seconds(row.Duration()), 1));
    ShowMissionReward(row, *_reward);
    _missionSquadEditor->Setup(row.ReqHeroCount());
    Validate();
  }

 private:
  void EndEditing() {
    if (!Validate()) return Toast("T_DONE_BUTTON_ALERT_MISSION_REQUIREMENTS_NOT_MET");
    if (_missionSquadEditor->IsInEditMode()) _missionSquadEditor->ToggleEditMode();
    _isAutofillUsed = false;
  }
  // Returns whether the squad is complete and meets all requirements. Also updates the row of each
  // requirement.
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
  Platform::Handle<TemplateSpawnerHelper> _missionRarity;
  Platform::Handle<RewardEntryBehaviour> _reward;
  Platform::Handle<Platform::Label> _time;
  std::vector<Platform::Handle<MissionRequirementBehaviour>> _requirements;
  Platform::Handle<MissionSquadEditor> _missionSquadEditor;
  Platform::Handle<MultiSwitch> _allRequirementsMetSwitch;
  Platform::Handle<BumpBehaviour> _bumpAutofill;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::MissionInstance> _mission;
  MissionHeroes _selectedHeroes;
  size_t _rowsInUse = 0;
  bool _isAutofillUsed = false;
};

const Platform::Registered<MissionRequirementBehaviour, MissionDetailsPopup> registered;

}  // namespace

void ShowMissionReward(const Tables::StaticMissionEntity& mission, RewardEntryBehaviour& card) {
  const auto rewards = mission.RewardItems();
  Model::RewardEntrySlot reward;
  if (!rewards.empty()) reward = Model::RewardEntrySlot::From(*rewards.begin());
  card.Object().SetActive(reward.HasReward());
  if (reward.HasReward()) return card.Setup(reward);
  if (rewards.empty()) return;
  GLog::Warning(Base::Format("Specified mission rewards are invalid. Item: {0}, Hero: {1}",
                             reward.ItemTemplateId, reward.HeroTemplateId),
                &card);
}

}  // namespace Brannick::Ui
