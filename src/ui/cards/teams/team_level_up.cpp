#include "ui/cards/teams/team_level_up.h"

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/dividable_heroes_grid.h"
#include "ui/cards/teams/poses.h"
#include "ui/cards/teams/team_level.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/looks/bottom_menu_hide.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TeamLevelUpBehaviour> registered;

}  // namespace

void TeamLevelUpBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  if (!_heroesGrid) return;
  _heroesGrid->AdjustSelectedEvent.SubscribeOnceAsWeak(
      {this, &TeamLevelUpBehaviour::OnAdjustSelectedItems});
}

void TeamLevelUpBehaviour::CustomStart() {
  SceneObject::CustomStart();
  UpdateDisplayedLevelUpData();
  if (_upgradeModeBroadcast) _upgradeModeBroadcast->SetState(_isInUpgradeMode);
  if (!_isInUpgradeMode) MoveTo(false, true, {});
}

// The upgrade screen may still be open from before the player left. Its animations were stopped
// then, so this shows its values again.
void TeamLevelUpBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_isInUpgradeMode) UpdateDisplayedLevelUpData();
}

void TeamLevelUpBehaviour::CustomOnDisable() {
  // An open upgrade screen replaces the bottom menu. Hides the menu without an animation, so that
  // the player doesn't see it disappear when he returns.
  if (_isInUpgradeMode) _fullyOpened ? SetBottomMenuHidden(true, true) : CloseUpgradeScreen(true);
  BlockInput(false);
  SceneObject::CustomOnDisable();
}

bool TeamLevelUpBehaviour::IsMaxLevel() const {
  return Services().DataRoot()->CurrentPlayer().IsMaxTeamLevelReached();
}

void TeamLevelUpBehaviour::UpdateDisplayedLevelUpData() {
  auto& services = Services();
  if (IsMaxLevel() || _selectedHeroes.empty() || !_isInUpgradeMode) {
    _levelUpStateSwitch->SetState(State::NoHeroesSelected);
    _hasEnoughElixirSwitch->SetState(ResourceState::NoNeeded);
    _hasEnoughGoldSwitch->SetState(ResourceState::NoNeeded);
    _hasEnoughResourcesSwitch->SetState(false);
    _elixirNeeded->SetText("0");
    _goldNeeded->SetText("0");
    return _levelBehaviour->OnCancelUpgrade();
  }
  const LevelUpData preview = TeamLevelUpCalculator(services).RecalculateLevelUp(_selectedHeroes);
  const uint16_t level = services.DataRoot()->CurrentPlayer().Get().TeamLevel();
  const auto show = [&](const Platform::Handle<TextSetter>& label,
                        const Platform::Handle<MultiSwitch>& target, int64_t cost,
                        Model::CurrencyType currency) {
    label->SetText(services.StringFormatter()->FormatCurrencyAmount(cost));
    const ResourceState state = cost == 0 ? ResourceState::NoNeeded
                                : services.Currencies()->HasEnoughCurrency(cost, currency)
                                    ? ResourceState::HasEnough
                                    : ResourceState::DoesntHaveEnough;
    target->SetState(state);
    return state != ResourceState::DoesntHaveEnough;
  };
  const bool hasElixir = show(_elixirNeeded, _hasEnoughElixirSwitch, preview.LevelUpElixirCost,
                              Model::CurrencyType::Elixir);
  const bool hasGold =
      show(_goldNeeded, _hasEnoughGoldSwitch, preview.LevelUpGoldCost, Model::CurrencyType::Gold);
  _hasEnoughResourcesSwitch->SetState(hasElixir && hasGold);
  _levelUpStateSwitch->SetState(preview.NewLevel == level ? State::HeroesSelectedNoLevelUp
                                                          : State::HeroesSelectedLevelUp);
  _levelBehaviour->Setup({level, preview.NewExpAmount, preview.NewLevel - level}, true);
}

void TeamLevelUpBehaviour::EnterUpgradeMode(bool instantEnter, bool instantLeave,
                                            Base::Callback<void()> onExit) {
  if (_isInUpgradeMode) return;
  _instantClose = instantLeave;
  SetBottomMenuHidden(true, instantEnter);
  if (onExit) _onExitUpgradeModeAction = std::move(onExit);
  _isInUpgradeMode = true;
  ClearSelection();
  NotifyModeChanged();
  UpdateDisplayedLevelUpData();
  OpenUpgradeScreen(instantEnter);
}

