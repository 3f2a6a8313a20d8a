#include "app/screens/top_menu.h"

#include "app/contract/main_screen.h"
#include "app/contract/opening_configs.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_profile.h"
#include "data/tables/static/game_settings.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<TopMenu, FeatureButtons> registered;

}  // namespace

void TopMenu::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  services->DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, &TopMenu::OnPlayerStateChanged});
  if (const Ui::BadgeActions* const actions = services->BadgeActions()) {
    const Model::SeenBadges* const seen = services->SeenBadges();
    _settingsBadge->Setup(Ui::CollectBadge::Config{
        .Events = actions->CollectionTabEvents(),
        .ExclamationDelegate = {seen, [seen] { return !seen->NewHeroesAvatars().empty(); }}});
  }
}

void TopMenu::CustomStart() {
  SceneObject::CustomStart();
  if (const auto* const services = ServiceLocator()) {
    _playerAvatar->Setup(services->PlayerProfile()->DisplayName());
  }
}

void TopMenu::OnPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs&) {
  const Tables::Player& player = Services().DataRoot()->CurrentPlayer().Get();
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
  fields.Press("OnNameEditButtonPressed", &TopMenu::OnNameEditButtonPressed);
  fields.Press("OnClickAddGems", &TopMenu::OnClickAddGems);
}

void FeatureButtons::CustomAwake() {
  SceneObject::CustomAwake();
  using Badge = Ui::CollectBadge::Config;
  const auto* const services = ServiceLocator();
  const Ui::BadgeActions* const actions = services ? services->BadgeActions() : nullptr;
  if (!actions) return;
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
  ShowOffers();
}

void FeatureButtons::ShowOffers() {
  _offersSwitch->SetState(Services().DataRoot()->GameSettings().ShowOffersOnExploreScreen() > 0);
}

void FeatureButtons::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_questsBadge, _inventoryBadge, _mailBoxBadge, _offersSwitch));
}

}  // namespace Brannick::App
