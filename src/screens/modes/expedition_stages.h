#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "model/levels/expeditions.h"
#include "screens/modes/level_cards.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class GenericTimerBehaviour;
class RewardEntryBehaviour;
class ShowLocalizedAlertBehaviour;

// Today's expedition, with the last stage that the player has finished and all stages after it.
class SelectedExpedition : public SceneObject {
 public:
  void Setup(const Model::ExpeditionCardSlot& expedition);
  void UpdateData();
  // If the expedition has ended, only shows a message.
  void StartBattle(const LevelCard& stage);
  // Gives the stage's rewards for a ticket, without a battle.
  void SmashBattle(const LevelCard& stage);
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  // Raised if the player taps a stage of an expedition that has ended.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> ActionPerformedOnExpiredExpeditionEvent;

 private:
  bool IsStillOpen(const LevelCard& stage);
  void SkipRequestResponseReceived(const LevelCard& stage,
                                   const FlatBuffersNetworkResponse& answer) const;

  Platform::Handle<LevelCardSlotGridCollection> _stagesGrid;
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<GenericTimerBehaviour> _expeditionTimer;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _background;
  Platform::Handle<TextSetter> _levelSetter;
  Platform::Handle<ShowLocalizedAlertBehaviour> _endedAlert;
  Platform::Handle<MultiSwitch> _allWonSwitch;

  // Set at run time, not by layouts.
  std::optional<Model::ExpeditionCardSlot> _selectedExpedition;
  std::pair<Tables::LevelType, uint16_t> _shownStage;  // the stage that the list was filled for
  bool _hasMovedOn = false;
  bool _isSkipping = false;
};

class PortalExpeditionStageCardBehaviour : public LevelCardBehaviour {
 public:
  void Setup(const LevelCard& card) override;
  void StartLevel() override;
  void OnSmash();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ShowIfAffordable() const;

  std::vector<Platform::Handle<RewardEntryBehaviour>> _rewardCards;
  std::vector<Platform::Handle<MultiSwitch>> _checkMarkSwitches;
  Platform::Handle<MultiSwitch> _canAffordSmashSwitch;
  Platform::Handle<ShowLocalizedAlertBehaviour> _cantAffordSmashAlert;
  Platform::Handle<SelectedExpedition> _parentPanel;
};

}  // namespace Brannick::Ui
