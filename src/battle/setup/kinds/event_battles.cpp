/*
 * Ties battles to an event of the player. The battle data looks the event up once, when it is
 * created, and hands it to the providers that check the start and work out the score. The event
 * can be null if it wasn't found: then the start is refused and the requests carry no event id.
 * Checks that depend on time or currency run when the battle is about to start.
 */
#include "battle/setup/kinds/event_battles.h"

#include <algorithm>

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "battle/engine/grid/items.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/levels/levels.h"
#include "model/player/seen_badges.h"

namespace Brannick::Setup {
namespace {

using Event = std::shared_ptr<Model::PlayerEvent>;

class EventRequirements : public BattleStartRequirementsProvider {
 public:
  explicit EventRequirements(Event event) : _event(std::move(event)) {}

  bool CanBattleBeStarted(ServiceLocator& services, uint16_t) override {
    // The event is checked again at this moment, because it can end after the battle data was
    // created. The player is then told so and sent to the main screen; without a panels manager
    // the start is refused silently.
    if (_event && _event->IsActive(services.ProjectedServerTime())) return true;
    if (auto* const panels = services.PanelsManager()) {
      panels->Toast("T_EVENT_ENDED");
      panels->Open(PanelType::MainScreen);
    }
    return false;
  }

  bool IsHeroInstanceAllowedInCurrentBattle(const Battle::BattleGrid&,
                                            const Model::IHeroInstance& hero) override {
    const auto data = Model::DataOf<Model::FightEventDataBase>(_event);
    // Without fight data no hero is allowed, unlike in the base class, which allows all of them.
    return data && data->IsBattleHeroAllowed(&hero);
  }

 protected:
  const Event _event;
};

class CollectEventRequirements final : public EventRequirements {
 public:
  using EventRequirements::EventRequirements;

  void OnBattleStarted(ServiceLocator& services) override {
    if (!_event) return;
    // The reference is checked first, because this line goes through the event's data. The rules
    // are shown in either case.
    if (_event->HaveReference()) _event->Data()->Progress()->ShowRankingAnimation = true;
    ShowRulesOnce(services);
  }

 private:
  void ShowRulesOnce(ServiceLocator& services) const {
    auto* const panels = services.PanelsManager();
    auto* const seen = services.SeenBadges();
    // Both services are needed before the popup opens. Without the seen badges there would be no
    // way to remember it, and it would come back at each battle.
    if (!panels || !seen) return;
    const auto rules = seen->SeenEventRules();
    // The rules are remembered by event id, so they appear once for each event and not once for
    // the player.
    if (std::ranges::find(rules, _event->Id()) != rules.end()) return;
    panels->Open(PanelType::BattleEventRulesPopup);
    seen->SetBattleEventRuleAsSeen(_event->Id());
  }
};

class BestScoreRequirements final : public EventRequirements {
 public:
  BestScoreRequirements(Event event, Tables::LevelType levelType)
      : EventRequirements(std::move(event)), _levelType(levelType) {}

  bool CanBattleBeStarted(ServiceLocator& services, uint16_t levelNo) override {
    if (!_event) return false;
    const auto level = services.DataRoot()->Levels().TryGetLevel(_levelType, levelNo);
    // The order decides which message appears. An unknown level is refused silently, and an event
    // that has ended gets the message of the base class, so the one about energy is left for
    // events that are still running.
    if (!level || !EventRequirements::CanBattleBeStarted(services, levelNo)) return false;
    const auto data = Model::DataOf<Model::BestScoreEventData>(_event);
    // The level is passed on because the currency is checked for this level. Missing event data
    // counts as too little currency and leads to the same message.
    if (data && data->HasEnoughCurrency(services, *level)) return true;
    if (auto* const panels = services.PanelsManager()) {
      panels->Toast("T_BEST_SCORE_EVENT_NOT_ENOUGH_ENERGY");
    }
    return false;
  }

 private:
  const Tables::LevelType _levelType;
};

class EventScore final : public IBattleCustomRewardsProvider {
 public:
  explicit EventScore(Event event) : _event(std::move(event)) {}

  std::vector<Model::RewardEntrySlot> GetCustomRewards(
      const std::vector<CollectedItems>& collected) override {
    const auto data = Model::DataOf<Model::FightEventData>(_event);
    // A score item id of 0 means that the event has no score item, so there is no reward.
    if (!data || data->ScoreItemId() == 0) return {};
    const auto keys = std::ranges::find_if(collected, [](const CollectedItems& items) {
      return items.CollectableData.Item->Is<Battle::EventKey>();
    });
    // This check also protects the cast below, because a counter of -1 would become 4294967295 in
    // the unsigned amount. A counter of 12 gives one slot with the amount 12.
    if (keys == collected.end() || keys->CounterValue < 1) return {};
    return {{.ItemTemplateId = static_cast<uint16_t>(data->ScoreItemId()),
             .Amount = static_cast<uint32_t>(keys->CounterValue)}};
  }

 private:
  const Event _event;
};

}  // namespace

// The base class is initialised first and takes over `parts`, so the event is looked up through
// Parts() and not through the parameter.
BattleDataEventBase::BattleDataEventBase(BattleDataParts parts, Tables::LevelType levelType,
                                         uint64_t eventId)
    : BattleDataDefault(std::move(parts), levelType),
      _event(Parts().DataRoot.EventsCache().GetEvent(eventId)) {}

Net::ParameterList BattleDataEventBase::GetAdditionalParameters() const {
  if (!_event) return {};
  return {{"event_id", _event->Id()}};
}

std::vector<CollectableData> BattleDataEvent::GetCollectables() const {
  // EventScore searches the collected items for this same class. If another item were listed here,
  // the score would stay empty.
  return {{Battle::New<Battle::EventKey>()}};
}

std::unique_ptr<IBattleCustomRewardsProvider> BattleDataEvent::GetCustomRewardsProvider() const {
  return std::make_unique<EventScore>(GetCurrentBattleEvent());
}

std::unique_ptr<BattleStartRequirementsProvider>
BattleDataEvent::GetStartBattleRequirementsProvider() const {
  return std::make_unique<CollectEventRequirements>(GetCurrentBattleEvent());
}

std::unique_ptr<BattleStartRequirementsProvider>
BattleDataBestScoreEvent::GetStartBattleRequirementsProvider() const {
  // The level type goes along because a level is looked up by its type and number together, and
  // CanBattleBeStarted receives just the number.
  return std::make_unique<BestScoreRequirements>(GetCurrentBattleEvent(), LevelType());
}

}  // namespace Brannick::Setup
