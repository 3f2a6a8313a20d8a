#include "ui/cards/heroes/hero_card.h"

#include "app/contract/audio.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/heroes_exps.h"
#include "model/heroes/heroes_teams.h"
#include "model/texts/language_manager.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/heroes/hero_sounds_behaviours.h"
#include "ui/toolkit/labels/debug_tools.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/screen/condition_provider.h"
#include "ui/toolkit/switches/multi_switches.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroInstanceCardBehaviour, LargeHeroCard, HeroCardExtension> registered;

template <class Setter>
void Show(const Platform::Handle<Setter>& label, const std::string& text) {
  if (label) label->SetText(text);
}

void Switch(const Platform::Handle<MultiSwitch>& target, auto state) {
  if (target) target->SetState(state);
}

}  // namespace

void HeroInstanceCardBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { ShowNames(); }});
}

void HeroInstanceCardBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Services().DataRoot()->HeroesTeams().HeroIsInUseStateChangedEvent.SubscribeOnceAsWeak(
      {this, &HeroInstanceCardBehaviour::OnInUseChanged});
  if (_hero) UpdateDisplay();  // the teams may have changed while the card was disabled
}

void HeroInstanceCardBehaviour::CustomOnDisable() {
  Services().DataRoot()->HeroesTeams().HeroIsInUseStateChangedEvent.Unsubscribe(
      {this, &HeroInstanceCardBehaviour::OnInUseChanged});
  SceneObject::CustomOnDisable();
}

std::vector<HeroCardExtension*> HeroInstanceCardBehaviour::Extensions() const {
  if (_extensions.empty()) return Object().GetAll<HeroCardExtension>();
  std::vector<HeroCardExtension*> extensions;
  for (const auto& extension : _extensions)
    if (extension) extensions.push_back(extension.Get());
  return extensions;
}

void HeroInstanceCardBehaviour::SetTeamEditor(HeroesTeamEditor* editor) {
  if (_teamEditor && _teamEditor.Get() != editor) {
    _teamEditor->IsInEditModeChangedEvent.Unsubscribe(
        {this, [](const IsInTeamEditModeEventArgs&) {}});
  }
  _teamEditor = editor;
}

HeroesTeamEditor* HeroInstanceCardBehaviour::TeamEditor() const {
  return _teamEditor.Get();
}

void HeroInstanceCardBehaviour::Setup(const HeroPointer& hero,
                                      HeroLockedStateVisibility lockedState,
                                      bool isTeamEditorCard) {
  const auto extensions = Extensions();
  for (auto* const extension : extensions)
    extension->OnBeforeSetup();
  _hero = hero;
  _heroTemplate = hero->Template();
  _isLockedStateEnabled = lockedState;
  _isTeamEditorCard = isTeamEditorCard;

  ShowNames();
  ShowFigure();
  Switch(_heroDarkBackgroundSwitch, false);
  ShowStats({.Power = hero->Power(),
             .Attack = hero->Atk(),
             .Defence = hero->Def(),
             .Health = hero->Hp()});
  if (_heroStars) _heroStars->Setup(hero);
  if (!_heroStars) ShowStars(hero->Stars());
  if (_greyOut) _greyOut->RevertGreyscale();
  ShowQuality(hero->Stars());
  if (isTeamEditorCard) Switch(_selectionMarkSwitch, SelectionMark::None);
  if (_teamEditor) {
    _teamEditor->IsInEditModeChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const IsInTeamEditModeEventArgs&) { OnEditModeChanged(); }});
  }
  RefreshIsLocked();
  UpdateDisplay();
  Switch(_maxLevelSwitch, hero->IsMaxLevel());
  Switch(_levelUpSwitch, false);
  Switch(_maxLevelAbleToAscendSwitch, hero->IsPossibleAscendCandidate(false));
  ShowLevels(std::to_string(hero->Level()),
             Services().DataRoot()->HeroesExpsCache().GetMaxLevelForStars(hero->Stars()));
  for (const auto& label : {_heroLevelLabel, _levelWithMaxLevel})
    if (label) label->Object().SetActive(true);
  if (_level) _level->Object().SetActive(true);
  TagForTutorials();
  for (auto* const extension : extensions)
    extension->SetHero(hero);
}

