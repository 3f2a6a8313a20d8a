/*
 * Tells badges which events should make them check again, and whether there is something to show.
 * The methods ending in Events build containers of subscriptions, and the others read the current
 * data on each call without storing a result. The two groups belong together: a condition that
 * starts to read another cache also needs that cache's event in its list, or the badge goes stale.
 */
#include "ui/toolkit/badges/badge_actions.h"

#include <algorithm>
#include <chrono>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "model/actions/offer_actions.h"
#include "model/events/milestones.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/levels/expeditions.h"
#include "model/levels/levels.h"
#include "model/mail/messages.h"
#include "model/missions/missions.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/player_records.h"
#include "model/player/seen_badges.h"
#include "model/quests/quests.h"
#include "model/summons/summons.h"

namespace Brannick::Ui {
namespace {

using Tables::MilestoneType;
using Tables::QuestType;

// Passed as a filter for the event of the whole data root, so that only updates that touch `Table`
// count.
template <class Table>
bool WasUpdated(const Data::DataUpdatedEventArgs& args) {
  return args.WasTypeUpdated<Table>();
}

// Rounds down to the start of the day in UTC. For example, 86399 falls on day 0 and 86400 on day
// 1.
std::chrono::sys_days DayOf(int64_t timestamp) {
  return std::chrono::floor<std::chrono::days>(
      std::chrono::sys_seconds(std::chrono::seconds(timestamp)));
}

// Returns a container that is subscribed to the given events, in their order.
template <class... Event>
BadgeActions::Events Follow(Event&... events) {
  BadgeActions::Events container;
  (container.Subscribe(events), ...);
  return container;
}

}  // namespace

// These look the service up at each use, so no reference is held between calls. They need
// `_serviceLocator` in scope and a locator that returns a non-null pointer.
#define DATA (*_serviceLocator.DataRoot())
#define SEEN (*_serviceLocator.SeenBadges())

BadgeActions::Events BadgeActions::MissionsEvents() const {
  // Follow takes events without filters, so the filtered subscription is made by hand and joined
  // with the rest.
  Events events;
  events.Subscribe(DATA.DataUpdatedEvent, WasUpdated<Tables::PlayerMissionRef>);
  return events + Follow(DATA.PlayerMissionsCache().DataUpdatedEvent,
                         DATA.PlayerMilestones().DataUpdatedEvent,
                         DATA.QuestMilestones().DataUpdatedEvent,
                         DATA.PlayerOffersCache().DataUpdatedEvent, SEEN.DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::ShopEvents() const {
  Events events = Follow(SEEN.DataUpdatedEvent);
  events.Subscribe(DATA.DataUpdatedEvent, WasUpdated<Tables::StaticShopRows>);
  return events;
}

BadgeActions::Events BadgeActions::QuestsEvents() const {
  return Follow(SEEN.DataUpdatedEvent, DATA.PlayerQuests().DataUpdatedEvent,
                DATA.QuestMilestones().DataUpdatedEvent, DATA.PlayerMilestones().DataUpdatedEvent,
                DATA.CurrentPlayerItemsInventory().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::QuestPassEvents() const {
  return Follow(DATA.PlayerQuests().DataUpdatedEvent, DATA.QuestMilestones().DataUpdatedEvent,
                DATA.PlayerMilestones().DataUpdatedEvent,
                DATA.CurrentPlayerItemsInventory().DataUpdatedEvent,
                DATA.PlayerOffersCache().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::DefenseTeamButtonEvents() const {
  return HeroesEvents();
}

BadgeActions::Events BadgeActions::HomeBadgeOfferEvents() const {
  return Follow(DATA.CurrentPlayer().CurrentPlayerStateChangedEvent,
                DATA.PlayerOffersCache().DataUpdatedEvent, SEEN.DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::HeroesEvents() const {
  return Follow(DATA.HeroesInventory().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::ItemsEvents() const {
  return Follow(DATA.CurrentPlayerItemsInventory().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::AutoAscendEvents() const {
  return Follow(DATA.AscendAutoFill().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::TowerEvents() const {
  return Follow(DATA.CurrentPlayerItemsInventory().DataUpdatedEvent,
                DATA.QuestMilestones().DataUpdatedEvent, DATA.PlayerMilestones().DataUpdatedEvent,
                SEEN.DataUpdatedEvent, DATA.CurrentPlayer().CurrentPlayerStateChangedEvent);
}

BadgeActions::Events BadgeActions::PortalExpeditionEvents() const {
  return Follow(SEEN.DataUpdatedEvent, DATA.Levels().DataUpdatedEvent,
                DATA.ExpeditionsCache().DataUpdatedEvent,
                DATA.CurrentPlayerItemsInventory().DataUpdatedEvent);
}

// These are the two sources that the summon conditions below read: the player's items, for prices,
// and the summon slots, for types and timers.
BadgeActions::Events BadgeActions::SummonEvents() const {
  return Follow(DATA.CurrentPlayerItemsInventory().DataUpdatedEvent,
                _serviceLocator.CurrentPlayer()->SummonsCollection().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::ExploreEvents() const {
  Events events;
  // The panels manager may be null. The container then lacks the event for unlocked panels, and
  // the other events still work.
  if (auto* const panels = _serviceLocator.PanelsManager()) {
    events.Subscribe(panels->PanelsOpenGuard().FlagsUpdated);
  }
  events.Subscribe(DATA.CurrentPlayer().CurrentPlayerStateChangedEvent);
  // The lists overlap: the event of the seen badges, for example, is in the lists for missions,
  // expeditions and the tower. Handlers should cope with more than one call for one change.
  return events + MissionsEvents() + PortalExpeditionEvents() + AutoAscendEvents() + TowerEvents();
}

BadgeActions::Events BadgeActions::MailBoxEvents() const {
  return Follow(DATA.UnreadMessagesCache().DataUpdatedEvent);
}

BadgeActions::Events BadgeActions::CollectionTabEvents() const {
  return Follow(SEEN.DataUpdatedEvent);
}

bool BadgeActions::IsReadyToClaim(QuestType type) const {
  return DATA.PlayerQuests().IsAnyQuestReadyToClaim(type);
}

bool BadgeActions::IsReadyToClaim(MilestoneType type) const {
  return DATA.QuestMilestones().IsAnyQuestMilestoneReadyToClaim(type);
}

bool BadgeActions::HasPass(MilestoneType type) const {
  return _serviceLocator.CurrentPlayer()->PlayerGamePasses().GetGamePassStatus(type);
}

bool BadgeActions::MissionDoneDelegate() const {
  return DATA.PlayerMissionsCache().IsAnyMissionDone() || IsSomethingToClaimInMissionPass();
}

bool BadgeActions::IsSomethingToClaimInMissionPass() const {
  // The `Mission` milestones count for every player, but those of `MissionPass` only count with
  // that pass. A ready pass milestone alone gives false for a player without the pass.
  return IsReadyToClaim(MilestoneType::Mission) ||
         (HasPass(MilestoneType::MissionPass) && IsReadyToClaim(MilestoneType::MissionPass));
}

int32_t BadgeActions::MissionCounterDelegate() const {
  return DATA.PlayerMissionsCache().MissionsCounter();
}

bool BadgeActions::IsSomethingToClaimInQuests() const {
  // Milestones of type `Quest` are left out here, because IsSomethingToClaimInQuestPass checks
  // them.
  return IsReadyToClaim(QuestType::DailyQuest) || IsReadyToClaim(QuestType::WeeklyQuest) ||
         IsReadyToClaim(QuestType::Quest) || IsReadyToClaim(MilestoneType::DailyQuest) ||
         IsReadyToClaim(MilestoneType::WeeklyQuest);
}

bool BadgeActions::IsSomethingToClaimInQuestPass() const {
  // The same split as for missions: `Quest` milestones need no pass, `QuestPass` milestones do.
  return (IsReadyToClaim(MilestoneType::QuestPass) && HasPass(MilestoneType::QuestPass)) ||
         IsReadyToClaim(MilestoneType::Quest);
}

bool BadgeActions::IsSomethingNewInQuests(QuestType type) const {
  // Only daily and weekly quests have a seen flag, so other types give false.
  return (type == QuestType::DailyQuest && !SEEN.Data().SeenDailyQuests) ||
         (type == QuestType::WeeklyQuest && !SEEN.Data().SeenWeeklyQuests);
}

bool BadgeActions::IsSomethingNewInQuests() const {
  return IsSomethingNewInQuests(QuestType::DailyQuest) ||
         IsSomethingNewInQuests(QuestType::WeeklyQuest);
}

bool BadgeActions::ShouldHighlightDefenseTeamButton() const {
  auto& teams = DATA.HeroesTeams();
  const int32_t number = teams.GetTeamNumberForLevelType(Tables::LevelType::PvpDefence);
  // Without a team for this level type there is nothing to compare, and -1 must not reach GetTeam.
  if (number == -1) return false;
  const auto& lastSeen = _serviceLocator.LocalData()->LastSeenDefenseTeam().Get();
  // With no saved team the button is highlighted straight away. The comparison only runs when
  // there is something to compare with.
  return lastSeen.empty() ||
         teams.HasTeamChanged(lastSeen, teams.GetTeam(number).GetTeamServerIndex());
}

bool BadgeActions::CanTowerMilestoneBeCollected() const {
  return IsReadyToClaim(MilestoneType::TowerKey);
}

bool BadgeActions::NewTowerLevelsAvailable() const {
  // Both parts are needed: the flag must be set, and the last level must not be below the player's
  // level number. If the last level is 50 and the player is at 51, this is false. Once the last
  // level rises to 60, it is true.
  return SEEN.Data().SeenEndOfTowerLevels &&
         DATA.GameSettings().TheLastTowerLevel() >=
             DATA.CurrentPlayer().GetLevelNo(Tables::LevelType::GhostTower);
}

bool BadgeActions::TowerExclamationDelegate() const {
  auto* const panels = _serviceLocator.PanelsManager();
  // A locked tower panel or a null panels manager turns the badge off, whatever else is new. The
  // null test must stay first, because the next operand uses the pointer.
  return panels && !panels->PanelsOpenGuard().IsPanelLocked(PanelType::TowerPanel, false) &&
         (!SEEN.Data().SeenTower || NewTowerLevelsAvailable());
}

bool BadgeActions::IsAnyAutoAscendAvailable() const {
  return !DATA.AscendAutoFill().GetPossibilities().empty();
}

bool BadgeActions::PortalExpeditionIsNew() const {
  const auto& seen = SEEN.SeenPortalExpeditions();
  return std::ranges::any_of(DATA.ExpeditionsCache().GetExpeditions(), [&](const auto& expedition) {
    // Inactive expeditions don't count, even if their ids are not in the seen list. With 1 and 2
    // active and only 1 seen, expedition 2 makes this true.
    return expedition.IsActive && std::ranges::find(seen, expedition.Id) == seen.end();
  });
}

// Returns true if the portal is unlocked, and there is a new expedition or the player has tickets.
bool BadgeActions::PortalExclamationDelegate() const {
  auto* const panels = _serviceLocator.PanelsManager();
  const auto& tickets =
      _serviceLocator.Currencies()->GetCurrency(Model::CurrencyType::ExpeditionSkipTicket);
  // Any amount of tickets other than 0 is enough, even when each expedition has been seen.
  return panels && !panels->PanelsOpenGuard().IsPanelLocked(PanelType::Portal, false) &&
         (PortalExpeditionIsNew() || tickets.CurrentAmount() != 0);
}

bool BadgeActions::HaveRequiredShardsToSummon() const {
  const auto& slots = _serviceLocator.CurrentPlayer()->SummonsCollection().AllSummons();
  // Each slot only supplies its type, and the check for that type then goes through the whole list
  // again. Slots that share a type therefore give the same answer.
  return std::ranges::any_of(
      slots, [&](const auto& slot) { return HaveRequiredShardsToSummon(slot->Type(), slots); });
}

bool BadgeActions::HaveRequiredShardsToSummon(Model::SummonType type) const {
  return HaveRequiredShardsToSummon(
      type, _serviceLocator.CurrentPlayer()->SummonsCollection().AllSummons());
}

bool BadgeActions::HaveRequiredShardsToSummon(Model::SummonType type,
                                              const SummonSlots& slots) const {
  // Monthly summons give false even if the player could pay for one.
  if (type == Model::SummonType::Monthly) return false;
  auto& items = DATA.CurrentPlayerItemsInventory();
  // Only the first slot of the type is checked for its first price, while the search at the end
  // checks the second price of each slot of that type.
  const auto first = std::ranges::find(slots, type, &Model::SummonSlotData::Type);
  if (type == Model::SummonType::Elemental && first != slots.end()) {
    // For an elemental summon, the first price also counts if it is in summon tokens. For other
    // summons, only the second price counts.
    const auto& row = (*first)->Entity();
    const auto currency = _serviceLocator.Currencies()->GetCurrencyType(row.Currency1ItemId());
    // This range depends on the order of the enum. A currency inserted between these two values
    // would count as a summon token, and a token placed outside them would not.
    if (currency >= Model::CurrencyType::DailySummonToken &&
        currency <= Model::CurrencyType::ElementalSummonToken && row.Currency1Price() != 0 &&
        items.HasItem(row.Currency1ItemId(), row.Currency1Price())) {
      return true;
    }
  }
  // A second price of 0 is passed over, so a slot without such a price can't make the badge
  // appear. One affordable slot of the type is enough.
  return std::ranges::any_of(slots, [&](const auto& slot) {
    const auto& row = slot->Entity();
    return slot->Type() == type && row.Currency2Price() != 0 &&
           items.HasItem(row.Currency2ItemId(), row.Currency2Price());
  });
}

bool BadgeActions::IsDailySummonForFreeReady() const {
  const auto& slots = _serviceLocator.CurrentPlayer()->SummonsCollection().AllSummons();
  return std::ranges::any_of(slots, [](const auto& slot) {
    // A daily slot counts as free when its timer is inactive. Any other timer state gives false
    // for that slot.
    return slot->Type() == Model::SummonType::Daily &&
           slot->TimerType() == Model::SummonTimerType::Inactive;
  });
}

// The callers choose the items with `test`. The item must also be usable, and the player's entry
// must report that it has the required amount. The template is defined in this source file, so
// code elsewhere can't instantiate it.
template <class Test>
bool BadgeActions::IsAnyUsableItem(const Test& test) const {
  return std::ranges::any_of(DATA.CurrentPlayerItemsInventory().Data(), [&](const auto& entry) {
    const auto item = entry.second->ItemTemplate();
    return test(*item) && item->CanBeUsed() && entry.second->HaveRequiredAmount();
  });
}

bool BadgeActions::IsAnyHeroNewInCollection() const {
  return std::ranges::any_of(SEEN.NewHeroesInCollection(), [this](uint16_t id) {
    // A seen-badge id may have no hero template, so the result is tested before use. Heroes that
    // are not in the collection are passed over.
    const auto hero = DATA.HeroesTemplates().Find(id);
    return hero && hero->Data().InCollection();
  });
}

bool BadgeActions::AnyItemCanBeUsed() const {
  // Accepts each item, so whenever AnyShardCanBeUsed is true, this is true as well.
  return IsAnyUsableItem([](const Model::ItemTemplate&) { return true; });
}

bool BadgeActions::AnyShardCanBeUsed() const {
  return IsAnyUsableItem([](const Model::ItemTemplate& item) {
    return item.Data().Type() == Tables::ItemType::HeroShards;
  });
}

bool BadgeActions::LoginDayChangedDelegate() const {
  auto& localData = *_serviceLocator.LocalData();
  const int64_t previous = localData.PreviousLoginTimestamp().Get();
  // A previous timestamp of 0 counts as a changed day. Otherwise the calendar days are compared,
  // not the time between logins: 86399 and 86400 are one second apart but differ, while 86400 and
  // 172799 are on the same day.
  return previous == 0 || DayOf(previous) != DayOf(localData.LoginTimestamp().Get());
}

bool BadgeActions::MailBoxExclamationDelegate() const {
  return DATA.UnreadMessagesCache().Count() > 0;
}

#undef DATA
#undef SEEN

}  // namespace Brannick::Ui
