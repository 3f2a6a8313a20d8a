#pragma once

#include <filesystem>

// Return the folders of this checkout and of its build, for tests and benchmarks that read the
// project's files.
std::filesystem::path ProjectFolder();
std::filesystem::path BuildFolder();
