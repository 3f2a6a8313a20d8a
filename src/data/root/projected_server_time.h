#pragma once

#include <cstdint>

#include "framework/core/threading/timestamp_provider.h"

namespace Brannick::Data {

class DataRoot;
class DataUpdatedEventArgs;

// The server's clock: its last time stamp, and what has passed since on a clock of the device that
// nobody can set and that goes on while it sleeps.
class ProjectedServerTime final : public Ostrel::Core::Utils::ITimestampProvider {
 public:
  explicit ProjectedServerTime(DataRoot& dataRoot);

  // Unix seconds.
  double Now() const;
  // Until the server's next second has begun.
  double SecondsToNextTick() const;
  int64_t GetTimeSeconds() override { return static_cast<int64_t>(Now()); }

 private:
  void OnDataUpdated();
  void Update(int64_t serverTimestamp);

  DataRoot& _dataRoot;
  int64_t _serverTimestamp = 0;
  double _deviceTime = 0;  // when it came
};

}  // namespace Brannick::Data
