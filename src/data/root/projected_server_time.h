#pragma once

#include <cstdint>

#include "framework/core/threading/timestamp_provider.h"

namespace Brannick::Data {

class DataRoot;
class DataUpdatedEventArgs;

// The server's time. It consists of the server's last timestamp and the device's uptime since then,
// which includes sleep and can't be changed by the player.
class ProjectedServerTime final : public Ostrel::Core::Utils::ITimestampProvider {
 public:
  explicit ProjectedServerTime(DataRoot& dataRoot);

  // Unix seconds.
  double Now() const;
  // The time until the server's next second has begun.
  double SecondsToNextTick() const;
  int64_t GetTimeSeconds() override { return static_cast<int64_t>(Now()); }

 private:
  void OnDataUpdated();
  void Update(int64_t serverTimestamp);

  DataRoot& _dataRoot;
  int64_t _serverTimestamp = 0;
  double _deviceTime = 0;  // uptime of the device when the timestamp arrived
};

}  // namespace Brannick::Data
