#pragma once

#include <filesystem>

namespace Platform {

// Returns the folder with the game's own files: that of the program, or one below "share" if the
// game is installed.
std::filesystem::path GameFolder();

}  // namespace Platform
