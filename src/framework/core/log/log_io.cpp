#include "framework/core/log/log_io.h"

#include <algorithm>
#include <condition_variable>
#include <filesystem>
#include <map>

#include "framework/core/kernel/clocks.h"
#include "framework/core/log/log_file_handle.h"

namespace Ostrel::Core {
namespace {

// Lists the open log files of the process. Survives restarts of the game, but doesn't own the
// files.
struct LogSavers {
  std::mutex Lock;
  std::map<std::string, std::weak_ptr<LogFileHandle>> Handles;
  // All existing handles, including those that are just being destroyed on some thread.
  std::map<const LogFileHandle*, std::weak_ptr<LogFileHandle>> AllHandles;
  std::condition_variable HasWritten;

  // Call this only while holding `Lock`.
  std::shared_ptr<LogFileHandle> Make(const std::string& path) {
    const std::shared_ptr<LogFileHandle> made(new LogFileHandle(path), [](LogFileHandle* handle) {
      delete handle;  // this writes the waiting lines
      LogSavers& savers = Current();
      const std::lock_guard lock(savers.Lock);
      savers.AllHandles.erase(handle);
      savers.HasWritten.notify_all();
    });
    AllHandles[made.get()] = made;
    return made;
  }

  // Never destroyed: threads may log until the very end of the process.
  static LogSavers& Current() {
    static LogSavers* const savers = new LogSavers;
    return *savers;
  }
};

// At the end of the process, closes the log files that are still open. Also waits for files that
// other threads are just closing, so that their last lines are written.
const struct ClosingAtExit {
  ~ClosingAtExit() {
    std::vector<std::shared_ptr<LogFileHandle>> open;
    {
      LogSavers& savers = LogSavers::Current();
      std::unique_lock lock(savers.Lock);
      for (const auto& [address, handle] : savers.AllHandles) {
        if (auto owned = handle.lock()) open.push_back(std::move(owned));
      }
      savers.HasWritten.wait(lock, [&] {
        return std::ranges::none_of(savers.AllHandles,
                                    [](const auto& each) { return each.second.expired(); });
      });
    }
    for (const auto& handle : open)
      handle->Shutdown();
  }
} closingAtExit;

}  // namespace

LogIO::LogIO(std::shared_ptr<ILogPathProvider> logPathProvider,
             const std::shared_ptr<IUnixTimeProvider>& unixTimeProvider)
    : _logPathProvider(std::move(logPathProvider)),
      _fullPath(_logPathProvider->GetPath() + "/" +
                std::to_string(unixTimeProvider->GetUnixTimeSeconds()) + ".log"),
      _handle(GetOrCreate(_fullPath)) {}

LogIO::~LogIO() = default;

void LogIO::Add(std::string_view message) {
  Handle()->AddLog(message);
}

// Returns the log file. After Shutdown, the file is opened again for each line.
std::shared_ptr<LogFileHandle> LogIO::Handle() {
  const std::lock_guard lock(_lock);
  return _handle ? _handle : GetOrCreate(_fullPath);
}

void LogIO::Shutdown() {
  std::shared_ptr<LogFileHandle> closing;
  const std::lock_guard lock(_lock);
  closing.swap(_handle);
}

std::optional<std::string> LogIO::GetContent(const std::string& absolutePath) {
  if (absolutePath.empty()) return std::nullopt;
  const auto handle = Get(absolutePath);
  return handle ? handle->GetContent() : ReadLogFile(absolutePath);
}

std::vector<std::string> LogIO::GetLogsAbsolutePaths() {
  std::vector<std::string> paths;
  std::error_code error;
  for (std::filesystem::directory_iterator file(_logPathProvider->GetPath(), error), end;
       !error && file != end; file.increment(error)) {
    if (file->is_regular_file(error)) paths.push_back(file->path().string());
  }
  return paths;
}

std::shared_ptr<LogFileHandle> LogIO::GetOrCreate(const std::string& path) {
  if (path.empty()) return nullptr;
  LogSavers& savers = LogSavers::Current();
  const std::lock_guard lock(savers.Lock);
  std::erase_if(savers.Handles, [](const auto& entry) { return entry.second.expired(); });
  std::weak_ptr<LogFileHandle>& known = savers.Handles[path];
  std::shared_ptr<LogFileHandle> handle = known.lock();
  if (!handle) known = handle = savers.Make(path);
  return handle;
}

std::shared_ptr<LogFileHandle> LogIO::Get(const std::string& path) {
  LogSavers& savers = LogSavers::Current();
  const std::lock_guard lock(savers.Lock);
  const auto known = savers.Handles.find(path);
  return known == savers.Handles.end() ? nullptr : known->second.lock();
}

void LogIO::CloseFileHandle(const std::string& path) {
  const auto handle = Get(path);
  if (!handle) return;
  {
    LogSavers& savers = LogSavers::Current();
    const std::lock_guard lock(savers.Lock);
    savers.Handles.erase(path);
  }
  handle->Shutdown();
}

}  // namespace Ostrel::Core
