#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/log/logger.h"

namespace Brannick::Scripting {

struct HostClass;

// A class that the server's configuration gives to scripts.
struct RegisteredType {
  RegisteredType(std::string fullName, std::string assemblyName, std::string staticName = {});

  std::string FullName;
  std::string AssemblyName;
  // The script's global for the class; empty when there is no such class.
  std::string RegisteredStaticName;
  const HostClass* SystemType = nullptr;

  bool operator==(const RegisteredType&) const = default;
};

// Reads `{"Types": {"Module": ["Module.Class", "Module.Other:Name"]}}`.
struct RegisteredTypesParser {
  static constexpr char NAME_SEPARATOR = ':';

  // Nothing when the text can't be read.
  static std::optional<std::vector<RegisteredType>> Parse(std::string_view data,
                                                          Ostrel::Core::IOstrelLogger& logger);
};

}  // namespace Brannick::Scripting
