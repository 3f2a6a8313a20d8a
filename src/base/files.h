#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

// Writes files so that the old content survives crashes, full disks and power cuts. All functions
// create missing folders and throw std::filesystem::filesystem_error.
namespace Base {

// The worst event that written data survives once the function has returned. Waiting for the disk
// takes time, so data that can be fetched or made again only needs EndOfProcess.
enum class Safety { EndOfProcess, PowerCut };

// Afterwards the file has either its new content or still its old one. The new content is first
// written to a file beside it, NAME.new, so only one thread at a time may replace a file.
void ReplaceFile(const std::filesystem::path& path, std::span<const std::byte> bytes,
                 Safety safety = Safety::PowerCut);

// The two steps of ReplaceFile, for callers that choose where the new file is written. WriteNewFile
// makes files that only the user can read. MoveIntoPlace renames the file.
void WriteNewFile(const std::filesystem::path& path, std::span<const std::byte> bytes,
                  Safety safety);
void MoveIntoPlace(const std::filesystem::path& from, const std::filesystem::path& to,
                   Safety safety);

}  // namespace Base
