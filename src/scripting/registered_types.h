#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/log/logger.h"

namespace Brannick::Scripting {

struct HostClass;

// A class that the server's configuration makes available to scripts.
struct RegisteredType {
  RegisteredType(std::string fullName, std::string assemblyName, std::string staticName = {});

  std::string FullName;
  std::string AssemblyName;
  // The name of the global variable through which scripts use the class. By default, this is the
  // class's short name. Empty if there is neither a configured name nor such a class.
  std::string RegisteredStaticName;
  const HostClass* SystemType = nullptr;

  bool operator==(const RegisteredType&) const = default;
};

// Reads `{"Types": {"Module": ["Module.Class", "Module.Other:Name"]}}`.
struct RegisteredTypesParser {
  static constexpr char NAME_SEPARATOR = ':';

  // Returns no value if the text can't be read.
  static std::optional<std::vector<RegisteredType>> Parse(std::string_view data,
                                                          Ostrel::Core::IOstrelLogger& logger);
};

}  // namespace Brannick::Scripting
