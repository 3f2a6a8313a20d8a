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

// Keeps the last lines of the log, and makes a report of each warning and error, once a run. The
// reports lie on the device until the ErrorSender has sent them. Any thread may log.
class ErrorLogger final : public Ostrel::Vantic::Performance::ANR::IAnrSaver,
                          public std::enable_shared_from_this<ErrorLogger> {
 public:
  static constexpr std::string_view PATH = "stored_logs";

  ErrorLogger(size_t logsCount, size_t maxLogSizeBytes);

  // Listens to the engine's log, and to the lines of the logger that aren't printed there.
  void Listen();
  void SetOstrelLogger(Ostrel::Core::OstrelLogger& logger);

  void OnMessageReceived(Ostrel::Core::Priority priority, const std::string& line);
  // Returns the path of the report; empty when there is none, for the message is known.
  std::string StoreLog(Ostrel::Core::Priority priority, std::string_view message,
                       std::string_view folder = PATH, bool isStall = false);
  std::string SaveANR(std::string_view folder) override;
  // Reports of stalls are left behind only by a run that ended in one.
  void CheckANRCrashes();
  // The last lines, as much of them as a report may hold.
  std::string GetLogs() const;

  // For the reports.
  void SetCurrentPlayerId(std::string id);
  // Stays out of all of them.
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

  mutable std::mutex _syncLock;  // of the rest
  std::set<std::string> _savedCrc;
  std::string _currentPlayerId;
  std::string _currentPlayerToken;

  Platform::Subscription _mainThreadLog;
  Platform::Subscription _anyThreadLog;
  Platform::Subscription _loggerLines;
};

// Makes the error logger, which then lives as long as the process.
class ErrorLoggerBehaviour final : public Platform::Component {
 public:
  // Null until there is one.
  static std::shared_ptr<ErrorLogger> Instance();

  void OnAwake() override;
  void OnFirstFrame() override;
  void Describe(Platform::Fields& fields) override;

 private:
  int32_t _logsCount = 50;
  int32_t _maxLogsSizeBytes = 16384;
};

}  // namespace Brannick
