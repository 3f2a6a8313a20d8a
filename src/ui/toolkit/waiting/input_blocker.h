#pragma once

#include <vector>

#include "app/contract/input_blocker.h"
#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class Graphic;
class TweenAnimation;
}  // namespace Platform

namespace Brannick::Ui {

class EnableWithDelay;
class GameAutoReload;
class MultiSwitch;

// The overlay above all screens. It takes every touch while the game waits, and shows the reason.
// If a single wait takes too long, the game restarts. Several short waits don't count as a long
// one, even if they follow each other without a pause.
class InputBlocker : public SceneObject, public IInputBlocker {
 public:
  void Block(InputBlockReason reason, Holder blockingObject) override;
  void BlockNetwork(Holder blockingObject) override;
  void Unblock(Holder blockingObject) override;
  void ForceUnblockAll() override;
  bool IsBlocking() const override { return !_blocks.empty(); }
  bool IsWaitingForServerResponseVisible() const override;

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  struct InputBlock {
    InputBlockReason Reason;
    const Base::Living* BlockingObject;
    Base::LivenessToken Life;
    bool IsNetworkBlock;

    // Whether the game restarts if the block lasts too long.
    bool IsLongWait() const {
      return Reason == InputBlockReason::GeneralLoading ||
             Reason == InputBlockReason::StaticDataUpdate;
    }
  };

  void BlockInternal(InputBlock block);
  template <class Test>
  void Remove(const Test& test);
  void RefreshBlockingState();
  void ShowReasons() const;
  void ChangeDelays() const;
  bool Has(InputBlockReason reason) const;
  bool HasNetworkBlock() const;

  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<MultiSwitch> _backgroundSwitch;
  Platform::Handle<MultiSwitch> _waitingForServerResponseSwitch;
  Platform::Handle<MultiSwitch> _loadingSwitch;
  Platform::Handle<MultiSwitch> _transactionSwitch;
  Platform::Handle<Platform::Graphic> _waitingForServerResponseObject;
  Platform::Handle<MultiSwitch> _gameRestart;
  Platform::Handle<Platform::TweenAnimation> _backgroundAnimation;
  Platform::Handle<Platform::TweenAnimation> _waitingForServerResponseAnimation;
  Platform::Handle<Platform::TweenAnimation> _loadingIconAnimation;
  Platform::Handle<MultiSwitch> _loadingIconSwitch;
  Platform::Handle<EnableWithDelay> _reloadInfoDelay;
  Platform::Handle<GameAutoReload> _autoReload;

  // Set at run time, not by layouts.
  std::vector<InputBlock> _blocks;  // at most one for each object
  bool _wasBlocking = false;
};

}  // namespace Brannick::Ui