void HeroInstanceCardBehaviour::Setup(const HeroTemplatePointer& hero, LevelMode level,
                                      StarsMode stars) {
  if (!hero) return;
  const auto extensions = Extensions();
  for (auto* const extension : extensions)
    extension->OnBeforeSetup();
  _hero = nullptr;
  _heroTemplate = hero;
  _isTeamEditorCard = false;
  _isLockedStateEnabled = HeroLockedStateVisibility::Disabled;

  const Tables::StaticHeroEntity& row = hero->Data();
  const bool isFinished = stars == StarsMode::MaxStars;
  const uint8_t shownStars = isFinished ? row.StarsMax() : row.StarsMin();
  Model::HeroesExpsCache& levels = Services().DataRoot()->HeroesExpsCache();
  const uint16_t shownLevel =
      level == LevelMode::Max ? levels.GetMaxLevelForStars(shownStars) : uint16_t{1};
  ShowNames();
  ShowFigure();
  ShowStats(hero->TryGetHeroStats({shownStars, shownLevel}, isFinished ? row.MaxSkillLevel() : 1));
  if (_heroStars) _heroStars->Object().SetActive(stars != StarsMode::Disabled);
  ShowStars(stars == StarsMode::Disabled ? 0 : shownStars);
  if (_greyOut) _greyOut->RevertGreyscale();
  ShowQuality(shownStars);
  // Turns off the marks that only a hero of the player can have.
  for (const auto& mark : {_lockedSwitch, _inUseMultiSwitch, _selectionMarkSwitch,
                           _maxLevelAbleToAscendSwitch, _levelUpSwitch, _heroDarkBackgroundSwitch})
    Switch(mark, false);
  RefreshHint();
  Switch(_maxLevelSwitch, level == LevelMode::Max);
  ShowLevels(std::to_string(shownLevel), levels.HighestLevelDefined());
  if (_heroLevelLabel) _heroLevelLabel->Object().SetActive(level != LevelMode::Disabled);
  if (_level) {
    _level->Object().SetActive(level != LevelMode::Disabled &&
                               level != LevelMode::FirstWithMaximum);
  }
  if (_levelWithMaxLevel) {
    _levelWithMaxLevel->Object().SetActive(level == LevelMode::FirstWithMaximum);
  }
  TagForTutorials();
  for (auto* const extension : extensions)
    extension->SetHero(hero, level, stars);
}

void HeroInstanceCardBehaviour::TagForTutorials() const {
  if (_tutorialTag) _tutorialTag->SetupTag("_" + std::to_string(_heroTemplate->Data().Id()));
}

void HeroInstanceCardBehaviour::ShowFigure() {
  const Tables::StaticHeroEntity& row = _heroTemplate->Data();
  if (_soundsLoader) _soundsLoader->Load(row.Id());
  if (_heroAvatar) _heroAvatar->LoadAssetAsync(*Services().AssetsLoader(), row.AvatarFile());
  if (_skeleton) _skeleton->LoadHero(row.Id(), _heroFullBodyAvatar.Get());
}

void HeroInstanceCardBehaviour::ShowNames() {
  if (!_heroTemplate) return;
  const std::string id =
      DebugTools::ProcessDebugLabelString(Base::Format("[{0}] ", _heroTemplate->Data().Id()));
  Show(_nameLabel, id + _heroTemplate->Name());
  Show(_heroOriginLabel, id + _heroTemplate->Title());
}

void HeroInstanceCardBehaviour::ShowStars(int stars) const {
  if (_heroStars && stars > 0) _heroStars->Setup(stars);
  if (_heroStars || !_starsSpawner) return;
  stars > 0 ? _starsSpawner->Spawn(stars) : _starsSpawner->Clear();
}

void HeroInstanceCardBehaviour::ShowStats(const Model::HeroStats& stats) {
  const Model::StringFormatter& formatter = *Services().StringFormatter();
  Show(_powerLabel, std::to_string(stats.Power));
  Show(_attackLabel, formatter.FormatStatAmount(stats.Attack));
  Show(_defenceLabel, formatter.FormatStatAmount(stats.Defence));
  Show(_healthLabel, formatter.FormatStatAmount(stats.Health));
}

void HeroInstanceCardBehaviour::ShowQuality(int stars) {
  const bool isHigher = stars >= Model::HeroInstance::HIGHER_QUALITY_STARS;
  Switch(_higherHeroQualitySwitch, isHigher);
  const auto& colors = isHigher && _multiSwitchColorHigherQuality ? _multiSwitchColorHigherQuality
                                                                  : _multiSwitchColor;
  Switch(colors, _heroTemplate->Data().Color());
}

