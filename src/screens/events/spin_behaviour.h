#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "data/tables/static/arena_and_spins.h"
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
class PlayAudio;
class PlayerAvatarBehaviour;

// A reward without a card around it.
class SpinSlotBehaviour : public RewardEntryBehaviour {};

// The prize wheel. It turns until the server has said what was won, and then stops there.
class SpinBehaviour : public SceneObject {
 public:
  static constexpr int32_t kSectors = 8;
  // The second sector is drawn for the jackpot.
  static constexpr int32_t JACKPOT_SLOT_NO = 2;

  // On which sector each reward of a wheel stands, from 1 on; 0 for those without a place.
  static std::vector<int32_t> SectorsOf(const Tables::Vector<Tables::SpinSlot>& rewards);

  void Setup(std::shared_ptr<Model::Spin> spin);
  // The action comes in any case, also when the server refuses or the screen is left.
  void StartSpin(std::function<void()> onFinish);
  bool IsAnimating() const { return _isAnimating; }
  // Tells of another player who has just won the jackpot, once.
  void UpdateJackpotWon();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  using Finally = Platform::Finally;

  Platform::Routine Turn(Finally end, Finally banners);
  // So that it comes to rest there after a turn or more.
  void Stop(int32_t sector);
  Platform::Routine ShowRewards();
  Platform::Routine Announce(Finally end);
  void End();

  Platform::Handle<Platform::RectTransform> _wholeCircle;
  Platform::Handle<Platform::Label> _cost;
  std::vector<Platform::Handle<SpinSlotBehaviour>> _slots;  // by sector
  Platform::Handle<MultiSwitch> _jackpotSlot;
  Platform::Handle<MultiSwitch> _blocker;
  Platform::Handle<PlayAudio> _startSpinSound;
  Platform::Handle<PlayAudio> _loopSpinSound;
  Platform::Handle<PlayAudio> _endSpinSound;
  Platform::Handle<PlayAudio> _jackpotSpinSound;
  Platform::Handle<CurrencyAnimationManager> _animationManager;
  Platform::Handle<Platform::GameObject> _jackpotAnimation;
  Platform::Handle<MultiSwitch> _jackpotWin;
  Platform::Handle<Platform::Label> _jackpotWinPlayerName;
  Platform::Handle<Platform::Label> _jackpotWinReward;
  Platform::Handle<PlayerAvatarBehaviour> _jackpotWinAvatar;

  // At run time.
  std::shared_ptr<Model::Spin> _spin;
  std::vector<int32_t> _sectors;
  std::function<void()> _onFinish;
  bool _isAnimating = false;
  bool _isAnswered = false;
  int32_t _wonSector = 0;  // 0 as long as nothing is won
  bool _showsRewards = false;
  bool _isClaimed = false;
  Platform::Tween _stopping;
  Platform::RoutineHandle _announcement;
};

}  // namespace Brannick::Ui
