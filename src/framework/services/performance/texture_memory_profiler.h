#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace Platform {
class Texture;
}

namespace Ostrel::Vantic {
class FileStorage;
}

namespace Ostrel::Vantic::Performance {

// Tells developers which textures fill the memory.
class TextureMemoryProfiler {
 public:
  static constexpr std::string_view RUNTIME_TEXTURES_DIR = "runtime_textures";

  static std::vector<Platform::Texture*> GetAllTextures();

  // From now on, dumps leave out the textures that are there now. Returns how many.
  size_t NeglectCurrentTextures();
  void ResetNeglectedTextures() { _currentTextures.clear(); }

  // A line for each texture of at least that size whose name has the text in it, the largest first,
  // and sums at the end. With a storage, all of them are also written into its folder as pictures.
  std::string DumpTextures(float minimumMegabytes, std::string_view nameFilter = "",
                           FileStorage* fileStorage = nullptr) const;

 private:
  std::unordered_set<int32_t> _currentTextures;  // their ids
};

}  // namespace Ostrel::Vantic::Performance