void TeamLevelUpBehaviour::NotifyModeChanged() {
  if (_upgradeModeBroadcast) _upgradeModeBroadcast->SetState(_isInUpgradeMode);
  UpgradeModeStateChangedEvent.Invoke(Ostrel::Core::GenericEventArgs<bool>(_isInUpgradeMode));
}

void TeamLevelUpBehaviour::OpenUpgradeScreen(bool isInstant) {
  MoveTo(true, isInstant, [this] { _fullyOpened = true; });
}

void TeamLevelUpBehaviour::CloseUpgradeScreen(bool isInstant) {
  SetBottomMenuHidden(false, isInstant);
  if (_upgradeModeBroadcast) _upgradeModeBroadcast->SetState(false);
  MoveTo(false, isInstant, [this] { ExitUpgradeMode(); });
}

void TeamLevelUpBehaviour::CloseUpgradeScreen() {
  _fullyOpened = false;
  CloseUpgradeScreen(_instantClose);
}

void TeamLevelUpBehaviour::ExitUpgradeMode() {
  if (!_isInUpgradeMode) return;
  _isInUpgradeMode = false;
  _fullyOpened = false;
  ClearSelection();
  UpdateDisplayedLevelUpData();
  NotifyModeChanged();
  BlockInput(false);
  if (const auto action = std::exchange(_onExitUpgradeModeAction, {})) action();
}

void TeamLevelUpBehaviour::ExitUpgradeModeNoAction() {
  if (!_isInUpgradeMode) return;
  _onExitUpgradeModeAction = {};
  CloseUpgradeScreen(true);
}

// Input is blocked exactly as long as the upgrade screen moves.
bool TeamLevelUpBehaviour::MoveTo(bool isOpen, bool isInstant, Base::Callback<void()> onEnded) {
  if (!isInstant && _upgradeScreenAnimation.IsPlaying()) return false;
  _upgradeScreenAnimation.Kill();
  const Movement movement{isInstant ? 0 : _animationDuration, _animationCurve};
  _upgradeScreenAnimation =
      Ui::MoveTo(_upgradeScreenRect,
                 isOpen ? _upgradeScreenOpenPosition : _upgradeScreenClosedPosition, movement);
  Ui::MoveTo(_topRect, isOpen ? _topRectOpenPosition : _topRectClosedPosition, movement);
  const bool isWide = isOpen || IsMaxLevel();
  ResizeTo(_progressBarRect, isWide ? _progressBarOpenSize : _progressBarClosedSize, movement);
  FadeTo(_teamEditorCanvas, !isOpen, movement);
  BlockInput(static_cast<bool>(_upgradeScreenAnimation));
  if (!_upgradeScreenAnimation) {
    if (onEnded) onEnded();
    return true;
  }
  _upgradeScreenAnimation.OnComplete({this, [this, onEnded = std::move(onEnded)] {
                                        BlockInput(false);
                                        if (onEnded) onEnded();
                                      }});
  return true;
}

void TeamLevelUpBehaviour::BlockInput(bool isBlocked) const {
  if (_inputBlocker) _inputBlocker->SetActive(isBlocked);
}

// The upgrade screen takes the place of the bottom menu. The menu is looked up here, because this
// object isn't part of the main screen yet when it is created.
void TeamLevelUpBehaviour::SetBottomMenuHidden(bool isHidden, bool isInstant) {
  const auto* const screen = Object().GetInParents<PanelBehaviour>();
  if (!_bottomMenuHide && screen) {
    _bottomMenuHide = screen->Object().GetInChildren<BottomMenuHide>(true);
  }
  if (!_bottomMenuHide) return;
  _bottomMenuHide->SetInstantHide(isInstant);
  _bottomMenuHide->SetEnabled(isHidden);
}

void TeamLevelUpBehaviour::OnBackButtonPressed() {
  if (!_fullyOpened) return;
  ClearSelection();
  UpdateDisplayedLevelUpData();
  CloseUpgradeScreen();
}

void TeamLevelUpBehaviour::SelectCard(const HeroPointer& hero) {
  if (std::ranges::find(_selectedHeroes, hero) == _selectedHeroes.end()) {
    _selectedHeroes.push_back(hero);
  }
  UpdateDisplayedLevelUpData();
}

void TeamLevelUpBehaviour::DeselectCard(const HeroPointer& hero) {
  std::erase(_selectedHeroes, hero);
  UpdateDisplayedLevelUpData();
}

std::vector<uint64_t> TeamLevelUpBehaviour::SelectedIds() const {
  std::vector<uint64_t> ids;
  for (const auto& hero : _selectedHeroes)
    if (const auto id = hero->InstanceId()) ids.push_back(*id);
  return ids;
}