void HeroInstanceCardBehaviour::ShowLevels(const std::string& level, int32_t maxLevel) {
  _currentMaxLevel = maxLevel;
  Show(_heroLevelLabel, level);
  Show(_level, level);
  if (_levelWithMaxLevel) _levelWithMaxLevel->SetText({level, maxLevel});
}

void HeroInstanceCardBehaviour::SetStats(uint16_t level, const Model::HeroStats& stats,
                                         std::optional<int32_t> maxLevel) {
  const int32_t ownMaximum = _currentMaxLevel;
  ShowLevels(std::to_string(level), maxLevel.value_or(ownMaximum));
  _currentMaxLevel = ownMaximum;
  Switch(_maxLevelSwitch, level == stats.MaxLevel);
  ShowStats(stats);
}

void HeroInstanceCardBehaviour::SetupStars(uint8_t stars) {
  if (stars == 0) return;
  ShowStars(stars);
  if (_heroTemplate) ShowQuality(stars);
}

void HeroInstanceCardBehaviour::SetupLevelUpButton() {
  Switch(_levelUpSwitch, _hero && !_hero->IsMaxLevel());
}

void HeroInstanceCardBehaviour::SetSelectionMarkState(bool isInUse) {
  Switch(_selectionMarkSwitch, isInUse ? SelectionMark::InUse : SelectionMark::None);
}

bool HeroInstanceCardBehaviour::IsPartOfAnyTeam() const {
  return _hero && Services().DataRoot()->HeroesTeams().IsPartOfAnyTeam(_hero);
}

bool HeroInstanceCardBehaviour::IsPartOfTeam(int32_t teamNumber) const {
  return _hero && Services().DataRoot()->HeroesTeams().IsPartOfTeam(_hero, teamNumber);
}

bool HeroInstanceCardBehaviour::IsInUse() const {
  if (_teamEditor && _teamEditor->IsInEditMode()) return false;
  return _teamNumber < 1 ? IsPartOfAnyTeam() : IsPartOfSpecificTeam();
}

bool HeroInstanceCardBehaviour::IsInUseByTeam(int32_t teamNumber) const {
  const bool isEdited = _teamEditor && _teamEditor->IsInEditMode();
  return !isEdited && !_isTeamEditorCard && IsPartOfTeam(teamNumber);
}

const Model::HeroSounds* HeroInstanceCardBehaviour::Sounds() const {
  return _soundsLoader ? &_soundsLoader->Sounds() : nullptr;
}

HeroAdditionalSounds* HeroInstanceCardBehaviour::HeroAdditionalSounds() const {
  return _heroAdditionalSounds.Get();
}

void HeroInstanceCardBehaviour::UpdateDisplay() {
  RefreshHint();
  RefreshInUse();
}

void HeroInstanceCardBehaviour::RefreshHint() {
  if (!_hintButton) return;
  _hintButton->Object().SetActive(_shouldDisplayHintButton &&
                                  _shouldDisplayHintButton->Condition());
}

void HeroInstanceCardBehaviour::RefreshInUse() {
  if (!_hero) return;
  const int32_t editedTeam = Services().DataRoot()->HeroesTeams().CurrentTeamIndex();
  bool isInUse = editedTeam == -1 ? IsInUse() : IsPartOfTeam(editedTeam);
  _hero->SetIsInUse(isInUse);
  if (_isTeamEditorCard && _teamEditor && _teamEditor->IsInEditMode()) {
    Switch(_selectionMarkSwitch, isInUse ? SelectionMark::ChosenInEditedTeam : SelectionMark::None);
    isInUse = false;
  } else {
    SetSelectionMarkState(isInUse);
  }
  Switch(_inUseMultiSwitch, isInUse);
}

void HeroInstanceCardBehaviour::OnInUseChanged(
    const Model::HeroIsInUseStateChangedEventArgs& args) {
  if (args.Hero && args.Hero == _hero) UpdateDisplay();
}

void HeroInstanceCardBehaviour::OnEditModeChanged() {
  UpdateDisplay();
  RefreshIsLocked();
}

