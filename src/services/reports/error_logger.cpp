/*
 * Turns log messages into report files on the device. Messages come from the engine's log or the
 * framework's logger, meet in OnMessageReceived, enter the buffer of recent lines and, above info
 * priority, go on to StoreLog. That cleans the text, computes a checksum that ignores numbers and
 * some names, and saves a JSON report if the checksum is new in this process. One mutex guards the
 * checksums, player id and token. The behaviour at the end creates the single logger and keeps it
 * in the process state.
 */
#include "services/reports/error_logger.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <span>
#include <utility>

#include "app/contract/app_info.h"
#include "base/format.h"
#include "base/json.h"
#include "base/text.h"
#include "framework/core/kernel/game_master_base.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/device/device_info.h"
#include "net/requests/diagnostic_requests.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

using Ostrel::Core::Priority;
using Ostrel::Vantic::DeviceInfo;
using Platform::LogType;

const Platform::Registered<ErrorLoggerBehaviour> registered;

// Errors that aren't reported, since we can't do anything about them.
constexpr auto IgnoredErrors = std::to_array<std::string_view>({
    "Server command execution failed",
    "Authentication failed - ",
    "Could not resolve all Firebase dependencies: UnavailableInvalid",
    "Could not resolve all Firebase dependencies: UnavailableDisabled",
    "FCM buffer verification failed. Failed to load FCM messages",
    "Detected premature end of a FCM message buffer. Failed to load FCM messages",
    "Couldn't connect to server",
    "Couldn't resolve host name",
});
// Errors that mean the same wherever they occur, so reports leave out the call stack.
constexpr auto ErrorsToHideCallStackFrom = std::to_array<std::string_view>(
    {"bad_alloc: std::bad_alloc", "system_error: Resource temporarily unavailable"});
constexpr auto kLevelTags =
    std::to_array<std::string_view>({"[WARNING]", "[ERROR]", "[EXCEPTION]"});
// Messages that count as the same error, whichever bundle they name.
constexpr auto RemoveAssetBundleNameMessages = std::to_array<std::string_view>(
    {"loaded data buffer is not asset bundle", "No such file or directory"});
constexpr std::string_view kBundleEnding = ".vantic3d";
constexpr std::string_view REPLACED_ASSET_BUNDLE_NAME = "<removed>.vantic3d";
constexpr std::string_view kMethodPostfix = "m__";

bool Contains(std::string_view text, std::span<const std::string_view> anyOf) {
  return std::ranges::any_of(anyOf,
                             [&](auto part) { return text.find(part) != std::string_view::npos; });
}

// Compares the characters directly, so bytes of non-ASCII text, which can be negative as `char`,
// simply aren't digits.
bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

// Removes the time at the start and the tags of the log level.
std::string ClearMessage(std::string text) {
  // "[12.5][ERROR] Disk full" loses "[12.5]" here, then the tag and the space, which leaves "Disk
  // full". A bracket that holds anything but a number stays.
  if (text.starts_with('[') && text.size() > 1 && IsDigit(text[1])) {
    const size_t end = text.find_first_not_of("0123456789.,E-", 1);
    if (end != std::string::npos && text[end] == ']') text.erase(0, end + 1);
  }
  // Removes the tags wherever they occur, not only at the start.
  for (const std::string_view tag : kLevelTags)
    text = Base::ReplaceAll(text, tag, "");
  return std::string(Base::Trim(text));
}

// Walks back from each ending over letters, digits and "_-." to find where the name starts.
// "ui/hero_12.vantic3d" becomes "ui/<removed>.vantic3d", since the slash stops the walk.
void RemoveBundleNames(std::string& text) {
  size_t end = 0;
  while ((end = text.find(kBundleEnding, end)) != std::string::npos) {
    size_t start = end;
    while (start > 0 && (std::isalnum(static_cast<unsigned char>(text[start - 1])) != 0 ||
                         std::string_view("_-.").find(text[start - 1]) != std::string_view::npos)) {
      --start;
    }
    text.replace(start, end + kBundleEnding.size() - start, REPLACED_ASSET_BUNDLE_NAME);
    // Continues after the replacement. It contains the ending itself, so searching from its start
    // would find it again without end.
    end = start + REPLACED_ASSET_BUNDLE_NAME.size();
  }
}

// Returns the same value for messages that differ only in numbers and names.
std::string CalculateCrc(std::string text) {
  if (text.empty()) return "";
  if (Contains(text, RemoveAssetBundleNameMessages)) RemoveBundleNames(text);
  // "Slot 12 failed" and "Slot 7 failed" now have the same text, and so the same checksum.
  std::erase_if(text, IsDigit);
  for (size_t start = 0; (start = text.find(kMethodPostfix, start)) != std::string::npos;) {
    // On the last line there is no line break to find, and the minimum turns `npos` into the
    // length of the text. Otherwise the cut goes up to the line break, which stays.
    const size_t end = std::min(text.find('\n', start), text.size());
    if (end == start + kMethodPostfix.size()) {
      // Moves past this match, or the next search would find it again forever.
      start = end;  // leaves "m__" at the end of a line
    } else {
      text.erase(start, end - start);
    }
  }
  return Ostrel::Core::Utils::Crypto::GenerateMD5(text);
}

