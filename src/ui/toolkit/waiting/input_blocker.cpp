#include "ui/toolkit/waiting/input_blocker.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "platform/animation/tween_animation.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "services/log/glog.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/waiting/delayed_behaviours.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<InputBlocker, IInputBlocker> registered;
const Platform::DefaultClass<IInputBlocker, InputBlocker> defaultBlocker;

constexpr uint16_t DEFAULT_BACKGROUND_DELAY_MS = 1000;
constexpr uint16_t DEFAULT_WAITING_SCREEN_DELAY_MS = 1500;
constexpr uint16_t DEFAULT_WAITING_ICON_DELAY_MS = 1000;
constexpr uint16_t DEFAULT_SHOW_RELOAD_INFO = 10000;
constexpr uint16_t DEFAULT_AUTO_RELOAD_DELAY = 10000;

uint16_t OrDefault(uint16_t setting, uint16_t standard) {
  return setting == 0 ? standard : setting;
}

void ChangeAnimationDelay(Platform::TweenAnimation& animation, uint16_t milliseconds) {
  const float delay = static_cast<float>(milliseconds) / 1000;
  if (animation.Delay() == delay) return;
  animation.SetDelay(delay);
  if (animation.HasBegun()) animation.Restart();
}

}  // namespace

void InputBlocker::CustomAwake() {
  SceneObject::CustomAwake();
  RefreshBlockingState();
}

void InputBlocker::Block(InputBlockReason reason, Holder blockingObject) {
  BlockInternal({reason, &blockingObject, blockingObject.Liveness(), false});
}

void InputBlocker::BlockNetwork(Holder blockingObject) {
  BlockInternal(
      {InputBlockReason::GeneralLoading, &blockingObject, blockingObject.Liveness(), true});
}

void InputBlocker::BlockInternal(InputBlock block) {
  const auto known = std::ranges::find_if(_blocks, [&](const InputBlock& other) {
    return other.BlockingObject == block.BlockingObject && other.Life.IsAlive();
  });
  if (known != _blocks.end()) {
    GLog::Info(Base::Format("[INPUT_BLOCKER] changing block reason {0} -> {1}", known->Reason,
                            block.Reason));
    known->Reason = block.Reason;
    // The object already blocks input, so its request is being sent again. The time limit applies
    // to each try, so its timer starts again.
    if (block.IsNetworkBlock) _autoReload->RestartTimer();
  } else {
    GLog::Info(Base::Format("[INPUT_BLOCKER] block {0}", block.Reason));
    _blocks.push_back(std::move(block));
  }
  RefreshBlockingState();
}

template <class Test>
void InputBlocker::Remove(const Test& test) {
  bool hasLongWaitEnded = false;
  std::erase_if(_blocks, [&](const InputBlock& block) {
    if (!test(block)) return false;
    GLog::Info(Base::Format("[INPUT_BLOCKER] unblock {0}", block.Reason));
    hasLongWaitEnded |= block.IsLongWait();
    return true;
  });
  // Stops the timer for long waits, because several short waits aren't one long wait. If the player
  // still has to wait, `RefreshBlockingState` starts the timer again.
  if (hasLongWaitEnded) _gameRestart->SetState(false);
  RefreshBlockingState();
}

void InputBlocker::Unblock(Holder blockingObject) {
  Remove([&](const InputBlock& block) { return block.BlockingObject == &blockingObject; });
}

void InputBlocker::ForceUnblockAll() {
  GLog::Info("[INPUT_BLOCKER] force unblock all");
  _blocks.clear();
  RefreshBlockingState();
}

// Removes the blocks of objects that no longer exist.
void InputBlocker::OnUpdate() {
  const auto isLost = [](const InputBlock& block) { return !block.Life.IsAlive(); };
  if (std::ranges::any_of(_blocks, isLost)) Remove(isLost);
}

bool InputBlocker::Has(InputBlockReason reason) const {
  return std::ranges::find(_blocks, reason, &InputBlock::Reason) != _blocks.end();
}

bool InputBlocker::HasNetworkBlock() const {
  return std::ranges::any_of(_blocks, &InputBlock::IsNetworkBlock);
}

void InputBlocker::RefreshBlockingState() {
  const bool isBlocking = IsBlocking();
  if (isBlocking && !_wasBlocking) ChangeDelays();
  _wasBlocking = isBlocking;
  _canvasGroup->SetAlpha(isBlocking ? 1 : 0);
  _canvasGroup->SetInteractable(isBlocking);
  _canvasGroup->SetBlocksRayCasts(isBlocking);
  GLog::Info(Base::Format("[INPUT_BLOCKER] should block: {0}", isBlocking));
  ShowReasons();
}

void InputBlocker::ShowReasons() const {
  _backgroundSwitch->SetState(std::ranges::any_of(_blocks, [](const InputBlock& block) {
    return block.Reason != InputBlockReason::WaitingForAnimation;
  }));
  const bool isServerAwaited = HasNetworkBlock();
  const bool isLoading = Has(InputBlockReason::GeneralLoading);
  const bool isDataUpdated = Has(InputBlockReason::StaticDataUpdate);
  _loadingIconSwitch->SetState(isServerAwaited);
  _waitingForServerResponseSwitch->SetState(isDataUpdated ? 2 : isServerAwaited ? 1 : 0);
  _loadingSwitch->SetState(isLoading && !isServerAwaited && !isDataUpdated);
  _transactionSwitch->SetState(Has(InputBlockReason::Payment));
  _gameRestart->SetState(isServerAwaited || isLoading || isDataUpdated);
}

void InputBlocker::ChangeDelays() const {
  const Tables::GameSettings& settings = Services().DataRoot()->GameSettings();
  const uint16_t screenDelay = HasNetworkBlock() ? OrDefault(settings.NetworkWaitingScreenDelay(),
                                                             DEFAULT_WAITING_SCREEN_DELAY_MS)
                                                 : DEFAULT_BACKGROUND_DELAY_MS;
  ChangeAnimationDelay(*_backgroundAnimation, screenDelay);
  ChangeAnimationDelay(*_waitingForServerResponseAnimation, screenDelay);
  ChangeAnimationDelay(*_loadingIconAnimation, OrDefault(settings.NetworkWaitingIconDelay(),
                                                         DEFAULT_WAITING_ICON_DELAY_MS));
  _reloadInfoDelay->ChangeDelay(
      OrDefault(settings.NetworkWaitingReloadInfoDelay(), DEFAULT_SHOW_RELOAD_INFO));
  _autoReload->ChangeDelay(
      OrDefault(settings.NetworkWaitingAutoReloadDelay(), DEFAULT_AUTO_RELOAD_DELAY));
}

bool InputBlocker::IsWaitingForServerResponseVisible() const {
  return _waitingForServerResponseObject &&
         _waitingForServerResponseObject->Object().IsActiveInHierarchy() &&
         _waitingForServerResponseObject->Alpha() > 0.5F;
}

void InputBlocker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_backgroundSwitch, _loadingSwitch, _transactionSwitch, _gameRestart,
                _loadingIconSwitch, _waitingForServerResponseObject, _backgroundAnimation,
                _waitingForServerResponseAnimation, _loadingIconAnimation, _reloadInfoDelay,
                _autoReload, _waitingForServerResponseSwitch));
}

}  // namespace Brannick::Ui
