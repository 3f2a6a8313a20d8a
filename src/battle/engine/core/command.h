#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "base/record.h"
#include "base/type_name.h"
#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A record of something that happened in a battle, for the scene to play back. See Record below.
class ICommand : public Shared {
 public:
  static constexpr ClassDescription kClass{"ICommand"};
  RECORD();

  // The exact class of the record.
  const ClassDescription& Class() const { return *_class; }
  // Whether the class of the record is T or derives from T.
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

  // Later events of a battle have higher ids.
  std::uint64_t CommandId() const { return _commandId; }
  // Returns the chained records: events that belong to this one, such as the damage of an attack.
  virtual List<const CommandList*> ChainedLists() const = 0;
  // Returns the record as a line of text for logs, followed by a line for each chained record.
  std::string ToString() const;
  virtual void AppendFields(std::string& text) const = 0;

 protected:
  ICommand() = default;
  void SetClass(const ClassDescription& description) { _class = &description; }

 private:
  template <typename Command, typename... Arguments>
  friend Ref<Command> NewCommand(std::uint64_t commandId, Arguments&&... arguments);

  std::uint64_t _commandId = 0;
  // Stored here instead of returned by a virtual function, because every move asks each record for
  // its class several times.
  const ClassDescription* _class = nullptr;
};

// A list of records of battle events. Such a list can be part of another record, and may still grow
// after that record was created.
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
  // Loops that add records to the list must use the index, because iterators become invalid.
  ICommand& operator[](std::size_t index) const { return *_commands[index]; }
  List<Ref<ICommand>>::const_iterator begin() const { return _commands.begin(); }
  List<Ref<ICommand>>::const_iterator end() const { return _commands.end(); }

 private:
  CommandList() = default;

  List<Ref<ICommand>> _commands;
};

// Turns a struct into a record of a battle event:
//   struct CommandChangeMana final : Record<CommandChangeMana, CommandHeroBase> {
//     double ChangeValue, CurrentValue;
//     RECORD(Hero, ChangeValue, CurrentValue);
//   };
// RECORD lists the fields in the order in which NewCommand takes them and logs show them. Chained
// records are in a field of type Ref<CommandList>, or in the elements of a list, as in
// CommandUseSkill. A CommandList must be the last field. If it isn't given, a new one is created.
template <typename Self, typename Parent>
class Record : public Parent {
  static_assert(Parent::kClass.name == Base::ShortTypeName<Parent>());

 public:
  static constexpr ClassDescription kClass{Base::ShortTypeName<Self>(), &Parent::kClass};

  List<const CommandList*> ChainedLists() const override;
  void AppendFields(std::string& text) const override;

 protected:
  Record() { this->SetClass(kClass); }
};

template <typename Fields, std::size_t... i, typename... Arguments>
void SetFields(const Fields& fields, std::index_sequence<i...>, Arguments&&... arguments) {
  ((std::get<i>(fields) = std::forward<Arguments>(arguments)), ...);
}

// Creates a record of a battle event. Battle code calls CommandsGatherer instead, which also
// assigns the id.
template <typename Command, typename... Arguments>
Ref<Command> NewCommand(std::uint64_t commandId, Arguments&&... arguments) {
  constexpr std::size_t count = sizeof...(Arguments);
  constexpr std::size_t fieldCount = Base::kFieldCount<Command>;
  static_assert(count == fieldCount || count + 1 == fieldCount, "a record takes all its fields");
  const Ref<Command> command = New<Command>();
  command->ICommand::_commandId = commandId;
  const auto fields = command->Fields();
  SetFields(fields, std::make_index_sequence<count>(), std::forward<Arguments>(arguments)...);
  if constexpr (count < fieldCount) std::get<count>(fields) = CommandList::New();
  return command;
}

// Appends " Name:value" to `text`. commands.cpp instantiates this template for the types of all
// fields.
template <typename T>
void AppendField(std::string& text, std::string_view name, const T& value);

template <typename Self, typename Parent>
void Record<Self, Parent>::AppendFields(std::string& text) const {
  Base::ForEachField(
      static_cast<const Self&>(*this),
      [&](std::string_view name, const auto& field) { AppendField(text, name, field); });
}

template <typename Self, typename Parent>
List<const CommandList*> Record<Self, Parent>::ChainedLists() const {
  List<const CommandList*> lists;
  Base::ForEachField(static_cast<const Self&>(*this), [&](std::string_view, const auto& field) {
    if constexpr (requires { lists.push_back(field.get()); }) {
      lists.push_back(field.get());
    } else if constexpr (requires { field.front().ChainedCommands; }) {
      for (const auto& part : field)
        lists.push_back(part.ChainedCommands.get());
    }
  });
  return lists;
}

// Calls `visit` for each record in the list, and after each one for the records chained to it.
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
