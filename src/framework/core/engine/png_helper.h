#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace Platform {
class Texture;
}

namespace Ostrel::Vantic::Utils::PngHelper {

// Returns the texture as a PNG file, even if its pixels are only in graphics memory.
std::optional<std::vector<uint8_t>> GeneratePngFromTexture(const Platform::Texture& texture);

// Draws the texture to get its pixels. If that fails, logs a warning and returns nullopt.
std::optional<std::vector<uint8_t>> CopyTextureToPng(const Platform::Texture& texture);

}  // namespace Ostrel::Vantic::Utils::PngHelper
