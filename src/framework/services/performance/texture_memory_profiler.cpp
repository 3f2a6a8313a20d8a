#include "framework/services/performance/texture_memory_profiler.h"

#include "base/format.h"
#include "base/sort.h"
#include "framework/core/engine/png_helper.h"
#include "framework/core/engine/texture_2d_extensions.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/storage/file_storage.h"
#include "platform/effects/texture.h"

namespace Ostrel::Vantic::Performance {
namespace {

using Platform::Texture;

void SavePicture(FileStorage& fileStorage, const Texture& texture) {
  const auto png = Utils::PngHelper::GeneratePngFromTexture(texture);
  if (!png) return;
  fileStorage.SaveFile(
      Base::Format("{0}/{1}__{2}__{3}x{4}__{5}.png", TextureMemoryProfiler::RUNTIME_TEXTURES_DIR,
                   texture.Name().empty() ? "(empty)" : texture.Name(), texture.Format(),
                   texture.Width(), texture.Height(), Core::Utils::Crypto::GenerateMD5(*png)),
      *png);
}

}  // namespace

std::vector<Texture*> TextureMemoryProfiler::GetAllTextures() {
  return Texture::All();
}

size_t TextureMemoryProfiler::NeglectCurrentTextures() {
  _currentTextures.clear();
  for (const Texture* texture : GetAllTextures())
    _currentTextures.insert(texture->InstanceId());
  return _currentTextures.size();
}

std::string TextureMemoryProfiler::DumpTextures(float minimumMegabytes, std::string_view nameFilter,
                                                FileStorage* fileStorage) const {
  std::vector<std::pair<int64_t, const Texture*>> textures;
  for (const Texture* texture : GetAllTextures()) {
    if (_currentTextures.contains(texture->InstanceId())) continue;
    textures.emplace_back(Texture2DExtensions::GetMemoryUsageBytes(texture), texture);
  }
  Base::StableSort(textures, [](const auto& a, const auto& b) { return a.first > b.first; });
  if (fileStorage) fileStorage->RemoveDirectory(RUNTIME_TEXTURES_DIR, true);

  std::string report;
  double total = 0, filteredTotal = 0;
  for (const auto& [bytes, texture] : textures) {
    const double megabytes = static_cast<double>(bytes) / (1024 * 1024);
    total += megabytes;
    if (megabytes < minimumMegabytes || texture->Name().find(nameFilter) == std::string::npos)
      continue;
    filteredTotal += megabytes;
    report += Base::Format("{0}={1} : {2}x{3} : MipCount={4} : MemUsage={5}MB\n", texture->Name(),
                           texture->Format(), texture->Width(), texture->Height(),
                           texture->MipCount(), megabytes);
    if (fileStorage) SavePicture(*fileStorage, *texture);
  }
  return report + Base::Format(
                      "================================\nTextures Count: {0}\n"
                      "Total Memory: {1}MB\nTotal Memory (Filtered): {2}MB\n",
                      textures.size(), total, filteredTotal);
}

}  // namespace Ostrel::Vantic::Performance
