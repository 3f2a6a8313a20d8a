#pragma once

#include <string_view>

namespace Ostrel::Vantic {

class FileStorage;

// For files that the game can live with: whether there is none now. When it can't be deleted, as in
// the folder of another user, the log has a warning.
bool TryRemoveFile(FileStorage& files, std::string_view localPath);

}  // namespace Ostrel::Vantic
