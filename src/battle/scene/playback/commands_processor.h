#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "battle/engine/core/command.h"
#include "battle/scene/forward.h"
#include "platform/frame/routine.h"

namespace Platform {
class Component;
}

namespace Brannick::BattleScene {

// Shows a record. Returns true if the queue must wait until the listener confirms the record.
template <typename Command>
using CommandListener = Base::Callback<bool(const Command&)>;

// A queue that plays records one after another. Each record goes to the listeners for exactly its
// class.
class VanticCommandsProcessor final : public Base::Living {
 public:
  using Action = Base::Callback<void()>;

  // The playback is a routine of the owner, so the queue stops while the owner is disabled.
  VanticCommandsProcessor(Platform::Component& owner, std::string debugName, Action finished)
      : _owner(owner), _debugName(std::move(debugName)), _finished(std::move(finished)) {}

  // Drops all remaining records, but keeps the listeners.
  void Init();
  // Continues the playback after the owner was disabled.
  void Resume();

  bool IsPlayingCommands() const { return !_commandsToPlay.empty() || IsWaitingForConfirmation(); }
  // Does nothing and returns false while the queue is playing.
  bool PlayCommands(const Battle::CommandList& commands);
  void AppendCommands(const Battle::CommandList& commands);
  // Adds the records right behind the one that is being played, before all waiting records.
  void PlayNext(const Battle::CommandList& commands);
  // Plays the records immediately, even while another record is being played. Their listeners must
  // not make the queue wait.
  void PlayAtOnce(const Battle::CommandList& commands);
  // Whether listeners are being called with a record of this queue right now.
  bool IsDispatching() const { return _isDispatching; }

  // Whether a record of this class, or of a derived one, is waiting or being played.
  template <typename Command>
  bool ContainsCommand() const {
    return std::ranges::any_of(_commandsToPlay,
                               [](const auto& each) { return each->template Is<Command>(); });
  }
  bool IsWaitingForConfirmation() const {
    return std::ranges::any_of(_listeners,
                               [](const auto& kind) { return kind.second->IsAwaited(); });
  }
  template <typename Command>
  bool IsWaitingForConfirmation() const {
    const auto* const kind = Find<Command>();
    return kind && kind->IsAwaited();
  }

  // Returns false if the listener is already subscribed.
  template <typename Command>
  bool AddListener(const CommandListener<Command>& listener) {
    auto& kind = _listeners[&Command::kClass];
    if (!kind) kind = std::make_unique<Listeners<Command>>();
    auto& entries = static_cast<Listeners<Command>&>(*kind)._actions;
    if (IsListenerSubscribed<Command>(listener)) return false;
    entries.push_back({++_lastNumber, listener});
    return true;
  }
  // Returns false if the listener isn't subscribed. A listener that is still showing a record must
  // confirm it even after its removal, because the queue keeps waiting for it.
  template <typename Command>
  bool RemoveListener(const CommandListener<Command>& listener) {
    auto* const kind = Find<Command>();
    return kind && std::erase_if(kind->_actions,
                                 [&](const auto& entry) { return entry.Listener == listener; }) > 0;
  }
  template <typename Command>
  bool ConfirmOfCommandExecution(const CommandListener<Command>& listener) {
    auto* const kind = Find<Command>();
    return kind && kind->Confirm(listener);
  }
  template <typename Command>
  bool IsListenerSubscribed(const CommandListener<Command>& listener) const {
    const auto* const kind = Find<Command>();
    return kind && std::ranges::any_of(kind->_actions, [&](const auto& entry) {
             return entry.Listener == listener;
           });
  }

 private:
  struct Played {
    size_t Listeners = 0;
    size_t Blocking = 0;
  };
  // The listeners for one class of records.
  struct ListenersBase {
    virtual ~ListenersBase() = default;
    virtual Played Play(const Battle::ICommand& command) = 0;
    virtual bool IsAwaited() const = 0;
    virtual void ForgetAwaited() = 0;
  };
  template <typename Command>
  struct Listeners final : ListenersBase {
    struct Entry {
      // increases from entry to entry, so that Play finds the next one even if the list changes
      uint64_t Number;
      CommandListener<Command> Listener;
    };
    std::vector<Entry> _actions;
    std::vector<CommandListener<Command>> _confirmationOfExecution;

    bool Confirm(const CommandListener<Command>& listener) {
      const auto found = std::ranges::find(_confirmationOfExecution, listener);
      if (found == _confirmationOfExecution.end()) return false;
      _confirmationOfExecution.erase(found);
      return true;
    }
    Played Play(const Battle::ICommand& command) override {
      Played played;
      uint64_t last = 0;
      while (true) {
        const auto next = std::ranges::upper_bound(_actions, last, {}, &Entry::Number);
        if (next == _actions.end()) return played;
        last = next->Number;
        const CommandListener<Command> listener = next->Listener;
        ++played.Listeners;
        _confirmationOfExecution.push_back(listener);
        if (listener(static_cast<const Command&>(command))) {
          ++played.Blocking;
        } else {
          Confirm(listener);
        }
      }
    }
    // Listeners that were destroyed can't confirm any more, so they don't count.
    bool IsAwaited() const override {
      return std::ranges::any_of(_confirmationOfExecution,
                                 [](const auto& each) { return each.IsAlive(); });
    }
    void ForgetAwaited() override { _confirmationOfExecution.clear(); }
  };

  template <typename Command>
  Listeners<Command>* Find() const {
    const auto found = _listeners.find(&Command::kClass);
    return found == _listeners.end() ? nullptr
                                     : static_cast<Listeners<Command>*>(found->second.get());
  }
  void Start();
  Platform::Routine Play();
  void PlayCommand(const Battle::ICommand& command);

  Platform::Component& _owner;
  const std::string _debugName;
  const Action _finished;
  std::map<const Battle::ClassDescription*, std::unique_ptr<ListenersBase>> _listeners;
  std::deque<Battle::Ref<Battle::ICommand>> _commandsToPlay;
  Platform::RoutineHandle _playing;
  uint64_t _lastNumber = 0;
  std::ptrdiff_t _nextPlace = 1;  // index at which PlayNext inserts its next records
  bool _isDispatching = false;
  bool _isFirstPlayed = false;  // the first record has been sent to its listeners
};

}  // namespace Brannick::BattleScene
