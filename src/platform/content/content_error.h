#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Platform {

// What is wrong with a content text, and where: "templates/Alert.tree:12: no such class: Labell".
class ContentError : public std::runtime_error {
 public:
  ContentError(std::string_view file, int line, std::string_view reason)
      : std::runtime_error(std::string(file) + ":" + std::to_string(line) + ": " +
                           std::string(reason)),
        Line(line) {}

  const int Line;
};

}  // namespace Platform
