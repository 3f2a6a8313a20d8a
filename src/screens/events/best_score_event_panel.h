#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/enum_names.h"
#include "model/events/rankings.h"
#include "model/levels/level.h"
#include "model/offers/offers.h"
#include "screens/events/event_panel.h"

namespace Brannick::Model {
class BestScoreEventData;
}

namespace Brannick::Ui {

class BestScoreEventContainer;
class GenericTimerBehaviour;
class TabsViewConstantScrollable;
class TextSetter;

struct RankingUpdatedArgs : Ostrel::Core::EventArgs {
  explicit RankingUpdatedArgs(std::shared_ptr<Model::Ranking> ranking)
      : Ranking(std::move(ranking)) {}
  std::shared_ptr<Model::Ranking> Ranking;  // null if there is no ranking
};

// The screen of an event with a series of stages. The player's best score in each stage counts.
// Battles cost energy, which refills over time.
class BestScoreEventPanel : public PanelOn<EventPanel, EventConfig> {
 public:
  enum class LevelState : int32_t { Done, Current, Later };

  BestScoreEventPanel() : PanelOn(Brannick::PanelType::BestScoreEventPanel) {}

  LevelState GetLevelState(const Model::Level& level) const;
  // The player can fight again in all stages that he has reached.
  void Fight(const Model::Level& level);
  void OnClickAddCurrency();
  void OnApplicationFocus(bool hasFocus) override;
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<RankingUpdatedArgs> RankingUpdatedEvent;

 protected:
  void CustomAwake() override;
  void Setup(EventConfig& config) override;
  bool IsBusy() const override { return _waitingForBattleLoad; }
  void OnInventoryUpdated() override { UpdateEnergy(); }
  uint32_t TotalCurrency() override;
  void UpdateLabel(uint32_t currency, bool bump) override;

 private:
  void OnEventsProgressUpdated(const Ostrel::Core::EventArgs&) { UpdateEnergy(); }
  void UpdateRanking();
  void UpdateEnergy();
  void UpdateOffers();
  void UpdatePlus();
  Model::PlayerOffersCache::List Offers() const;
  // Explains the rules if the player opens the event for the first time.
  void ShowEventRulesPopup() const;

  Platform::Handle<EventHeader> _header;
  Platform::Handle<TextSetter> _name;
  Platform::Handle<TabsViewConstantScrollable> _tabs;
  std::vector<Platform::Handle<BestScoreEventContainer>> _containers;
  Platform::Handle<GenericTimerBehaviour> _currencyTimer;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;
  Platform::Handle<MultiSwitch> _plusButton;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::BestScoreEventData> _eventData;
  bool _waitingForResponse = false;  // whether a request for the ranking is running
  bool _waitingForBattleLoad = false;
};

}  // namespace Brannick::Ui
