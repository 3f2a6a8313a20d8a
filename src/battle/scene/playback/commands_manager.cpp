/*
 * Passes records on to two queue processors and merges their ends into one callback. `MakeQueues`
 * builds the pair on first use, so listeners can subscribe before `Init`, which then only resets
 * the queues. `_isOpen` is set by `Init` and cleared by `Leave`; while it is false, new records
 * are dropped and the playing queries return false.
 */
#include "battle/scene/playback/commands_manager.h"

#include "base/format.h"
#include "battle/engine/core/battle_commands.h"
#include "platform/fields/class_info.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticCommandsManager> registered;

}  // namespace

void VanticCommandsManager::MakeQueues() {
  // Both queues are made together, so testing one is enough. Making them again would destroy the
  // processors that hold the subscribed listeners.
  if (_externalVanticCommandsProcessor) return;
  const Action finished(this, &VanticCommandsManager::OnCommandsFinished);
  _externalVanticCommandsProcessor.emplace(*this, "external", finished);
  _internalVanticCommandProcessor.emplace(*this, "internal", finished);
}

void VanticCommandsManager::Init(Action finished) {
  MakeQueues();
  _externalVanticCommandsProcessor->Init();
  _internalVanticCommandProcessor->Init();
  _finished = std::move(finished);
  _isOpen = true;
}

void VanticCommandsManager::Leave() {
  // Cleared before the queues are reset, so that an end reported during the reset cannot reach
  // `_finished`.
  _isOpen = false;
  if (!_externalVanticCommandsProcessor) return;
  _externalVanticCommandsProcessor->Init();
  _internalVanticCommandProcessor->Init();
}

void VanticCommandsManager::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // The component may be enabled before the first `Init`, when the queues may not exist. An open
  // manager always has both.
  if (!_isOpen) return;
  _internalVanticCommandProcessor->Resume();
  _externalVanticCommandsProcessor->Resume();
}

bool VanticCommandsManager::IsPlayingCommands() const {
  return _isOpen && (_externalVanticCommandsProcessor->IsPlayingCommands() ||
                     _internalVanticCommandProcessor->IsPlayingCommands());
}

bool VanticCommandsManager::IsPlayingInternalCommands() const {
  return _isOpen && _internalVanticCommandProcessor->IsPlayingCommands();
}

bool VanticCommandsManager::PlayExternalCommands(const Battle::CommandList& commands) {
  if (!_isOpen) return false;
  _externalVanticCommandsProcessor->AppendCommands(commands);
  // `_isOpen` is read again in case a listener called `Leave` during the append.
  return _isOpen && _externalVanticCommandsProcessor->IsPlayingCommands();
}

void VanticCommandsManager::PlayInternalCommands(const Battle::CommandList& commands) {
  // A listener of an internal record adds consequences of that record, so they go to `PlayNext`
  // instead of the end of the queue.
  if (IsInternalRecord()) return PlayNext(commands);
  if (_isOpen) _internalVanticCommandProcessor->AppendCommands(commands);
}

void VanticCommandsManager::PlayAtOnce(const Battle::CommandList& commands) {
  if (_isOpen) _internalVanticCommandProcessor->PlayAtOnce(commands);
}

void VanticCommandsManager::PlayNext(const Battle::CommandList& commands) {
  if (_isOpen) _internalVanticCommandProcessor->PlayNext(commands);
}

void VanticCommandsManager::PlayInternalCommand(Battle::Ref<Battle::ICommand> command) {
  const auto commands = Battle::CommandList::New();
  commands->Add(std::move(command));
  // The refill of the board may already be in the queue, where it waits for the end of a blast.
  // This record belongs to the blast, so it must not wait behind the refill.
  if (ContainsInternalCommand<Battle::CommandGroupCreateAndMove>()) return PlayAtOnce(*commands);
  // Without a refill in the queue the usual choice between `PlayNext` and appending applies.
  PlayInternalCommands(*commands);
}

void VanticCommandsManager::OnCommandsFinished() {
  // If the external queue ends while the internal one still plays, nothing happens yet; the end of
  // the internal queue then makes the call. `_isOpen` must be tested too, because a closed manager
  // also reports that nothing is playing.
  if (_isOpen && !IsPlayingCommands()) _finished();
}

void VanticCommandsManager::Complain(std::string_view what,
                                     const Battle::ClassDescription& commandType) {
  // Only logs. The templates that call this have already handled both queues by then.
  GLog::Error(Base::Format("{0} commandType: {1}", what, commandType.name));
}

}  // namespace Brannick::BattleScene
