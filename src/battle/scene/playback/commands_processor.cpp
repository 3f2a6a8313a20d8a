#include "battle/scene/playback/commands_processor.h"

#include "base/format.h"
#include "platform/scene/component.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {

void VanticCommandsProcessor::Init() {
  _playing.Stop();
  _playing = {};
  _commandsToPlay.clear();
  _isFirstPlayed = false;
  for (const auto& [kind, listeners] : _listeners)
    listeners->ForgetAwaited();
}

void VanticCommandsProcessor::Resume() {
  if (!_commandsToPlay.empty() && !_playing.IsRunning()) Start();
}

bool VanticCommandsProcessor::PlayCommands(const Battle::CommandList& commands) {
  if (IsPlayingCommands()) return false;
  _commandsToPlay.assign(commands.begin(), commands.end());
  Start();
  return true;
}

void VanticCommandsProcessor::AppendCommands(const Battle::CommandList& commands) {
  if (PlayCommands(commands)) return;
  _commandsToPlay.insert(_commandsToPlay.end(), commands.begin(), commands.end());
}

void VanticCommandsProcessor::PlayNext(const Battle::CommandList& commands) {
  if (_commandsToPlay.empty()) return AppendCommands(commands);
  _commandsToPlay.insert(_commandsToPlay.begin() + _nextPlace, commands.begin(), commands.end());
  _nextPlace += static_cast<std::ptrdiff_t>(commands.Size());
}

void VanticCommandsProcessor::PlayAtOnce(const Battle::CommandList& commands) {
  // If the queue is empty, or another screen hides the battle, the records go to the front of the
  // queue instead. They are then played as soon as possible.
  if (_commandsToPlay.empty() || !_owner.IsActiveAndEnabled()) return PlayNext(commands);
  for (size_t i = 0; i < commands.Size(); ++i)
    PlayCommand(commands[i]);
}

void VanticCommandsProcessor::Start() {
  const Platform::RoutineHandle playing = _owner.StartRoutine(Play());
  // `Play` may already have ended, and `_finished` may have started the next playback. `_playing`
  // then belongs to the new playback and must not be overwritten.
  if (playing.IsRunning()) _playing = playing;
}

Platform::Routine VanticCommandsProcessor::Play() {
  while (!_commandsToPlay.empty()) {
    const Battle::Ref<Battle::ICommand> command = _commandsToPlay.front();
    if (!std::exchange(_isFirstPlayed, true)) {
      _nextPlace = 1;
      PlayCommand(*command);
    }
    // A listener may have begun another battle, which clears the queue.
    if (_commandsToPlay.empty() || _commandsToPlay.front() != command) co_return;
    // The record stays in the queue until it is confirmed, because PlayNext inserts records right
    // behind it.
    co_await Platform::WaitWhile([this] { return IsWaitingForConfirmation(); });
    _commandsToPlay.pop_front();
    _isFirstPlayed = false;
  }
  _finished();
}

void VanticCommandsProcessor::PlayCommand(const Battle::ICommand& command) {
  Played played;
  const auto found = _listeners.find(&command.Class());
  const bool wasDispatching = std::exchange(_isDispatching, true);
  if (found != _listeners.end()) played = found->second->Play(command);
  _isDispatching = wasDispatching;
  GLog::Info(
      Base::Format("Processor: {0} PlayCommand: {1}\n AllSubscribers: {2} BlockingActions: {3}",
                   _debugName, command.ToString(), played.Listeners, played.Blocking));
}

}  // namespace Brannick::BattleScene
