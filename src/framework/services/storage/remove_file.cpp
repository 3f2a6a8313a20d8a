#include "framework/services/storage/remove_file.h"

#include <filesystem>

#include "framework/services/storage/file_storage.h"
#include "platform/device/log.h"

namespace Ostrel::Vantic {

bool TryRemoveFile(FileStorage& files, std::string_view localPath) {
  try {
    files.RemoveFile(localPath);
    return true;
  } catch (const std::filesystem::filesystem_error& error) {
    // The message omits the file's name, so that all failures in a folder are reported as one.
    Platform::Log::Warning("Can't delete a file in " + error.path1().parent_path().string() + ": " +
                           error.code().message());
    return false;
  }
}

}  // namespace Ostrel::Vantic
