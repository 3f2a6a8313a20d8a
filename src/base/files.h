#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

// Writing files so that neither a crash nor a full disk nor a power cut costs what was there. All
// throw std::filesystem::filesystem_error, and make the folders that are missing.
namespace Base {

// What stored data survives from the moment on at which it is stored. Waiting for the disk takes
// time, so only what can't be had again asks for more than the end of the process.
enum class Safety { EndOfProcess, PowerCut };

// The file has its new content, or still its old one. It is written beside its place, as NAME.new,
// so one thread at a time may replace it.
void ReplaceFile(const std::filesystem::path& path, std::span<const std::byte> bytes,
                 Safety safety = Safety::PowerCut);

// The two halves, for those who choose themselves where the new file is written: nobody but the
// user can read it, and it takes its place by being renamed.
void WriteNewFile(const std::filesystem::path& path, std::span<const std::byte> bytes,
                  Safety safety);
void MoveIntoPlace(const std::filesystem::path& from, const std::filesystem::path& to,
                   Safety safety);

}  // namespace Base
