#include "battle/scene/playback/commands_processor.h"

#include "base/format.h"
#include "platform/scene/component.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {

void VanticCommandsProcessor::Init() {
  _playing.Stop();
  _playing = {};
  _commandsToPlay.clear();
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
  const bool hasEnded = _commandsToPlay.empty();
  _commandsToPlay.insert(_commandsToPlay.end(), commands.begin(), commands.end());
  if (hasEnded && !_playing.IsRunning()) Start();
}

void VanticCommandsProcessor::Start() {
  _playing = _owner.StartRoutine(Play());
}

Platform::Routine VanticCommandsProcessor::Play() {
  while (!_commandsToPlay.empty()) {
    const Battle::Ref<Battle::ICommand> command = _commandsToPlay.front();
    PlayCommand(*command);
    // A listener may have begun another battle.
    if (_commandsToPlay.empty() || _commandsToPlay.front() != command) co_return;
    _commandsToPlay.pop_front();
    co_await Platform::WaitWhile([this] { return IsWaitingForConfirmation(); });
  }
  _finished();
}

void VanticCommandsProcessor::PlayCommand(const Battle::ICommand& command) {
  Played played;
  const auto found = _listeners.find(&command.Class());
  if (found != _listeners.end()) played = found->second->Play(command);
  GLog::Info(
      Base::Format("Processor: {0} PlayCommand: {1}\n AllSubscribers: {2} BlockingActions: {3}",
                   _debugName, command.ToString(), played.Listeners, played.Blocking));
}

}  // namespace Brannick::BattleScene
