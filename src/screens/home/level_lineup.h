#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/callback.h"
#include "model/levels/level.h"
#include "model/records/reward_entry_slot.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/cards/home/home_popups.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class Transform;
}  // namespace Platform

// The ten levels of the campaign among which the player stands.
namespace Brannick::Ui {

class MultiSwitch;
class NextProvinceTransitionVoiceOvers;
class TextSetter;

struct ProvinceLevelsLineupSlot {
  std::shared_ptr<Model::ILevel> Level;
  Model::CampaignProvinceLevelState State{};  // the one to show, which may be that of before
};

// A level in the line, with the extra reward that its first victory brings.
class LevelSpotBehaviour : public SceneObject {
 public:
  using Slot = ProvinceLevelsLineupSlot;

  void Setup(const Slot& slot);
  // Turns into what the level is by now, and lets the extra reward of a won one fly. The end is
  // always told.
  void Animate(Base::Callback<void()> onEnd);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  Platform::Routine Turn();
  void ShowState(Model::CampaignProvinceLevelState state);
  void ShowReward();
  bool HasExtraRewards() const;
  void End();

  Platform::Handle<MultiSwitch> _stateSwitch;  // by `CampaignProvinceLevelState`; then a next boss
  std::vector<Platform::Handle<Platform::Label>> _levelNo;
  Platform::Handle<MultiSwitch> _anyRewardSwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _reward;
  Platform::Handle<Platform::Label> _amount;
  float _turnSeconds = 0.35F;

  // At run time.
  Slot _shown;
  std::vector<Model::RewardEntrySlot> _extraRewards;
  Base::Callback<void()> _onEnd;
  Platform::Tween _turn;
};

class ProvinceLevelsLineupGridCollection : public SceneObject {
 public:
  void Setup(const std::vector<ProvinceLevelsLineupSlot>& levels);
  // Tells its end once, at once if nothing changes.
  void Animate(const Base::Callback<void()>& onEnd);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ShowName() const;

  std::vector<Platform::Handle<LevelSpotBehaviour>> _spots;
  Platform::Handle<TextSetter> _range;
  Platform::Handle<Platform::Label> _name;

  // At run time.
  uint16_t _firstLevel = 0;
};

// Follows the player through the campaign. A level that he has won turns when the tab is his.
class HomeScreenLocation : public HomePopupOpener {
 public:
  HomeScreenLocation() : HomePopupOpener(HomePopupPriority::LevelLineup) {}

  void OnHomeTabOpened(const State& isOpened) override;
  bool OpenPopup() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void UpdateLocation();
  void RequestLevelAnimation(uint16_t levelNo);
  // The ten levels around one, as they are or were when another one was to be played.
  void RefreshProvinceLevelsLineup(uint16_t locationNo, uint16_t activeLevelNo);
  void OnAnimated(uint16_t animatedLevelNo);

  Platform::Handle<ProvinceLevelsLineupGridCollection> _grid;
  Platform::Handle<NextProvinceTransitionVoiceOvers> _voiceOvers;

  // At run time.
  uint16_t _previousLevelNo = 0;  // 0 before the first one
  bool _waitingForAnimation = false;
};

}  // namespace Brannick::Ui
