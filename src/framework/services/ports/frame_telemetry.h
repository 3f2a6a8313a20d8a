#pragma once

#include <cstdint>
#include <string>

#include "base/callback.h"

namespace Ostrel::Vantic::Ports {

// The platform's own measurement of frame times. Once started, it runs by itself.
class IFrameTelemetry {
 public:
  virtual ~IFrameTelemetry() = default;
  // Returns an error code, or 0 on success. Calls `uploaded` each time measurements were uploaded.
  virtual int32_t Start(Base::Callback<void(const std::string& requestName)> uploaded) = 0;
};

}  // namespace Ostrel::Vantic::Ports
