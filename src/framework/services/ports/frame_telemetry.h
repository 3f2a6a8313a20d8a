#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace Ostrel::Vantic::Ports {

// The platform's own measurement of frame times. Once started it needs nobody.
class IFrameTelemetry {
 public:
  virtual ~IFrameTelemetry() = default;
  // Returns an error code, 0 for none. The receiver is told the name of each upload.
  virtual int32_t Start(std::function<void(const std::string& requestName)> uploaded) = 0;
};

}  // namespace Ostrel::Vantic::Ports
