#pragma once

#include "app/contract/scene_object.h"
#include "battle/scene/playback/commands_manager.h"
#include "platform/fields/fields.h"
#include "platform/frame/finally.h"

namespace Brannick::BattleScene {

// Base class of components that show one kind of record, which is a step of the battle. Each record
// is played by a routine. If the playback queue waits for this routine, it continues when the
// routine ends, even if the routine is stopped early.
template <typename Command>
class VanticCommandReceiverBase : public SceneObject {
 public:
  void Init(VanticCommandsManager& manager) {
    _vanticCommandsManager = &manager;
    SubscribeToCommandsManager();
  }
  void SubscribeToCommandsManager() {
    if (!_onCommandReceive)
      _onCommandReceive = {this, &VanticCommandReceiverBase::OnCommandReceiveBase};
    if (!_vanticCommandsManager->template IsListenerSubscribed<Command>(_onCommandReceive)) {
      _vanticCommandsManager->template AddListener<Command>(_onCommandReceive);
    }
  }
  void UnSubscribeToCommandsManager() {
    if (_vanticCommandsManager &&
        _vanticCommandsManager->template IsListenerSubscribed<Command>(_onCommandReceive)) {
      _vanticCommandsManager->template RemoveListener<Command>(_onCommandReceive);
    }
  }
  void OnDestroyed() override {
    UnSubscribeToCommandsManager();
    SceneObject::OnDestroyed();
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_isBlockingAction));
  }

  bool IsBlockingAction() const { return _isBlockingAction; }
  void SetBlockingAction(bool isBlocking) { _isBlockingAction = isBlocking; }

 protected:
  virtual bool OnCommandReceiveBase(const Command& command) {
    if (!IsInterestedInCommand(command)) return false;
    const bool isBlocking = _isBlockingAction;
    Platform::Finally confirm(
        isBlocking
            ? Platform::Finally::Action(this, &VanticCommandReceiverBase::ConfirmOfCommandExecution)
            : Platform::Finally::Action());
    StartRoutine(DoCommandInternal(&command, std::move(confirm)));
    return isBlocking;
  }
  virtual bool IsInterestedInCommand(const Command& command) const = 0;
  virtual Platform::Routine DoCommand(Battle::Ref<const Command> command) = 0;
  // Called when the command has been played and the queue no longer waits for it.
  virtual void DoAfterCommandExecutionConfirmed(const Command& /*command*/) {}

  VanticCommandsManager& CommandsManager() const { return *_vanticCommandsManager; }

 private:
  void ConfirmOfCommandExecution() {
    if (_vanticCommandsManager) {
      _vanticCommandsManager->template ConfirmOfCommandExecution<Command>(_onCommandReceive);
    }
  }
  Platform::Routine DoCommandInternal(Battle::Ref<const Command> command,
                                      Platform::Finally confirm) {
    Platform::Routine playing = DoCommand(command);
    co_await playing;
    { const Platform::Finally now(std::move(confirm)); }
    DoAfterCommandExecutionConfirmed(*command);
  }

  bool _isBlockingAction = false;

  // Set at run time, not by layouts.
  Platform::Handle<VanticCommandsManager> _vanticCommandsManager;
  CommandListener<Command> _onCommandReceive;
};

}  // namespace Brannick::BattleScene
