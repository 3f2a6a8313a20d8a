/*
 * Shows the player's name at the top of the main screen, and connects the badges and the offers on
 * the home tab with the data they depend on. Both components set themselves up when they awake:
 * each badge gets an event source and delegates that read the model, so no badge state is stored
 * here. The name is set once at the start from the profile, and again from the player table
 * whenever the player's state changes. The button handlers open other screens.
 */
#include "app/contract/main_screen.h"
#include "app/contract/opening_configs.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_profile.h"
#include "data/tables/static/game_settings.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

// The top of the main screen, which shows who the player is and what he has.
class TopMenu : public SceneObject {
 public:
  void OnNameEditButtonPressed();
  void OnClickAddGems();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void OnPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs& args);

  Platform::Handle<Ui::PlayerAvatarBehaviour> _playerAvatar;
  Platform::Handle<Ui::CollectBadge> _settingsBadge;  // marks new avatars
};

// The buttons on the home tab that lead to other screens, with badges where something waits for the
// player. Also the offers beside them.
class FeatureButtons : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ShowOffers();

  Platform::Handle<Ui::CollectBadge> _questsBadge;
  Platform::Handle<Ui::CollectBadge> _inventoryBadge;
  Platform::Handle<Ui::CollectBadge> _mailBoxBadge;
  Platform::Handle<Ui::MultiSwitch> _offersSwitch;
};

const Platform::Registered<TopMenu, FeatureButtons> registered;

}  // namespace

void TopMenu::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, &TopMenu::OnPlayerStateChanged});
  const Model::SeenBadges* const seen = services.SeenBadges();
  // The delegate asks SeenBadges again at each call, so no copy of the list can go stale here. One
  // unseen avatar is enough for true, an empty list gives false.
  _settingsBadge->Setup(Ui::CollectBadge::Config{
      .Events = services.BadgeActions()->CollectionTabEvents(),
      .ExclamationDelegate = {seen, [seen] { return !seen->NewHeroesAvatars().empty(); }}});
}

void TopMenu::CustomStart() {
  SceneObject::CustomStart();
  // The first name comes from the profile. Later names come from the player table, through
  // OnPlayerStateChanged.
  _playerAvatar->Setup(Services().PlayerProfile()->DisplayName());
}

void TopMenu::OnPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs&) {
  // Reads the table instead of the event's arguments, so the avatar shows the state at the time of
  // this call.
  const Tables::Player& player = Services().DataRoot()->CurrentPlayer().Get();
  // The name is optional. A player without one gets an empty text.
  _playerAvatar->Setup(std::string(player.Name().value_or("")));
}

void TopMenu::OnNameEditButtonPressed() {
  Open(HeroProfileCreationConfig{.CanBeCanceled = true});
}

void TopMenu::OnClickAddGems() {
  Open(NavigateToGemsShopSectionConfig{});
}

void TopMenu::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_playerAvatar, _settingsBadge));
  // The handler is registered under a text, which doesn't change when the method is renamed.
  fields.Press("OnNameEditButtonPressed", &TopMenu::OnNameEditButtonPressed);
  fields.Press("OnClickAddGems", &TopMenu::OnClickAddGems);
}

void FeatureButtons::CustomAwake() {
  SceneObject::CustomAwake();
  using Badge = Ui::CollectBadge::Config;
  const Ui::BadgeActions* const actions = Services().BadgeActions();
  // The badge has two independent signals. A reward in the quest pass alone is enough for "done",
  // even if the quests themselves have nothing to claim.
  _questsBadge->Setup(Badge{
      .Events = actions->QuestsEvents(),
      .DoneDelegate = {actions,
                       [actions] {
                         return actions->IsSomethingToClaimInQuests() ||
                                actions->IsSomethingToClaimInQuestPass();
                       }},
      .ExclamationDelegate = {actions, [actions] { return actions->IsSomethingNewInQuests(); }}});
  _inventoryBadge->Setup(
      Badge{.Events = actions->ItemsEvents(),
            .ExclamationDelegate = {actions, &Ui::BadgeActions::AnyShardCanBeUsed}});
  _mailBoxBadge->Setup(
      Badge{.Events = actions->MailBoxEvents(),
            .ExclamationDelegate = {actions, &Ui::BadgeActions::MailBoxExclamationDelegate}});
  Ui::FollowTables<Tables::GameSettings>(*this, &FeatureButtons::ShowOffers);
  // Sets the switch from the current settings at once, so that it needn't wait for an update of
  // the table.
  ShowOffers();
}

void FeatureButtons::ShowOffers() {
  // The setting is a number, not a flag: 1 or more shows the offers, 0 or less hides them.
  _offersSwitch->SetState(Services().DataRoot()->GameSettings().ShowOffersOnExploreScreen() > 0);
}

void FeatureButtons::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_questsBadge, _inventoryBadge, _mailBoxBadge, _offersSwitch));
}

}  // namespace Brannick::App
