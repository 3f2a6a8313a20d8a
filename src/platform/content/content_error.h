#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Platform {

// A mistake in a layout, with its position: "templates/Alert.tree:12: there is no component class
// Labell".
class ContentError : public std::runtime_error {
 public:
  ContentError(std::string_view file, int line, std::string_view reason)
      : std::runtime_error(std::string(file) + ":" + std::to_string(line) + ": " +
                           std::string(reason)),
        Line(line) {}

  const int Line;
};

}  // namespace Platform