// Wraps the pointer in a type of its own, which picks its slot in the process state.
struct LoggerOfTheProcess {
  std::shared_ptr<ErrorLogger> Logger;
};

}  // namespace

// The facts about the device are read once, here, and copied into each report.
ErrorLogger::ErrorLogger(size_t logsCount, size_t maxLogSizeBytes)
    : _logs(logsCount),
      _maxLogSizeBytes(maxLogSizeBytes),
      _fileStorage(Platform::Host::Current().Device().PersistentDataFolder),
      _deviceModel(Platform::Host::Current().Device().Model),
      _physicalMemoryMB(std::to_string(DeviceInfo::PhysicalMemoryMB())),
      _deviceId(Platform::Host::Current().Device().UniqueId) {}

// Needs a `shared_ptr` that already owns the object. In the constructor `weak_from_this` would be
// empty and the handlers would drop every message, so the creator calls this afterwards.
void ErrorLogger::Listen() {
  const auto to = [self = weak_from_this()](auto receive) {
    return [self, receive](std::string_view message, std::string_view stack, LogType type) {
      // The lock keeps the logger alive during the call; once it is gone, messages are ignored.
      if (const auto logger = self.lock()) ((*logger).*receive)(message, stack, type);
    };
  };
  _mainThreadLog = Platform::Log::Listen(to(&ErrorLogger::ApplicationOnLogMessageReceived));
  _anyThreadLog =
      Platform::Log::ListenOnAnyThread(to(&ErrorLogger::ApplicationOnLogMessageReceivedThreaded));
}

void ErrorLogger::SetOstrelLogger(Ostrel::Core::OstrelLogger& logger) {
  _loggerLines = logger.LogMessageEvent.Subscribe([self = weak_from_this()](const auto& line) {
    const auto errors = self.lock();
    if (errors) errors->OnMessageReceived(line.Priority, std::string(line.FormattedMessage));
  });
}

// Lets only exceptions and asserts through from the listener for any thread. Other types have to
// come through the main listener.
void ErrorLogger::ApplicationOnLogMessageReceivedThreaded(std::string_view message,
                                                          std::string_view stack, LogType type) {
  if (type != LogType::Exception && type != LogType::Assert) return;
  ApplicationOnLogMessageReceived(message, stack, type);
}

void ErrorLogger::ApplicationOnLogMessageReceived(std::string_view message, std::string_view stack,
                                                  LogType type) {
  Priority priority = Ostrel::Core::OstrelLogger::ConvertPriority(type);
  std::string text(message);
  if (priority == Priority::Exception && !stack.empty()) {
    // The whole message must match, apart from case, unlike the ignored errors, which match on a
    // part.
    const bool isHidden = std::ranges::any_of(ErrorsToHideCallStackFrom, [&](auto error) {
      return Base::ToLower(error) == Base::ToLower(message);
    });
    if (isHidden) {
      // Runs before the error's own line is handled, so the stack is already in the buffer when
      // the report copies it, while the message and its checksum stay free of it. The empty stack
      // keeps this call from recursing further.
      ApplicationOnLogMessageReceived("EXCEPTION INFO: hidden stacktrace\n" + std::string(stack),
                                      "", LogType::Log);
    } else {
      text += "\n" + std::string(stack);
    }
  }
  const bool isExiting = Ostrel::Kernel::GameMasterBase::IsExiting();
  // Errors while the game exits count as warnings at most. Their prefix below stays in the
  // message, so they get a different checksum from the same error earlier in the run.
  if (isExiting && priority > Priority::Warning) priority = Priority::Warning;
  const std::string line =
      Ostrel::Core::OstrelLogger::FormatMessage(priority, text, _timestampGenerator);
  OnMessageReceived(priority, isExiting ? "[APP_EXITING]" + line : line);
}

void ErrorLogger::OnMessageReceived(Priority priority, const std::string& line) {
  // Pushed first, so that the report contains the line that caused it.
  _logs.Push(line);
  if (priority > Priority::Info) StoreLog(priority, line);
}

