#pragma once

#include <string_view>

namespace Ostrel::Vantic {

class FileStorage;

// Deletes a file that does no harm if it remains. Returns whether the file is gone. If it can't be
// deleted, for example because the folder belongs to another user, a warning is logged.
bool TryRemoveFile(FileStorage& files, std::string_view localPath);

}  // namespace Ostrel::Vantic