void HeroInstanceCardBehaviour::RefreshIsLocked() {
  if (!_lockedSwitch || !_hero) return;
  const auto greyOut = [this](bool isGrey) {
    if (_greyOut) isGrey ? _greyOut->ApplyGreyscale() : _greyOut->RevertGreyscale();
    Switch(_lockedSwitch, isGrey);
  };
  switch (_isLockedStateEnabled) {
    using enum HeroLockedStateVisibility;
    case EnabledAlways:
      return Switch(_lockedSwitch, _hero->IsLocked());
    case EnabledWhenNotInUse:
      return Switch(_lockedSwitch, _hero->IsLocked() && !IsInUse());
    case LockedWhenOnMission:
      return greyOut(_hero->OnMission());
    case LockedWhenHeroNotAllowedInBattle: {
      const auto top = Services().PanelsManager()->GetTopMostPanel();
      const auto* const battle =
          top ? dynamic_cast<const IBattlePanel*>(top->PanelBehaviour()) : nullptr;
      if (battle) greyOut(!battle->IsHeroInstanceAllowedInCurrentBattle(*_hero));
      return;
    }
    case EnabledWhenNotInEditModeAndNotInUse:
      return Switch(_lockedSwitch,
                    _teamEditor && !_teamEditor->IsInEditMode() && _hero->IsLocked() && !IsInUse());
    default:
      return Switch(_lockedSwitch, false);
  }
}

// If the card is in a list, its slot in the list decides what the button does.
void HeroInstanceCardBehaviour::OnHintClick() {
  auto* const slot = Object().GetInParents<HeroSlotSelectableGridCollectionSlot>();
  slot ? slot->OnHintClick() : ShowHeroCard();
}

void HeroInstanceCardBehaviour::ShowHeroCard() {
  if (!_hero) return ShowHeroCardTemplate();
  Open(HeroInstanceDetailsConfig{.SelectedHero = _hero});
}

void HeroInstanceCardBehaviour::ShowHeroCardTemplate(bool playVo) {
  Open(ShowHeroTemplatePopupConfig{.HeroTemplate = _heroTemplate, .PlayVo = playVo});
}

void HeroInstanceCardBehaviour::ShowAscendScreen() {
  Open(AscendScreenPanelSetupConfig{.MainHero = _hero});
}

void HeroInstanceCardBehaviour::ShowLevelUpScreen() {
  OpenHeroesInUpgradeMode();
}

void HeroInstanceCardBehaviour::ToggleLock() {
  if (!_hero) return;
  _hero->SetIsLocked(!_hero->IsLocked(), Services());
  RefreshIsLocked();
}

void HeroInstanceCardBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  // The parts of a small card, as in lists.
  fields(FIELDS(_heroAvatar, _heroStars, _level, _multiSwitchColor, _selectionMarkSwitch,
                _lockedSwitch));
  // The parts that larger cards add.
  fields.Optional(FIELDS(_nameLabel, _heroOriginLabel, _powerLabel, _heroLevelLabel, _attackLabel,
                         _defenceLabel, _healthLabel, _hintButton, _inUseMultiSwitch,
                         _multiSwitchColorHigherQuality, _higherHeroQualitySwitch,
                         _heroFullBodyAvatar, _maxLevelSwitch, _maxLevelAbleToAscendSwitch,
                         _heroDarkBackgroundSwitch, _skeleton, _soundsLoader, _heroAdditionalSounds,
                         _levelWithMaxLevel, _shouldDisplayHintButton, _greyOut, _levelUpSwitch,
                         _extensions, _starsSpawner, _tutorialTag));
  fields.Call("OnHintClick", &HeroInstanceCardBehaviour::OnHintClick);
  fields.Call("ShowHeroCard", &HeroInstanceCardBehaviour::ShowHeroCard);
  fields.Call<HeroInstanceCardBehaviour, void>("ShowHeroCardTemplate",
                                               &HeroInstanceCardBehaviour::ShowHeroCardTemplate);
  fields.Call("ShowAscendScreen", &HeroInstanceCardBehaviour::ShowAscendScreen);
  fields.Call("ShowLevelUpScreen", &HeroInstanceCardBehaviour::ShowLevelUpScreen);
  fields.Call("ToggleLock", &HeroInstanceCardBehaviour::ToggleLock);
}

void LargeHeroCard::ShowButtons(bool canBeLocked, bool canTrainSkill) {
  Switch(_lockButtonSwitch, canBeLocked && Hero());
  Switch(_upgradeSkillSwitch, canTrainSkill && Hero());
}

void LargeHeroCard::Describe(Platform::Fields& fields) {
  HeroInstanceCardBehaviour::Describe(fields);
  fields(FIELDS(_lockButtonSwitch, _upgradeSkillSwitch));
}

}  // namespace Brannick::Ui
