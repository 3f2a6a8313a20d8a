#include "platform/effects/asset.h"

#include <filesystem>

#include "platform/device/host.h"
#include "platform/effects/texture.h"

namespace Platform {
namespace {

// Loads pictures that are packed with the client, by their names. They stay in memory until the
// runtime is destroyed.
class PackedPictures : public RuntimeSystem {
 public:
  std::shared_ptr<Asset> Load(const std::string& name) {
    const std::string file = "pictures/" + name + ".png";
    auto texture = Texture::FromPackedPng(BeginningOf(file),
                                          [file] { return Host::Current().Packed().Read(file); });
    if (!texture) return nullptr;
    texture->SetName(name);
    const auto& sprite = _loaded.emplace_back(std::make_shared<Sprite>(std::move(texture)));
    sprite->SetName(name);
    return sprite;
  }

 private:
  // Returns an empty vector if the file is missing. Most files exist, so catching the exception
  // saves a check for each of them.
  static std::vector<uint8_t> BeginningOf(const std::string& file) {
    try {
      return Host::Current().Packed().ReadBeginning(file, kPngBeginning);
    } catch (const std::filesystem::filesystem_error&) {
      return {};
    }
  }

  std::vector<std::shared_ptr<Sprite>> _loaded;
};

}  // namespace

std::weak_ptr<Asset>& NamedAssets::At(std::string_view type, std::string_view name) {
  std::weak_ptr<Asset>& known = _known[{type, std::string(name)}];
  if (type == Base::TypeName<Sprite>() && known.expired())
    known = Runtime::Current().System<PackedPictures>().Load(std::string(name));
  return known;
}

}  // namespace Platform
