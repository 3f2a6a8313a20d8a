#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/event.h"

namespace Brannick::Development {

// The most common settings and actions for developers. Each option runs a console command, so the
// options and the console always show the same values.
class SROptions {
 public:
  enum class Kind : uint8_t {
    Action,
    Switch,  // on or off; the command reads and sets it
    Choice,  // like Switch, but with several values
    Number,
  };
  struct Option {
    std::string_view Category;
    std::string_view Name;
    Kind Is;
    std::string_view Command;
    std::string_view DisplayName = {};  // shown instead of the name
    int32_t Sort = 0;

    std::string_view Title() const { return DisplayName.empty() ? Name : DisplayName; }
  };

  static SROptions& Current();

  // Sorted as they are shown.
  std::span<const Option> All() const;
  std::string Read(const Option& option) const;
  // Runs the action, changes the switch or selects the next value. Returns the output of the
  // command.
  std::string Use(const Option& option);

  // Raised with the name of an option whose value has changed.
  Base::Event<std::string_view> PropertyChanged;
  void OnPropertyChanged(std::string_view name) { PropertyChanged(name); }
  void UpdateQualities();
};

}  // namespace Brannick::Development
