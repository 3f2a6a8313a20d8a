#pragma once

#include <cstdint>

namespace Platform {
class Texture;
}

namespace Ostrel::Vantic::Texture2DExtensions {

// Returns how much graphics memory the texture takes with all its mipmaps; 0 for null.
int64_t GetMemoryUsageBytes(const Platform::Texture* texture);

// Returns the size in bytes of a texture that is stored in square blocks. Partly filled blocks
// count as whole ones.
int64_t GetSizeForBlockCompressed(int texWidth, int texHeight, int blockDimension,
                                  int bytesPerBlock);

}  // namespace Ostrel::Vantic::Texture2DExtensions
