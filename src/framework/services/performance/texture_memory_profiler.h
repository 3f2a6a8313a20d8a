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

// Shows developers which textures use the most memory.
class TextureMemoryProfiler {
 public:
  static constexpr std::string_view RUNTIME_TEXTURES_DIR = "runtime_textures";

  static std::vector<Platform::Texture*> GetAllTextures();

  // Later dumps omit all textures that exist now. Returns their number.
  size_t NeglectCurrentTextures();
  void ResetNeglectedTextures() { _currentTextures.clear(); }

  // Returns one line for each texture that has at least this size and whose name contains
  // `nameFilter`, the largest first, and totals at the end. With a storage, these textures are also
  // saved as pictures in its folder RUNTIME_TEXTURES_DIR.
  std::string DumpTextures(float minimumMegabytes, std::string_view nameFilter = "",
                           FileStorage* fileStorage = nullptr) const;

 private:
  // Ids of the textures that dumps omit. Set by NeglectCurrentTextures.
  std::unordered_set<int32_t> _currentTextures;
};

}  // namespace Ostrel::Vantic::Performance
