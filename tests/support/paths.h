#pragma once

#include <filesystem>

// Where this checkout and its build lie, for tests and benchmarks that read the project's files.
std::filesystem::path ProjectFolder();
std::filesystem::path BuildFolder();
