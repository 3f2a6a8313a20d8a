#pragma once

#include "framework/core/log/log_interfaces.h"

namespace Ostrel::Vantic {

// The log folder in the application's persistent data folder.
class VanticLogPathProvider final : public Core::ILogPathProvider {
 public:
  VanticLogPathProvider();

  std::string GetPath() override { return _path; }

 private:
  static constexpr const char* PATH = "ostrel/logs";

  const std::string _path;
};

}  // namespace Ostrel::Vantic
