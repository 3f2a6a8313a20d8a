#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "platform/effects/png.h"

namespace Ostrel::Vantic::Assets {

// A file from the content server can become a thousand times larger when it is unpacked. So there
// is a limit for the memory that all unpacked files take together. Both functions can be called on
// any thread.
//
// Reserves memory, or returns null if there isn't enough left. The memory is free again when the
// last copy of the result is destroyed.
std::shared_ptr<const void> TakeDownloadedMemory(uint64_t bytes);
// Returns nullopt if there isn't enough memory left, or if `DecodePng` rejects the picture.
std::optional<Platform::Bitmap> DecodeDownloadedPng(const std::vector<uint8_t>& bytes);

}  // namespace Ostrel::Vantic::Assets
