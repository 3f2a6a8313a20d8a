#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/enum_names.h"
#include "framework/core/threading/timestamp_provider.h"

namespace Brannick {

// Remembers recent events: player actions, opened screens and updates of data. Code that finds an
// inconsistency can write a batch of them to the log as one block. Only for the main thread.
class LogsComposer {
 public:
  using ITimestampProvider = Ostrel::Core::Utils::ITimestampProvider;

  enum class LogsBatchName { NeverLoadingOffers };

  // Sets the clock for the timestamps of the lines. Without a clock they are 0.
  static void SetTimeStampProvider(ITimestampProvider* timestampProvider);
  static void AddToBatch(LogsBatchName batch, std::string_view log,
                         std::optional<std::string_view> tag = std::nullopt);
  // Writes nothing if the batch was never used.
  static void LogBatch(LogsBatchName batch);
};

constexpr auto EnumNames(LogsComposer::LogsBatchName) {
  return std::to_array<Base::EnumEntry>(
      {{LogsComposer::LogsBatchName::NeverLoadingOffers, "NeverLoadingOffers"}});
}

}  // namespace Brannick
