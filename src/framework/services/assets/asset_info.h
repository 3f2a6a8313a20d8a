#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/enum_names.h"

namespace Ostrel::Vantic::Assets {

// Which file an asset comes from.
struct AssetInfo {
  enum class AssetType : int32_t { Unknown, Bundle, Png, SoundBank };
  friend constexpr auto EnumNames(AssetType) {
    using enum AssetType;
    return std::to_array<Base::EnumEntry>(
        {{Unknown, "Unknown"}, {Bundle, "Bundle"}, {Png, "Png"}, {SoundBank, "SoundBank"}});
  }

  AssetInfo() = default;
  // The type follows from the end of the name.
  AssetInfo(uint64_t id, std::string fileName);

  bool operator==(const AssetInfo&) const = default;
  std::string ToString() const;

  uint64_t ID = 0;  // 0 for no file
  std::string FileName;
  AssetType Type = AssetType::Unknown;
};

// What the names of asset files say, such as "i_1.0.0.4_ui__home_MD5.vantic3d": a kind, the version
// that made the file, the name proper and the MD5 of the content. All but the name may be missing.
namespace AssetNameRules {

// Keeps the kind and the version.
std::string RemoveHashAndBundleSuffix(std::string_view fileName);
// Only the name proper.
std::string GetAssetBundleName(std::string_view fileName);
// Empty when the name has none.
std::string_view GetHash(std::string_view fileName);
// Whether it names a file of a folder and leads nowhere else.
bool IsPlainFileName(std::string_view fileName);

}  // namespace AssetNameRules

}  // namespace Ostrel::Vantic::Assets
