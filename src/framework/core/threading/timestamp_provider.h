#pragma once

#include <cstdint>

#include "base/liveness.h"

namespace Ostrel::Core::Utils {

// A clock in whole seconds, such as the server's.
class ITimestampProvider : public Base::Living {
 public:
  virtual ~ITimestampProvider() = default;
  virtual int64_t GetTimeSeconds() = 0;
};

}  // namespace Ostrel::Core::Utils
