#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "platform/effects/png.h"

namespace Ostrel::Vantic::Assets {

// A few bytes from the content server can unpack to a thousand times as many. So all that it has
// sent has a limit together, for as long as it lives. Both may be called on any thread.
//
// Null when there isn't so much left; else the memory is free again when the last copy goes.
std::shared_ptr<const void> TakeDownloadedMemory(uint64_t bytes);
// Nothing when there is no room for the picture, or `DecodePng` refuses it.
std::optional<Platform::Bitmap> DecodeDownloadedPng(const std::vector<uint8_t>& bytes);

}  // namespace Ostrel::Vantic::Assets
