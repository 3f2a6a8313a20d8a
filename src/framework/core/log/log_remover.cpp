#include "framework/core/log/log_remover.h"

#include <algorithm>
#include <filesystem>

#include "framework/core/log/log_io.h"

namespace Ostrel::Core {

int LogRemover::CleanUp(int keepLogsAmount) {
  std::vector<std::string> paths = _logIO->GetLogsAbsolutePaths();
  std::erase(paths, _logIO->FullPath());
  // The names are times of equal length, so sorting puts the oldest first.
  std::sort(paths.begin(), paths.end());
  const auto kept = std::min<size_t>(std::max(keepLogsAmount, 0), paths.size());
  paths.resize(paths.size() - kept);
  return static_cast<int>(std::count_if(paths.begin(), paths.end(), [](const std::string& path) {
    LogIO::CloseFileHandle(path);
    std::error_code error;
    return std::filesystem::remove(path, error);
  }));
}

}  // namespace Ostrel::Core
