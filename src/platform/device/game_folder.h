#pragma once

#include <filesystem>

namespace Platform {

// Where the game's own files lie: beside the program that was built, below "share" once installed.
std::filesystem::path GameFolder();

}  // namespace Platform
