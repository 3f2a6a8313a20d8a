#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/tables/static/quests.h"
#include "framework/core/events/events_container.h"

namespace Brannick::Model {
class SummonSlotData;
enum class SummonType : int32_t;
}  // namespace Brannick::Model

namespace Brannick::Ui {

// Decides when features of the game show a badge. For each feature there are the events after which
// its badge may change, and the conditions for showing it.
class BadgeActions final : public Base::Living {
 public:
  using Events = Ostrel::Core::EventsContainer;
  using SummonSlots = std::vector<std::shared_ptr<Model::SummonSlotData>>;

  explicit BadgeActions(ServiceLocator& serviceLocator) : _serviceLocator(serviceLocator) {}

  // This function and the next ones return a new container with each call, for use by one badge.
  Events MissionsEvents() const;
  Events ShopEvents() const;
  Events QuestsEvents() const;
  Events QuestPassEvents() const;
  Events DefenseTeamButtonEvents() const;
  Events HomeBadgeOfferEvents() const;
  Events HeroesEvents() const;
  Events ItemsEvents() const;
  Events AutoAscendEvents() const;
  Events TowerEvents() const;
  Events PortalExpeditionEvents() const;
  Events SummonEvents() const;
  Events ExploreEvents() const;
  Events MailBoxEvents() const;
  Events CollectionTabEvents() const;

  bool MissionDoneDelegate() const;
  int32_t MissionCounterDelegate() const;
  bool IsSomethingToClaimInQuests() const;
  bool IsSomethingToClaimInQuestPass() const;
  bool IsSomethingNewInQuests(Tables::QuestType type) const;
  bool IsSomethingNewInQuests() const;
  bool ShouldHighlightDefenseTeamButton() const;
  bool CanTowerMilestoneBeCollected() const;
  bool NewTowerLevelsAvailable() const;
  bool TowerExclamationDelegate() const;
  bool IsAnyAutoAscendAvailable() const;
  bool PortalExpeditionIsNew() const;
  bool PortalExclamationDelegate() const;
  bool HaveRequiredShardsToSummon() const;
  bool HaveRequiredShardsToSummon(Model::SummonType type) const;
  bool HaveRequiredShardsToSummon(Model::SummonType type, const SummonSlots& slots) const;
  bool IsDailySummonForFreeReady() const;
  bool IsAnyHeroNewInCollection() const;
  bool AnyItemCanBeUsed() const;
  bool AnyShardCanBeUsed() const;
  bool LoginDayChangedDelegate() const;
  bool MailBoxExclamationDelegate() const;

 private:
  bool IsReadyToClaim(Tables::QuestType type) const;
  bool IsReadyToClaim(Tables::MilestoneType type) const;
  bool HasPass(Tables::MilestoneType type) const;
  bool IsSomethingToClaimInMissionPass() const;
  template <class Test>
  bool IsAnyUsableItem(const Test& test) const;

  ServiceLocator& _serviceLocator;
};

}  // namespace Brannick::Ui
