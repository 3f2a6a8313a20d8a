#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A record of something that the battle did, for the scene to play back. The gatherer makes it.
class ICommand : public Shared {
 public:
  static constexpr ClassDescription kClass{"ICommand"};

  // The exact class of the record.
  const ClassDescription& Class() const { return *_class; }
  // Whether the record is a T; a derived kind also counts as its base kind.
  template <typename T>
  bool Is() const {
    if constexpr (std::is_final_v<T>) return &Class() == &T::kClass;
    return Class().Is(T::kClass);
  }
  template <typename T>
  T* As() {
    return Is<T>() ? static_cast<T*>(this) : nullptr;
  }
  template <typename T>
  const T* As() const {
    return Is<T>() ? static_cast<const T*>(this) : nullptr;
  }

  // Grows in the order in which the records of a battle were made.
  std::uint64_t CommandId() const { return _commandId; }
  // The records that hang on this one.
  virtual List<const CommandList*> ChainedLists() const { return {}; }
  // One line for logs, and one more for each chained record.
  std::string ToString() const;
  virtual void AppendFields(std::string& text) const = 0;

 protected:
  explicit ICommand(std::uint64_t commandId) : _commandId(commandId) {}

 private:
  friend class CommandsGatherer;

  std::uint64_t _commandId;
  const ClassDescription* _class =
      nullptr;  // kept, since every move asks each record several times
};

// A list of records. Whoever makes a record with chained records and the record itself share one
// list: it may still grow after the record was handed out.
class CommandList final : public Shared {
 public:
  static Ref<CommandList> New() { return Ref<CommandList>(new CommandList()); }

  void Add(Ref<ICommand> command) { _commands.push_back(std::move(command)); }
  void AddFirst(Ref<ICommand> command) { Insert(0, std::move(command)); }
  void Insert(std::size_t at, Ref<ICommand> command) {
    _commands.insert(_commands.begin() + static_cast<std::ptrdiff_t>(at), std::move(command));
  }
  void AddAll(const CommandList& commands) {
    _commands.insert(_commands.end(), commands.begin(), commands.end());
  }
  void Clear() { _commands.clear(); }

  std::size_t Size() const { return _commands.size(); }
  bool IsEmpty() const { return _commands.empty(); }
  // A list that may grow meanwhile is walked by position.
  ICommand& operator[](std::size_t index) const { return *_commands[index]; }
  List<Ref<ICommand>>::const_iterator begin() const { return _commands.begin(); }
  List<Ref<ICommand>>::const_iterator end() const { return _commands.end(); }

 private:
  CommandList() = default;

  List<Ref<ICommand>> _commands;
};

// Visits all records of a list, each before those that hang on it.
template <typename Visit>
void ForEachRecord(const CommandList& commands, const Visit& visit) {
  for (std::size_t i = 0; i < commands.Size(); ++i) {
    const ICommand& command = commands[i];
    visit(command);
    for (const CommandList* const chained : command.ChainedLists())
      ForEachRecord(*chained, visit);
  }
}

}  // namespace Brannick::Core::Battle
