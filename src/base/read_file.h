#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <string>
#include <vector>

// Reads a whole file, or at most `most` bytes from its beginning. Throws
// std::filesystem::filesystem_error if the file can't be read or is a folder.
namespace Base {

inline constexpr std::size_t kWholeFile = std::numeric_limits<std::size_t>::max();

std::vector<std::uint8_t> ReadBytes(const std::filesystem::path& path,
                                    std::size_t most = kWholeFile);
std::string ReadText(const std::filesystem::path& path, std::size_t most = kWholeFile);

}  // namespace Base
