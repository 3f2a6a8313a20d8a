#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "data/tables/static/arena_and_spins.h"
#include "model/records/reward_entry_slot.h"
#include "platform/animation/tween.h"
#include "platform/frame/finally.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Brannick::Model {
class Spin;
}
namespace Platform {
class GameObject;
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class CurrencyAnimationManager;
class MultiSwitch;
class PlayerAvatarBehaviour;

// A reward without a card around it.
class SpinSlotBehaviour : public RewardEntryBehaviour {};

// The prize wheel. It turns until the server has sent the result, and then stops at the sector that
// was won.
class SpinBehaviour : public SceneObject {
 public:
  static constexpr int32_t kSectorCount = 8;
  // The second sector is reserved for the jackpot.
  static constexpr int32_t JACKPOT_SLOT_NO = 2;

  // Returns the sector of each reward, counted from 1. If there is a jackpot, it takes the second
  // sector, and all rewards after the first one move up by one. If the jackpot isn't the last
  // reward in the list, these sectors don't match the pictures on the wheel.
  static std::vector<int32_t> SectorsOf(const Tables::Vector<Tables::SpinSlot>& rewards);

  void Setup(std::shared_ptr<Model::Spin> spin);
  // `onFinish` is always called, even if the server refuses the spin or the player leaves the
  // screen.
  void StartSpin(Base::Callback<void()> onFinish);
  bool IsAnimating() const { return _isAnimating; }

  void Describe(Platform::Fields& fields) override;

 protected:
  using Finally = Platform::Finally;

  const std::shared_ptr<Model::Spin>& Spin() const { return _spin; }
  // The sector that was won, or 0.
  int32_t CurrentRewardNo() const { return _currentRewardNo; }
  bool HasJackpot() const { return _hasJackpot; }
  // Called when the wheel has stopped. The spin ends when this routine ends.
  virtual Platform::Routine OnAnimationEnd();
  void ShowRewards(Base::Callback<void()> onClaimed = {}) const;
  Platform::RectTransform& WholeCircle() const;

 private:
  void SetupSlots();
  Platform::Routine Turn(Finally end, Finally banners);
  bool IsReadyToStopSpinning(double start) const;
  // Slows the wheel down, so that it stops at the result after one or two more turns.
  void StopSpinning();
  void PlayLoopSound();
  void End();

  Platform::Handle<Platform::RectTransform> _wholeCircle;
  Platform::Handle<Platform::Label> _cost;
  std::vector<Platform::Handle<SpinSlotBehaviour>> _slots;  // in the order of the sectors
  Platform::Handle<MultiSwitch> _jackpotSlot;
  Platform::Handle<MultiSwitch> _blocker;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::Spin> _spin;
  std::vector<int32_t> _sectors;
  bool _hasJackpot = false;
  Base::Callback<void()> _onFinish;
  bool _isAnimating = false;
  bool _isAnswered = false;
  bool _isResultSet = false;  // the server has said what was won
  int32_t _currentRewardNo = 0;
  bool _showsRewards = false;
  std::vector<Model::RewardEntrySlot> _rewards;  // a copy: other answers may replace the table
  int32_t _sectorOnTop = 0;
  Platform::Tween _stopping;
};

// The wheel of an event, with a jackpot that all players share.
class SpinEventBehaviour : public SpinBehaviour {
 public:
  // Announces once if another player has just won the jackpot.
  void UpdateJackpotWon();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  Platform::Routine OnAnimationEnd() override;

 private:
  Platform::Routine PlayJackpot();
  void JackpotAnimationEnd();
  void OnFirstIconReached() { _firstIconReached = true; }
  Platform::Routine Announce(Finally end);
  void JackpotWonAnimationEnded();

  Platform::Handle<CurrencyAnimationManager> _animationManager;
  Platform::Handle<Platform::GameObject> _jackpotAnimation;
  Platform::Handle<MultiSwitch> _jackpotWin;
  Platform::Handle<Platform::Label> _jackpotWinPlayerName;
  Platform::Handle<Platform::Label> _jackpotWinReward;
  Platform::Handle<PlayerAvatarBehaviour> _jackpotWinAvatar;

  // Set at run time, not by layouts.
  bool _isJackpotClaimed = false;
  bool _firstIconReached = false;  // whether the first coin of the jackpot has arrived
  Platform::RoutineHandle _announcement;
};

}  // namespace Brannick::Ui
