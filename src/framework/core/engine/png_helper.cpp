/*
 * Encodes a texture as PNG in two attempts: first from its own pixels and, if reading or encoding
 * them throws, from a drawn copy. Only a failure of the second attempt reaches the caller, as
 * nullopt.
 */
#include "framework/core/engine/png_helper.h"

#include <exception>
#include <string>

#include "platform/device/log.h"
#include "platform/effects/png.h"
#include "platform/effects/texture.h"

namespace Ostrel::Vantic::Utils {

std::optional<std::vector<uint8_t>> PngHelper::GeneratePngFromTexture(
    const Platform::Texture& texture) {
  try {
    return Platform::EncodePng(texture.Pixels());
  } catch (const std::exception&) {
    // The first error isn't logged, because the copy can still succeed.
    return CopyTextureToPng(texture);
  }
}

std::optional<std::vector<uint8_t>> PngHelper::CopyTextureToPng(const Platform::Texture& texture) {
  try {
    return Platform::EncodePng(texture.PixelsToDraw());
  } catch (const std::exception& error) {
    Platform::Log::Warning(std::string("cannot copy icon texture\n") + error.what());
    return std::nullopt;
  }
}

}  // namespace Ostrel::Vantic::Utils
