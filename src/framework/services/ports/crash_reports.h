#pragma once

#include <array>
#include <string_view>

#include "base/callback.h"
#include "base/enum_names.h"

namespace Ostrel::Vantic::Ports {

enum class DependencyStatus {
  Available,
  UnavailableMissing,
  UnavailableOutdated,
  UnavailableOther
};

constexpr auto EnumNames(DependencyStatus) {
  using enum DependencyStatus;
  return std::to_array<Base::EnumEntry>({{Available, "Available"},
                                         {UnavailableMissing, "UnavailableMissing"},
                                         {UnavailableOutdated, "UnavailableOutdated"},
                                         {UnavailableOther, "UnavailableOther"}});
}

// The service that collects the crashes of the application.
class ICrashReports {
 public:
  virtual ~ICrashReports() = default;
  // Calls `completed` once, on any thread, and reports whether the device has everything that the
  // service needs. The other functions must not be called before that.
  virtual void CheckDependencies(Base::Callback<void(DependencyStatus)> completed) = 0;
  virtual void SetUserId(std::string_view id) = 0;
  virtual void SetCustomKey(std::string_view key, std::string_view value) = 0;
};

}  // namespace Ostrel::Vantic::Ports
