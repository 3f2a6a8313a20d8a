#pragma once

#include <optional>
#include <string_view>

#include "app/contract/scene_object.h"
#include "battle/scene/playback/commands_processor.h"

namespace Brannick::BattleScene {

// Plays back the records, in which the rules engine describes the battle. The external queue has
// the records of the player's actions. The internal queue has consequences of these actions that
// are shown later, for example when a shot lands. Listeners get the records of both queues.
class VanticCommandsManager : public SceneObject {
 public:
  using Action = VanticCommandsProcessor::Action;

  // Resets the queues for a new battle. `finished` is called whenever both queues have played all
  // their records.
  void Init(Action finished);
  // Drops all remaining records. New ones are ignored until the next Init.
  void Leave();

  bool IsPlayingCommands() const;
  bool IsPlayingInternalCommands() const;
  // Returns whether the external queue is still playing afterwards.
  bool PlayExternalCommands(const Battle::CommandList& commands);
  void PlayInternalCommands(const Battle::CommandList& commands);
  void PlayInternalCommand(Battle::Ref<Battle::ICommand> command);
  // Plays the records immediately, even while another record is being played. Their listeners must
  // not make the queue wait.
  void PlayAtOnce(const Battle::CommandList& commands);
  // Returns true while a listener is being called with a record from the internal queue. This
  // listener must not wait for the end of the queue, because the queue waits for the listener. It
  // can add further records with `PlayNext`.
  bool IsInternalRecord() const {
    return _isOpen && _internalVanticCommandProcessor->IsDispatching();
  }
  void PlayNext(const Battle::CommandList& commands);

  template <typename Command>
  bool ContainsCommand() const {
    return _isOpen && (_externalVanticCommandsProcessor->ContainsCommand<Command>() ||
                       _internalVanticCommandProcessor->ContainsCommand<Command>());
  }
  template <typename Command>
  bool ContainsInternalCommand() const {
    return _isOpen && _internalVanticCommandProcessor->ContainsCommand<Command>();
  }
  template <typename Command>
  bool IsWaitingForConfirmation() const {
    return _isOpen && (_externalVanticCommandsProcessor->IsWaitingForConfirmation<Command>() ||
                       _internalVanticCommandProcessor->IsWaitingForConfirmation<Command>());
  }
  template <typename Command>
  void AddListener(const CommandListener<Command>& listener) {
    MakeQueues();
    const bool isNew = _externalVanticCommandsProcessor->AddListener<Command>(listener);
    if (!_internalVanticCommandProcessor->AddListener<Command>(listener) || !isNew)
      Complain("Duplicate", Command::kClass);
  }
  // Adds the listener unless it is already subscribed. Views are set up again for every battle.
  template <typename Listener, typename Command>
  void Listen(Listener* listener, bool (Listener::*method)(const Command&)) {
    const CommandListener<Command> handle(listener, method);
    if (!IsListenerSubscribed<Command>(handle)) AddListener<Command>(handle);
  }
  template <typename Command>
  void RemoveListener(const CommandListener<Command>& listener) {
    MakeQueues();
    const bool wasThere = _externalVanticCommandsProcessor->RemoveListener<Command>(listener);
    if (!_internalVanticCommandProcessor->RemoveListener<Command>(listener) && !wasThere) {
      Complain("Want to delete not subscribed", Command::kClass);
    }
  }
  // Releases each queue that waits for the listener.
  template <typename Command>
  void ConfirmOfCommandExecution(const CommandListener<Command>& listener) {
    if (!_isOpen) return;
    const bool wasAwaited =
        _externalVanticCommandsProcessor->ConfirmOfCommandExecution<Command>(listener);
    if (!_internalVanticCommandProcessor->ConfirmOfCommandExecution<Command>(listener) &&
        !wasAwaited) {
      Complain("Want to confirm of execution not subscribed", Command::kClass);
    }
  }
  template <typename Command>
  bool IsListenerSubscribed(const CommandListener<Command>& listener) const {
    return _externalVanticCommandsProcessor &&
           (_externalVanticCommandsProcessor->IsListenerSubscribed<Command>(listener) ||
            _internalVanticCommandProcessor->IsListenerSubscribed<Command>(listener));
  }

 protected:
  void CustomOnEnable() override;

 private:
  void MakeQueues();
  void OnCommandsFinished();
  static void Complain(std::string_view what, const Battle::ClassDescription& commandType);

  Action _finished;
  std::optional<VanticCommandsProcessor> _externalVanticCommandsProcessor;
  std::optional<VanticCommandsProcessor> _internalVanticCommandProcessor;
  bool _isOpen = false;
};

}  // namespace Brannick::BattleScene
