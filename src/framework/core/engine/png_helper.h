#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace Platform {
class Texture;
}

namespace Ostrel::Vantic::Utils::PngHelper {

// The texture as a PNG file, also when it lies in the graphics memory only.
std::optional<std::vector<uint8_t>> GeneratePngFromTexture(const Platform::Texture& texture);

// The same by way of drawing it. When that fails it warns, and the result is nothing.
std::optional<std::vector<uint8_t>> CopyTextureToPng(const Platform::Texture& texture);

}  // namespace Ostrel::Vantic::Utils::PngHelper
