#include "platform/effects/asset.h"

#include "platform/device/host.h"
#include "platform/effects/texture.h"

namespace Platform {
namespace {

// Pictures that come with the client are there by name. Once shown they stay until the run ends.
class PackedPictures : public RuntimeSystem {
 public:
  std::shared_ptr<Asset> Load(const std::string& name) {
    const PackedFiles& files = Host::Current().Packed();
    const std::string file = "pictures/" + name + ".png";
    if (name.empty() || !files.Has(file)) return nullptr;
    auto texture = Texture::FromPackedPng(files.ReadBeginning(file, kPngBeginning),
                                          [file] { return Host::Current().Packed().Read(file); });
    if (!texture) return nullptr;
    texture->SetName(name);
    const auto& sprite = _loaded.emplace_back(std::make_shared<Sprite>(std::move(texture)));
    sprite->SetName(name);
    return sprite;
  }

 private:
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
