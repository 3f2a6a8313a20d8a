#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <string>
#include <vector>

// Reading files as a whole, or so many bytes from their beginning. What can't be read, as a folder,
// throws std::filesystem::filesystem_error.
namespace Base {

inline constexpr std::size_t kWholeFile = std::numeric_limits<std::size_t>::max();

std::vector<std::uint8_t> ReadBytes(const std::filesystem::path& path,
                                    std::size_t most = kWholeFile);
std::string ReadText(const std::filesystem::path& path, std::size_t most = kWholeFile);

}  // namespace Base
