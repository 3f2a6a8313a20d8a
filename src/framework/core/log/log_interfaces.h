#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Ostrel::Core {

class ILogWriter {
 public:
  virtual ~ILogWriter() = default;
  virtual void Add(std::string_view message) = 0;
  virtual void Shutdown() = 0;
};

class ILogReader {
 public:
  virtual ~ILogReader() = default;
  // Returns nullopt if the file can't be read.
  virtual std::optional<std::string> GetContent(const std::string& absolutePath) = 0;
  virtual std::vector<std::string> GetLogsAbsolutePaths() = 0;
};

class ILogPathProvider {
 public:
  virtual ~ILogPathProvider() = default;
  virtual std::string GetPath() = 0;
};

class IOstrelLoggerCleaner {
 public:
  virtual ~IOstrelLoggerCleaner() = default;
  // Deletes the oldest log files of earlier runs and keeps `keepLogsAmount`. Returns the number of
  // deleted files.
  virtual int CleanUp(int keepLogsAmount) = 0;
};

}  // namespace Ostrel::Core
