#pragma once

#include <vector>

#include "base/callback.h"
#include "platform/scene/handle.h"
#include "screens/heroes/heroes_screen_tab.h"
#include "ui/cards/upwards.h"

namespace Brannick::Ui {

class CollectionTab;
class DeckTab;
class HeroesTeamEditor;
class MultiSwitch;
class TeamLevelUpBehaviour;

class HeroesScreenTabButton : public SceneObject {
 public:
  HeroesScreenTab* Tab() const { return _tab.Get(); }
  bool Selected() const { return _selected; }
  void SetSelected(bool isSelected);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroesScreenTab> _tab;
  Platform::Handle<MultiSwitch> _image;

  // At run time.
  bool _selected = false;
};

// The player's heroes, and beside them all that there are in the game.
class HeroesScreen : public IHeroesScreen {
 public:
  void OnTabClick(int32_t index);
  void OnSortButtonPressed();
  // Null before the first one is shown.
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
};

}  // namespace Brannick::Ui