std::string ErrorLogger::StoreLog(Priority priority, std::string_view message,
                                  std::string_view folder, bool isStall) {
  // Checked before the checksum is computed, so ignored errors leave no entry among the saved
  // ones.
  if (Contains(message, IgnoredErrors)) {
    GLog::Info("neglecting next error:\n" + std::string(message));
    return "";
  }
  // The token is removed before the text is used for anything else, so neither the message nor the
  // checksum contains it.
  const std::string cleaned = WithoutToken(ClearMessage(std::string(message)));
  const std::string crc = CalculateCrc(cleaned);
  std::string userId;
  {
    // The lock must end with this block: GetLogs below takes the same mutex through WithoutToken,
    // and it isn't recursive.
    const std::scoped_lock lock(_syncLock);
    // The insertion tests and records in one step, so of two threads with the same message only
    // one goes on.
    if (!_savedCrc.insert(crc).second) return "";
    userId = _currentPlayerId;
  }
  const Net::ErrorInfo report{
      .Platform = Base::ToLower(Base::EnumText(DeviceInfo::Platform)),
      .Timestamp = std::to_string(Ostrel::Core::UnixTimeProvider().GetUnixTimeSeconds()),
      .Message = cleaned,
      .Priority = priority,
      .Crc = crc,
      .Logs = GetLogs(),
      .UserId = userId,
      .DeviceType = _deviceModel,
      .DeviceId = _deviceId,
      .GameVersion = AppInfo::AppVersion(),
      .Quality = _physicalMemoryMB,
      .IsANR = isStall};
  // A report stored at 1700000000 in the default folder is "stored_logs/1700000000_" followed by
  // the checksum.
  std::string path = Base::Format("{0}/{1}_{2}", folder, report.Timestamp, crc);
  try {
    _fileStorage.SaveFile(path, Base::ToJson(report));
  } catch (const std::exception&) {  // a failure must not affect the code that logged the line
    // The checksum stays recorded, so the same message isn't tried again in this process.
    return "";
  }
  return path;
}

std::string ErrorLogger::SaveANR(std::string_view folder) {
  // Marks the report as a stall and puts it in the caller's folder instead of PATH.
  return StoreLog(Priority::Exception, "ANR", folder, true);
}

void ErrorLogger::CheckANRCrashes() {
  using Ostrel::Vantic::Performance::ANR::ANRDetector;
  for (const std::string& path : _fileStorage.GetAllFilesInDirectory(ANRDetector::DIR, false)) {
    const std::string name = std::filesystem::path(path).filename();
    // Moves the files to the folder StoreLog uses by default. The names stay the same, so they
    // keep the time and checksum of the stall.
    _fileStorage.MoveFile(Base::Format("{0}/{1}", ANRDetector::DIR, name),
                          Base::Format("{0}/{1}", PATH, name), true);
  }
}

std::string ErrorLogger::GetLogs() const {
  std::string text;
  _logs.ForEach([&](const std::string& line) { text.append(line).append("\n"); });
  // Must come before the cut. A token split by the cut would no longer match, and its rest would
  // stay in the report.
  text = WithoutToken(std::move(text));
  // Drops the oldest text: of 20000 bytes with a limit of 16384, the first 3616 go. The cut counts
  // bytes, so the result can start in the middle of a line.
  if (text.size() > _maxLogSizeBytes) text.erase(0, text.size() - _maxLogSizeBytes);
  return text;
}

void ErrorLogger::SetCurrentPlayerId(std::string id) {
  const std::scoped_lock lock(_syncLock);
  _currentPlayerId = std::move(id);
}

void ErrorLogger::SetCurrentPlayerToken(std::string token) {
  const std::scoped_lock lock(_syncLock);
  _currentPlayerToken = std::move(token);
}

// Takes the mutex itself, so callers must not hold it.
std::string ErrorLogger::WithoutToken(std::string text) const {
  const std::scoped_lock lock(_syncLock);
  // Until a token is set there is nothing to search for.
  if (_currentPlayerToken.empty()) return text;
  return Base::ReplaceAll(text, _currentPlayerToken, "<removed>");
}

std::shared_ptr<ErrorLogger> ErrorLoggerBehaviour::Instance() {
  return Ostrel::Kernel::ProcessState::Current().Slot<LoggerOfTheProcess>().Logger;
}

void ErrorLoggerBehaviour::OnAwake() {
  // A reference to the slot, so the assignment below is what makes Instance() return the logger.
  auto& logger = Ostrel::Kernel::ProcessState::Current().Slot<LoggerOfTheProcess>().Logger;
  // Later components find the logger of the first one and leave it, with its lines and checksums,
  // as it is.
  if (logger) return;
  logger = std::make_shared<ErrorLogger>(_logsCount, _maxLogsSizeBytes);
  logger->Listen();
}

// Lets the detector of stalls, a component of the same object, save its reports in the error
// logger.
void ErrorLoggerBehaviour::OnFirstFrame() {
  using Ostrel::Vantic::Performance::ANR::ANRDetectorLoader;
  // Does nothing if the object has no such component. Instance() is filled by OnAwake, which must
  // have run before.
  if (auto* const stalls = Object().Get<ANRDetectorLoader>()) stalls->SetSaver(Instance());
}

void ErrorLoggerBehaviour::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  // Both values are read only when OnAwake creates the logger, so later changes don't affect it.
  fields(FIELDS(_logsCount, _maxLogsSizeBytes));
}

}  // namespace Brannick
