#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/enum_names.h"
#include "framework/core/threading/timestamp_provider.h"

namespace Brannick {

// Remembers what happened lately: player actions, screens shown, updates of data. Whoever finds
// something inconsistent has a batch written to the log as one block. For the main thread only.
class LogsComposer {
 public:
  using ITimestampProvider = Ostrel::Core::Utils::ITimestampProvider;

  enum class LogsBatchName { NeverLoadingOffers };

  // The clock that stamps each line; without one they carry 0.
  static void SetTimeStampProvider(ITimestampProvider* timestampProvider);
  static void AddToBatch(LogsBatchName batch, std::string_view log,
                         std::optional<std::string_view> tag = std::nullopt);
  // Nothing is written for a batch that was never used.
  static void LogBatch(LogsBatchName batch);
};

constexpr auto EnumNames(LogsComposer::LogsBatchName) {
  return std::to_array<Base::EnumEntry>(
      {{LogsComposer::LogsBatchName::NeverLoadingOffers, "NeverLoadingOffers"}});
}

}  // namespace Brannick
