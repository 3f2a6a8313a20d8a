#include "framework/core/log/log_io.h"

#include <filesystem>
#include <map>

#include "framework/core/kernel/clocks.h"
#include "framework/core/log/log_file_handle.h"

namespace Ostrel::Core {
namespace {

// Outlives the runs, but owns none of their files.
struct {
  std::mutex Lock;
  std::map<std::string, std::weak_ptr<LogFileHandle>> Handles;
} LogSavers;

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

// A line that comes after the shutdown opens the file again for itself.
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
  const std::lock_guard lock(LogSavers.Lock);
  std::erase_if(LogSavers.Handles, [](const auto& entry) { return entry.second.expired(); });
  std::weak_ptr<LogFileHandle>& known = LogSavers.Handles[path];
  std::shared_ptr<LogFileHandle> handle = known.lock();
  if (!handle) known = handle = std::make_shared<LogFileHandle>(path);
  return handle;
}

std::shared_ptr<LogFileHandle> LogIO::Get(const std::string& path) {
  const std::lock_guard lock(LogSavers.Lock);
  const auto known = LogSavers.Handles.find(path);
  return known == LogSavers.Handles.end() ? nullptr : known->second.lock();
}

void LogIO::CloseFileHandle(const std::string& path) {
  const auto handle = Get(path);
  if (!handle) return;
  {
    const std::lock_guard lock(LogSavers.Lock);
    LogSavers.Handles.erase(path);
  }
  handle->Shutdown();
}

}  // namespace Ostrel::Core