// Checks the teams and not the marks on the heroes' cards, since a hero's card may never have been
// shown.
bool TeamLevelUpBehaviour::CanSelectHeroCard(const HeroPointer& hero) const {
  return _isInUpgradeMode && hero && !hero->IsLocked() &&
         !Services().DataRoot()->HeroesTeams().IsPartOfAnyTeam(hero);
}

void TeamLevelUpBehaviour::OnAdjustSelectedItems(const AdjustSelectedEventArgs& args) {
  TeamLevelUpCalculator(Services())
      .FillInWithHeroesPlayerCanAfford(args.Selected, args.Candidates, args.MainGridSelected);
}

void TeamLevelUpBehaviour::OnSacrificeButtonPressed() {
  if (IsMaxLevel()) return _alertMaxLevel->ShowAlert();
  if (_selectedHeroes.empty()) return _alertNoHeroes->ShowAlert();
  const TeamLevelUpCalculator calculator(Services());
  const LevelUpData preview = calculator.RecalculateLevelUp(_selectedHeroes);
  if (!CanPay({preview.LevelUpGoldCost, Model::CurrencyType::Gold}, *_alertNoResources) ||
      !CanPay({preview.LevelUpElixirCost, Model::CurrencyType::Elixir}, *_alertNoResources)) {
    return;
  }
  if (std::ranges::all_of(_selectedHeroes,
                          [](const auto& hero) { return hero->IsRecommendedToSacrifice(); })) {
    return SacrificeSelected(preview);
  }
  Model::Localization& texts = *Services().Localization();
  ConfirmationPopup::Config question;
  question.Text = texts.Translate("T_INFO_CONFIRMATION_POPUP");
  question.LeftButtonText = texts.Translate("B_CONTINUE");
  question.RightButtonText = texts.Translate("B_CANCEL");
  question.ResultCallback =
      ConfirmationPopup::IfLeft({this, [this, preview] { SacrificeSelected(preview); }});
  Open(std::move(question));
}

void TeamLevelUpBehaviour::SacrificeSelected(const LevelUpData& preview) {
  const bool isLevelUp =
      Services().DataRoot()->CurrentPlayer().Get().TeamLevel() < preview.NewLevel;
  const std::vector<uint64_t> ids = SelectedIds();
  if (ids.empty()) {
    return GLog::Error(
        Base::Format("Trying to sacrifice 0 heroes, aborting, selectedHeroes count: {0}",
                     _selectedHeroes.size()));
  }
  ClearSelection();
  if (_heroesGrid) _heroesGrid->ClearSelection();  // even if the server then refuses the upgrade
  UpdateDisplayedLevelUpData();
  SetQuestBannersActive(false);
  // The request doesn't belong to this screen, because its answer must switch the quest banners on
  // again even if the screen has been destroyed.
  Brannick::Send<Net::LevelUpTeamRequest>(Services(), &Services(), ids)
      .Then([self = Platform::Handle(this), isLevelUp] {
        if (!self) return SetQuestBannersActive(true);
        self->_levelBehaviour->StartUpgradeAnimation(isLevelUp,
                                                     [] { SetQuestBannersActive(true); });
        Services().DataRoot()->HeroesTeams().UpdateAllDisplayedHeroCards();
      })
      .Else([] { SetQuestBannersActive(true); });
}

void TeamLevelUpBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_levelBehaviour, _elixirNeeded, _goldNeeded, _alertNoResources, _alertNoHeroes,
                _alertMaxLevel, _animationDuration, _animationCurve, _hasEnoughElixirSwitch,
                _hasEnoughGoldSwitch, _hasEnoughResourcesSwitch, _levelUpStateSwitch));
  fields.Optional(FIELDS(_upgradeModeBroadcast, _heroesGrid, _inputBlocker, _upgradeScreenRect,
                         _upgradeScreenOpenPosition, _upgradeScreenClosedPosition, _topRect,
                         _topRectOpenPosition, _topRectClosedPosition, _teamEditorCanvas,
                         _progressBarRect, _progressBarOpenSize, _progressBarClosedSize,
                         _bottomMenuHide));
  fields.Press("OnUpgradeButtonPressed", &TeamLevelUpBehaviour::OnUpgradeButtonPressed);
  fields.Press("OnSacrificeButtonPressed", &TeamLevelUpBehaviour::OnSacrificeButtonPressed);
  fields.Press("OnBackButtonPressed", &TeamLevelUpBehaviour::OnBackButtonPressed);
}

}  // namespace Brannick::Ui
