#pragma once

#include <cstdint>

namespace Platform {
class Texture;
}

namespace Ostrel::Vantic::Texture2DExtensions {

// What the texture takes in the graphics memory, with all its mipmaps; 0 when there is none.
int64_t GetMemoryUsageBytes(const Platform::Texture* texture);

// The size of a picture that is stored in square blocks. Blocks that it fills only partly count.
int64_t GetSizeForBlockCompressed(int texWidth, int texHeight, int blockDimension,
                                  int bytesPerBlock);

}  // namespace Ostrel::Vantic::Texture2DExtensions
