#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "framework/core/kernel/clocks.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/circular_buffer.h"
#include "framework/services/performance/anr_detector.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/log.h"
#include "platform/frame/subscription.h"
#include "platform/scene/component.h"

namespace Ostrel::Core {
class OstrelLogger;
}

namespace Brannick {

// Keeps the last lines of the log, and stores a report for each warning and error. A message that
// is repeated gets only one report per process. The reports stay on the device until the
// ErrorSender has sent them. Can be used on any thread.
class ErrorLogger final : public Ostrel::Vantic::Performance::ANR::IAnrSaver,
                          public std::enable_shared_from_this<ErrorLogger> {
 public:
  static constexpr std::string_view PATH = "stored_logs";

  ErrorLogger(size_t logsCount, size_t maxLogSizeBytes);

  // `Listen` subscribes to the messages in the engine's log, and `SetOstrelLogger` to the logger's
  // messages that don't appear there.
  void Listen();
  void SetOstrelLogger(Ostrel::Core::OstrelLogger& logger);

  void OnMessageReceived(Ostrel::Core::Priority priority, const std::string& line);
  // Returns the path of the report. This is empty if no report was stored, for example because the
  // same message already has one.
  std::string StoreLog(Ostrel::Core::Priority priority, std::string_view message,
                       std::string_view folder = PATH, bool isStall = false);
  std::string SaveANR(std::string_view folder) override;
  // Lets the ErrorSender send the reports about earlier runs that ended in a stall. If the game
  // recovers from a stall, the report is deleted.
  void CheckANRCrashes();
  // Returns the last lines of the log, as much of them as a report may contain.
  std::string GetLogs() const;

  // Reports contain this id.
  void SetCurrentPlayerId(std::string id);
  // Reports never contain this token.
  void SetCurrentPlayerToken(std::string token);

 private:
  void ApplicationOnLogMessageReceived(std::string_view message, std::string_view stack,
                                       Platform::LogType type);
  void ApplicationOnLogMessageReceivedThreaded(std::string_view message, std::string_view stack,
                                               Platform::LogType type);
  std::string WithoutToken(std::string text) const;

  Ostrel::Core::Collections::CircularBuffer<std::string> _logs;
  const size_t _maxLogSizeBytes;
  Ostrel::Core::TimestampGenerator _timestampGenerator;
  Ostrel::Vantic::FileStorage _fileStorage;
  const std::string _deviceModel;
  const std::string _physicalMemoryMB;
  const std::string _deviceId;

  mutable std::mutex _syncLock;  // protects the next three members
  std::set<std::string> _savedCrc;
  std::string _currentPlayerId;
  std::string _currentPlayerToken;

  Platform::Subscription _mainThreadLog;
  Platform::Subscription _anyThreadLog;
  Platform::Subscription _loggerLines;
};

// Creates the error logger, which then lives until the process ends.
class ErrorLoggerBehaviour final : public Platform::Component {
 public:
  // Null until the error logger has been created.
  static std::shared_ptr<ErrorLogger> Instance();

  void OnAwake() override;
  void OnFirstFrame() override;
  void Describe(Platform::Fields& fields) override;

 private:
  int32_t _logsCount = 50;
  int32_t _maxLogsSizeBytes = 16384;
};

}  // namespace Brannick
