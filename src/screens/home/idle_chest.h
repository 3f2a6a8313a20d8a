#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/ordered_map.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/cards/home/home_popups.h"
#include "ui/toolkit/currencies/currency_bar.h"

namespace Brannick::Tables {
class IdleRewards;
}
namespace Platform {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class MultiSwitch;
class ProgressBar;
class TextSetter;

// The chest that collects the player's income while he is away. If it is full when he arrives, it
// opens by itself, but only once in each run of the game.
class IdleButtonBehaviour : public HomePopupOpener {
 public:
  IdleButtonBehaviour() : HomePopupOpener(HomePopupPriority::IdleChest) {}

  // Asks the server for the current contents, and then opens the chest.
  void OnIdleRewardsButtonPressed();
  void OnHomeTabOpened(const State& isOpened) override;
  bool OpenPopup() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  Platform::Routine Fill();
  void SetupState();
  void SetupLevel();

  // The chest reaches its next stages at these fractions of the time that it takes to fill.
  float _filledStage1Threshold = 0.3F;
  float _filledStage2Threshold = 0.6F;
  float _filledFullThreshold = 0.9F;
  Platform::Handle<MultiSwitch> _isFilledEnoughSwitch;
  Platform::Handle<MultiSwitch> _stageSwitch;
  Platform::Handle<ProgressBar> _fill;
  Platform::Handle<Platform::Label> _time;
  Platform::Handle<TextSetter> _income;
  Platform::Handle<TextSetter> _currentLevel;  // the campaign level, which determines the income

  // Set at run time, not by layouts.
  bool _waitingForResponse = false;
};

struct IdleNewLevel {
  int32_t AmountBefore = 0;
  int32_t AmountAfter = 0;
  Model::CurrencyType CurrencyType = Model::CurrencyType::Unknown;
  bool IsHero = false;
  int32_t TierNo = 0;  // number of the campaign part that the player has just reached, or 0
};

// A row with one improvement of the income. It rises and fades out.
class IdleNewLevelGridItemBehaviour : public SceneObject {
 public:
  void Setup(const IdleNewLevel& news, int32_t index);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _kindSwitch;  // 0 income, 1 heroes, 2 tier
  Platform::Handle<ResourceIncomeBar> _before;
  Platform::Handle<ResourceIncomeBar> _after;
  Platform::Handle<TextSetter> _heroes;
  Platform::Handle<TextSetter> _tierText;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::RectTransform> _rect;
  float _fadeDuration = 0.5F;
  float _fadeDelay = 1;
  float _delayBetweenElements = 0.5F;
  float _velocityY = 10;
  float _moveDuration = 2.5F;

  // Set at run time, not by layouts.
  std::optional<Platform::Vector2> _place;  // position of the row before it moves
  Platform::TweenSequence _movement;
};

// After a new level of the campaign, shows by how much the income has risen.
class IdleRewardsNewLevelPresenter : public SceneObject {
 public:
  void StartAnimation();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  struct Snapshot {
    Base::OrderedMap<uint16_t, int32_t> Income;
    int32_t HeroChance = 0;
  };
  Snapshot TakeSnapshot() const;
  Base::OrderedMap<uint16_t, int32_t> PrepareRewardsDifferences(
      const Tables::IdleRewards& idle) const;
  static int32_t TierNo();
  void OnPlayerChanged();
  void SetupIdle();
  std::vector<IdleNewLevel> FindNews();

  std::vector<Platform::Handle<IdleNewLevelGridItemBehaviour>> _rows;

  // Set at run time, not by layouts.
  Snapshot _oldRewards;
  Snapshot _currentRewards;
  uint16_t _campaignNo = 0;
  uint16_t _lastLevelShown = 0;
  int32_t _previousHeroChance = 0;
  int32_t _previousTier = 0;
};

class IdleRewardsNewLevelPresenterPopupOpener : public HomePopupOpener {
 public:
  IdleRewardsNewLevelPresenterPopupOpener() : HomePopupOpener(HomePopupPriority::NewIdleIncome) {}

  void OnHomeTabOpened(const State& isOpened) override;
  bool OpenPopup() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<IdleRewardsNewLevelPresenter> _presenter;
};

}  // namespace Brannick::Ui
