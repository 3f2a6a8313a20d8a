#include "framework/services/assets/asset_bundle.h"

#include <zip.h>

#include <stdexcept>

#include "framework/services/assets/downloaded_memory.h"
#include "framework/services/assets/sprites.h"
#include "platform/content/content.h"
#include "platform/effects/material.h"
#include "platform/effects/skeleton_data.h"
#include "platform/effects/texture.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::Asset;
using Platform::NamedAssets;
using Platform::SkeletonData;
using Platform::Sprite;
using Platform::Template;

struct CloseZip {
  void operator()(zip_t* zip) const { zip_discard(zip); }
  void operator()(zip_file_t* file) const { zip_fclose(file); }
};

std::unique_ptr<zip_t, CloseZip> OpenZip(const std::vector<uint8_t>& file) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* const source = zip_source_buffer_create(file.data(), file.size(), 0, &error);
  zip_t* const zip = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
  if (!zip) {
    const std::string reason = zip_error_strerror(&error);
    zip_source_free(source);
    zip_error_fini(&error);
    throw std::runtime_error("this isn't a valid bundle: " + reason);
  }
  return std::unique_ptr<zip_t, CloseZip>(zip);
}

std::vector<uint8_t> Unpack(zip_t* zip, const zip_stat_t& entry) {
  const std::unique_ptr<zip_file_t, CloseZip> file(zip_fopen_index(zip, entry.index, 0));
  std::vector<uint8_t> content(file ? entry.size : 0);
  const auto size = static_cast<zip_int64_t>(entry.size);
  // The code below tries to read one more byte, because the checksum is only verified when the end
  // of the file is reached.
  uint8_t end;
  if (!file || zip_fread(file.get(), content.data(), content.size()) != size ||
      zip_fread(file.get(), &end, 1) != 0) {
    throw std::runtime_error("the bundle's file " + std::string(entry.name) + " is damaged");
  }
  return content;
}

std::string TextOf(const std::vector<uint8_t>& bytes) {
  return {bytes.begin(), bytes.end()};
}

}  // namespace

AssetBundle::AssetBundle(const std::vector<uint8_t>& file) {
  const auto zip = OpenZip(file);
  for (zip_int64_t i = 0; i < zip_get_num_entries(zip.get(), 0); ++i) {
    zip_stat_t entry;
    if (zip_stat_index(zip.get(), i, 0, &entry) != 0 || !(entry.valid & ZIP_STAT_SIZE)) {
      throw std::runtime_error("the bundle is damaged");
    }
    auto memory = TakeDownloadedMemory(entry.size);
    if (!memory) throw std::runtime_error("the bundle is too large");
    AddEntry({entry.name, {}, std::move(memory)}, Unpack(zip.get(), entry));
  }
}

AssetBundle::~AssetBundle() = default;

// Ignores folders and files of unknown types.
void AssetBundle::AddEntry(Entry entry, const std::vector<uint8_t>& content) {
  const std::string fileName = entry.Name;
  entry.Name.resize(std::min(fileName.rfind('.'), fileName.size()));
  const std::string ending = fileName.substr(entry.Name.size());
  if (ending == ".png") {
    auto image = DecodeDownloadedPng(content);
    if (!image) {
      throw std::runtime_error(fileName + " can't be shown as a picture");
    }
    entry.Content = std::move(*image);
  } else if (ending == ".tree") {
    entry.Content = Tree{TextOf(content)};
  } else if (ending == ".skeleton") {
    entry.Content = Skeleton{TextOf(content)};
  } else {
    return;
  }
  _entries.push_back(std::move(entry));
}

std::shared_ptr<Asset> AssetBundle::LoadAsset(std::string_view name) {
  const auto found = std::ranges::find(_entries, name, &Entry::Name);
  return found == _entries.end() ? nullptr : Load(*found);
}

std::vector<std::shared_ptr<Asset>> AssetBundle::LoadAllAssets() {
  std::vector<std::shared_ptr<Asset>> all;
  for (Entry& entry : _entries)
    all.push_back(Load(entry));
  return all;
}

const std::shared_ptr<Asset>& AssetBundle::Load(Entry& entry) {
  if (!entry.Loaded) {
    entry.Loaded =
        std::visit([&](auto& content) { return Make(entry.Name, content); }, entry.Content);
  }
  return entry.Loaded;
}

std::shared_ptr<Asset> AssetBundle::Make(const std::string& name, Platform::Bitmap& image) {
  return MakeSprite(std::move(image), name);
}

std::shared_ptr<Asset> AssetBundle::Make(const std::string& name, const Tree& tree) {
  for (Entry& entry : _entries) {
    if (std::holds_alternative<Tree>(entry.Content)) continue;
    const auto& asset = Load(entry);
    if (const auto sprite = std::dynamic_pointer_cast<Sprite>(asset)) NamedAssets::Add(sprite);
    if (const auto data = std::dynamic_pointer_cast<SkeletonData>(asset)) NamedAssets::Add(data);
  }
  return Template::Read(tree.Text, name);
}

std::shared_ptr<Asset> AssetBundle::Make(const std::string& name, const Skeleton& skeleton) {
  auto data = std::make_shared<SkeletonData>();
  Platform::ReadRecord(skeleton.Text, name, *data);
  data->SetName(name);
  for (auto& material : data->Materials) {
    const auto picture = FindPicture(material->Name());
    if (!picture) continue;
    material = material->Copy();  // others may use the original
    material->SetMainTexture(picture->Texture());
  }
  return data;
}

std::shared_ptr<Sprite> AssetBundle::FindPicture(std::string_view name) {
  for (Entry& entry : _entries) {
    if (entry.Name != name || !std::holds_alternative<Platform::Bitmap>(entry.Content)) continue;
    return std::static_pointer_cast<Sprite>(Load(entry));
  }
  return nullptr;
}

AssetBundleWrapper::AssetBundleWrapper(AssetBundleUnloadHelper* unloadHelper,
                                       std::unique_ptr<AssetBundle> bundle, std::string fileName)
    : _unloadHelper(unloadHelper),
      _assetBundle(std::move(bundle)),
      _fileName(std::move(fileName)) {}

AssetBundleWrapper::~AssetBundleWrapper() {
  Unload();
}

std::shared_ptr<Asset> AssetBundleWrapper::LoadAsset(std::string_view name) const {
  return _assetBundle ? _assetBundle->LoadAsset(name) : nullptr;
}

std::vector<std::shared_ptr<Asset>> AssetBundleWrapper::LoadAllAssets() const {
  return _assetBundle ? _assetBundle->LoadAllAssets() : std::vector<std::shared_ptr<Asset>>();
}

void AssetBundleWrapper::Unload() {
  auto bundle = std::move(_assetBundle);
  if (bundle && _unloadHelper) _unloadHelper->UnloadBundle(_fileName, std::move(bundle));
}

}  // namespace Ostrel::Vantic::Assets
