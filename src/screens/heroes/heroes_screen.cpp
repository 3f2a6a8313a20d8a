#include <algorithm>
#include <utility>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/screen_place.h"
#include "base/callback.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "screens/heroes/collection_tab.h"
#include "screens/heroes/deck_tab.h"
#include "screens/heroes/heroes_screen_tab.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

class HeroesScreenTabButton : public SceneObject {
 public:
  HeroesScreenTab* Tab() const { return _tab.Get(); }
  bool Selected() const { return _selected; }
  void SetSelected(bool isSelected);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroesScreenTab> _tab;
  Platform::Handle<MultiSwitch> _image;

  // Set at run time, not by layouts.
  bool _selected = false;
};

// The heroes tab. One page has the player's heroes, the other has all heroes of the game.
class HeroesScreen : public IHeroesScreen {
 public:
  void OnTabClick(int32_t index);
  void OnSortButtonPressed();
  // Null until the first page is shown.
  HeroesScreenTab* GetActiveTab() const;
  void EnterUpgradeMode(bool instantEnter, bool instantLeave,
                        Base::Callback<void()> onLeave) override;
  bool OnSystemBackButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void OnMainTabChanged(const Ostrel::Core::GenericEventArgs<PanelTab>& tab);
  TeamLevelUpBehaviour* LevelUp() const;
  HeroesTeamEditor* TeamEditor() const;

  std::vector<Platform::Handle<HeroesScreenTabButton>> _tabButtons;
  Platform::Handle<MultiSwitch> _contentSwitch;
  Platform::Handle<DeckTab> _deckTab;
  Platform::Handle<CollectionTab> _collectionTab;

  // Set at run time, not by layouts.
  bool _isLeft = false;
};

const Platform::Registered<HeroesScreenTabButton, HeroesScreen> registered;
const PlacedOn<HeroesScreen> placed("HeroesTab");

}  // namespace

void HeroesScreenTabButton::SetSelected(bool isSelected) {
  if (std::exchange(_selected, isSelected) == isSelected) return;
  _image->SetState(isSelected);
  if (_tab) isSelected ? _tab->Open() : _tab->Close();
}

void HeroesScreenTabButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_image));
  fields.Optional(FIELDS(_tab));
}

void HeroesScreen::CustomAwake() {
  IHeroesScreen::CustomAwake();
  if (auto* const mainScreen = Object().GetInParents<PanelBehaviour>()) {
    mainScreen->CurrentTabChanged.SubscribeOnceAsWeak({this, &HeroesScreen::OnMainTabChanged},
                                                      true);
  }
}

void HeroesScreen::CustomStart() {
  IHeroesScreen::CustomStart();
  if (!GetActiveTab()) OnTabClick(0);
}

TeamLevelUpBehaviour* HeroesScreen::LevelUp() const {
  return _deckTab->TeamLevelUpBehaviour();
}

HeroesTeamEditor* HeroesScreen::TeamEditor() const {
  return _deckTab->HeroesTeamEditor();
}

void HeroesScreen::OnTabClick(int32_t index) {
  _contentSwitch->SetState(index);
  for (size_t i = 0; i < _tabButtons.size(); ++i)
    if (_tabButtons[i]) _tabButtons[i]->SetSelected(std::cmp_equal(i, index));
}

HeroesScreenTab* HeroesScreen::GetActiveTab() const {
  const auto active = std::ranges::find_if(
      _tabButtons, [](const auto& button) { return button && button->Selected(); });
  return active == _tabButtons.end() ? nullptr : (*active)->Tab();
}

void HeroesScreen::OnSortButtonPressed() {
  if (auto* const tab = GetActiveTab()) tab->OnSortButtonPressed();
}

// Each visit to the heroes tab begins on its first page. The page only changes when the player
// comes back, so that he doesn't see the change while he leaves. If he leaves while he edits a
// team, his changes are kept. If he leaves while he chooses heroes to give up, he keeps these
// heroes.
void HeroesScreen::OnMainTabChanged(const Ostrel::Core::GenericEventArgs<PanelTab>& tab) {
  if (tab.Data() == MainScreenType::Heroes) {
    if (std::exchange(_isLeft, false)) OnTabClick(0);
    return;
  }
  _isLeft = true;
  if (LevelUp() && LevelUp()->IsInUpgradeMode()) LevelUp()->ExitUpgradeModeNoAction();
  if (TeamEditor() && TeamEditor()->IsInEditMode()) TeamEditor()->OnClickEditTeam();
}

void HeroesScreen::EnterUpgradeMode(bool instantEnter, bool instantLeave,
                                    Base::Callback<void()> onLeave) {
  if (!LevelUp() || LevelUp()->IsInUpgradeMode()) return;
  OnTabClick(0);
  LevelUp()->EnterUpgradeMode(instantEnter, instantLeave, std::move(onLeave));
}

bool HeroesScreen::OnSystemBackButtonPressed() {
  if (LevelUp() && LevelUp()->IsInUpgradeMode()) {
    LevelUp()->OnBackButtonPressed();
    return true;
  }
  if (TeamEditor() && TeamEditor()->IsInEditMode()) {
    TeamEditor()->OnBackButtonPressed();
    return true;
  }
  return false;
}

void HeroesScreen::Describe(Platform::Fields& fields) {
  IHeroesScreen::Describe(fields);
  fields(FIELDS(_deckTab, _collectionTab, _tabButtons, _contentSwitch));
  fields.Call("OnTabClick", &HeroesScreen::OnTabClick);
  fields.Press("OnSortButtonPressed", &HeroesScreen::OnSortButtonPressed);
}

}  // namespace Brannick::Ui
