#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/overlay.h"
#include "app/contract/panel_behaviour.h"
#include "platform/frame/routine.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/currencies/currency_bar.h"

namespace Brannick::Model {
class LevelTier;
}
namespace Brannick::Tables {
class IdleRewards;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class Transform;
}  // namespace Platform

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;

// A stretch of the campaign with its income.
class IdleRewardsTier : public SceneObject {
 public:
  // Null hides it.
  void Setup(const std::shared_ptr<Model::LevelTier>& tier) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<TextSetter> _name;
  Platform::Handle<TextSetter> _level;
  Platform::Handle<Platform::Label> _description;
};

// What the next level would bring, and the tiers.
class IdleRewardsTooltip : public SceneObject, public IOverlay {
 public:
  void Show(int32_t level);
  void Close() { SetVisible(false); }
  bool CloseOverlay() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void SetVisible(bool isVisible);

  std::vector<Platform::Handle<ResourceIncomeBar>> _resources;
  Platform::Handle<TextSetter> _heroChanceText;
  Platform::Handle<TextSetter> _nextLevel;
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<IdleRewardsTier> _currentTier;
  Platform::Handle<IdleRewardsTier> _nextTier;
  Platform::Handle<IdleRewardsTier> _lastTier;

  // At run time.
  bool _isVisible = false;
};

// What the idle chest holds. The player leaves it by collecting; what he gets flies to its counters
// once the server has paid.
class IdleRewardsPopup : public PanelBehaviour {
 public:
  IdleRewardsPopup() : PanelBehaviour(PanelType::IdleRewardsPopup, {.IsFullScreen = false}) {}

  void OnClaimButtonPressed();
  void OnClickHint();
  void OnSystemBackButtonPressed() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  void Setup() override;

 private:
  void UpdateRewards();
  Platform::Routine Refresh();
  void OnClaimed();
  void OnRefused();
  void PresentNewHeroes(const std::vector<Model::RewardEntrySlot>& rewards) const;

  Platform::Handle<RewardEntryGridCollection> _grid;
  std::vector<Platform::Handle<ResourceIncomeBar>> _resources;
  Platform::Handle<TextSetter> _heroChanceText;
  Platform::Handle<TextSetter> _campaignLevel;
  Platform::Handle<TextSetter> _tier;
  Platform::Handle<Platform::Label> _timer;
  Platform::Handle<Platform::GameObject> _emptyChestInfo;
  Platform::Handle<TextSetter> _nextTierInfo;
  Platform::Handle<IdleRewardsTooltip> _tooltip;
  Platform::Handle<Platform::Transform> _claimAnimationSpawnPoint;

  // At run time.
  bool _isClaiming = false;
  bool _wasRefused = false;  // so he may leave without
  bool _isEmpty = true;
  double _timePassed = 0;  // in seconds, since the last claim
  int32_t _currentLevel = 0;
  Platform::RoutineHandle _refresh;
};

}  // namespace Brannick::Ui
