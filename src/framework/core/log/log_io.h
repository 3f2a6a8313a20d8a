#pragma once

#include <memory>
#include <mutex>

#include "framework/core/kernel/container.h"
#include "framework/core/log/log_interfaces.h"

namespace Ostrel::Core {

class IUnixTimeProvider;
class LogFileHandle;

// Writes the log file of one run, whose name is the time when the run began. Reads all log files.
class LogIO final : public ILogWriter, public ILogReader {
 public:
  using Parameters = Core::Parameters<ILogPathProvider, IUnixTimeProvider>;

  LogIO(std::shared_ptr<ILogPathProvider> logPathProvider,
        const std::shared_ptr<IUnixTimeProvider>& unixTimeProvider);
  ~LogIO() override;

  const std::string& FullPath() const { return _fullPath; }

  void Add(std::string_view message) override;
  void Shutdown() override;
  std::optional<std::string> GetContent(const std::string& absolutePath) override;
  std::vector<std::string> GetLogsAbsolutePaths() override;

  // These three functions manage the open log files of the whole process. Runs that begin within
  // the same second share a file, which is closed when the last of these runs releases it.
  static std::shared_ptr<LogFileHandle> GetOrCreate(const std::string& path);
  static std::shared_ptr<LogFileHandle> Get(const std::string& path);
  static void CloseFileHandle(const std::string& path);

 private:
  std::shared_ptr<LogFileHandle> Handle();

  const std::shared_ptr<ILogPathProvider> _logPathProvider;
  const std::string _fullPath;
  std::mutex _lock;
  std::shared_ptr<LogFileHandle> _handle;
};

}  // namespace Ostrel::Core
