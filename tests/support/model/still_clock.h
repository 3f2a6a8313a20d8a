#pragma once

#include "framework/core/threading/timestamp_provider.h"

// Shows the time that the test sets.
struct StillClock final : Ostrel::Core::Utils::ITimestampProvider {
  explicit StillClock(int64_t now) : Now(now) {}
  int64_t GetTimeSeconds() override { return Now; }

  int64_t Now;
};
