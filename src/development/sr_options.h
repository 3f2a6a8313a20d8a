#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/event.h"

namespace Brannick::Development {

// The usual settings and actions of developers. Each stands for a command of the console, so both
// always agree.
class SROptions {
 public:
  enum class Kind : uint8_t {
    Action,
    Switch,  // read and set by the command
    Choice,  // the same with one of several values
    Number,
  };
  struct Option {
    std::string_view Category;
    std::string_view Name;
    Kind Is;
    std::string_view Command;
    std::string_view DisplayName = {};  // in place of the name
    int32_t Sort = 0;

    std::string_view Title() const { return DisplayName.empty() ? Name : DisplayName; }
  };

  static SROptions& Current();

  // In the order of the panel.
  std::span<const Option> All() const;
  std::string Read(const Option& option) const;
  // Does it, switches it, or chooses the next value. Returns what the command said.
  std::string Use(const Option& option);

  // By the name of an option that reads otherwise now.
  Base::Event<std::string_view> PropertyChanged;
  void OnPropertyChanged(std::string_view name) { PropertyChanged(name); }
  void UpdateQualities();
};

}  // namespace Brannick::Development
