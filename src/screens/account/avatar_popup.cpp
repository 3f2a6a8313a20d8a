#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "model/heroes/collection_manager.h"
#include "model/heroes/hero_template.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "net/requests/social_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Hero = std::shared_ptr<Model::HeroTemplate>;

// An avatar in the list, which is locked unless the player has or had a hero with it.
class AvatarSlotSelectableGridCollectionSlot : public SceneObject {
 public:
  struct State {
    uint64_t File = 0;
    bool IsOwned = false;
    bool IsChosen = false;
    bool IsNew = false;
  };
  void Setup(const State& state, Base::Callback<void()> onClick) {
    _onClick = std::move(onClick);
    _avatar->Setup(state.File);
    _lockedSwitch->SetState(!state.IsOwned);
    _chosenSwitch->SetState(state.IsChosen);
    _newSwitch->SetState(state.IsNew);
  }
  void OnClick() { _onClick(); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_avatar, _lockedSwitch, _chosenSwitch, _newSwitch));
    fields.Press("OnClick", &AvatarSlotSelectableGridCollectionSlot::OnClick);
  }

 private:
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
  Platform::Handle<MultiSwitch> _lockedSwitch;
  Platform::Handle<MultiSwitch> _chosenSwitch;
  Platform::Handle<MultiSwitch> _newSwitch;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onClick;
};
using AvatarSlotGridCollection = ListOf<AvatarSlotSelectableGridCollectionSlot>;

// Shows the avatars of all heroes. The player can choose those of heroes that he has or had.
class EditPlayerAvatarPopup : public PanelBehaviour {
 public:
  EditPlayerAvatarPopup()
      : PanelBehaviour(Brannick::PanelType::EditPlayerAvatar, {.IsFullScreen = false}) {}

  void SetNewAvatar() {
    if (_sendingRequest) return;
    if (!_selected) return Close();
    _sendingRequest = true;
    Send<Net::ChangePlayerAvatarRequest>(_selected->Data().Id())
        .Finally([this] { _sendingRequest = false; })
        .Then([this, hero = _selected] {
          SendAnalytics(*hero);
          Close();
        });
  }
  void Close() override {
    Services().SeenBadges()->SetAllHeroAvatarsAsSeen();
    PanelBehaviour::Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_currentAvatar, _grid));
    fields.Press("SetNewAvatar", &EditPlayerAvatarPopup::SetNewAvatar);
  }

 protected:
  void Setup() override {
    _selected.reset();
    _sendingRequest = false;
    _currentAvatar->Setup(PlayersFile());
    CollectHeroes();
    ShowHeroes();
  }

 private:
  static uint64_t PlayersFile() {
    return Services().DataRoot()->CurrentPlayer().Get().AvatarFile();
  }
  static bool IsOwned(const Hero& hero) {
    return Services().CurrentPlayer()->CollectionManager().IsInCollection(hero->Data().Id());
  }

  // Lists each avatar once. If several heroes share it, one whom the player has or had is
  // preferred.
  void CollectHeroes() {
    _heroes.clear();
    _currentHero.reset();
    for (const auto& [id, hero] : Services().DataRoot()->HeroesTemplates().Data()) {
      const uint64_t file = hero->Data().PlayerAvatarFile();
      if (!hero->Data().InCollection() || file == 0) continue;
      const auto same = std::ranges::find(
          _heroes, file, [](const Hero& each) { return each->Data().PlayerAvatarFile(); });
      if (same == _heroes.end()) {
        _heroes.push_back(hero);
      } else if (IsOwned(hero) && !IsOwned(*same)) {
        *same = hero;
      } else {
        continue;
      }
      if (file == PlayersFile()) _currentHero = hero;
    }
    std::ranges::stable_partition(_heroes, IsOwned);
  }

  void ShowHeroes() {
    const auto* const seen = Services().SeenBadges();
    const auto unseen = seen ? seen->NewHeroesAvatars() : Model::SeenBadges::HeroIds();
    const Hero chosen = _selected ? _selected : _currentHero;
    _grid->Show(_heroes, [this, unseen, chosen](AvatarSlotSelectableGridCollectionSlot& item,
                                                const Hero& hero) {
      const bool isNew = std::ranges::find(unseen, hero->Data().Id()) != unseen.end();
      item.Setup({.File = hero->Data().PlayerAvatarFile(),
                  .IsOwned = IsOwned(hero),
                  .IsChosen = hero == chosen,
                  .IsNew = isNew},
                 [this, hero] { OnAvatarSelected(hero); });
    });
  }

  void OnAvatarSelected(const Hero& hero) {
    if (!IsOwned(hero)) return Toast("T_AVATAR_UNLOCK_ALERT");
    _selected = hero;
    Services().SeenBadges()->SetHeroAvatarAsSeen(hero->Data().Id());
    _currentAvatar->Setup(hero->Data().PlayerAvatarFile());
    ShowHeroes();
  }

  void SendAnalytics(const Model::HeroTemplate& hero) const {
    Ostrel::Analytics::AnalyticsEvent event("account_avatar_change");
    event.AddParameter("avatar_hero_id", int64_t{hero.Data().Id()});
    event.AddParameter("previous_avatar_hero_id",
                       int64_t{_currentHero ? _currentHero->Data().Id() : uint16_t{0}});
    Services().Analytics()->SendEvent(event);
  }

  Platform::Handle<PlayerAvatarBehaviour> _currentAvatar;
  Platform::Handle<AvatarSlotGridCollection> _grid;

  // Set at run time, not by layouts.
  std::vector<Hero> _heroes;
  Hero _selected;
  Hero _currentHero;  // the hero whose avatar the player uses
  bool _sendingRequest = false;
};

const Platform::Registered<AvatarSlotSelectableGridCollectionSlot, EditPlayerAvatarPopup>
    registered;
const Platform::Registered<AvatarSlotGridCollection> list("AvatarSlotGridCollection");

}  // namespace
}  // namespace Brannick::Ui
