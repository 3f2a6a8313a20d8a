#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/enum_names.h"

namespace Ostrel::Vantic::Assets {

// The file of an asset.
struct AssetInfo {
  enum class AssetType : int32_t { Unknown, Bundle, Png, SoundBank };
  friend constexpr auto EnumNames(AssetType) {
    using enum AssetType;
    return std::to_array<Base::EnumEntry>(
        {{Unknown, "Unknown"}, {Bundle, "Bundle"}, {Png, "Png"}, {SoundBank, "SoundBank"}});
  }

  AssetInfo() = default;
  // The end of the file name determines the type.
  AssetInfo(uint64_t id, std::string fileName);

  bool operator==(const AssetInfo&) const = default;
  std::string ToString() const;

  uint64_t ID = 0;  // 0 means no file
  std::string FileName;
  AssetType Type = AssetType::Unknown;
};

// Functions for the names of asset files, such as "i_1.0.0.4_ui__home_MD5.vantic3d". A name
// consists of a kind ("i"), a version, the actual name ("ui__home") and the MD5 of the content.
// Everything except the actual name may be missing.
namespace AssetNameRules {

// Keeps the rest of the name, such as "i_1.0.0.4_ui__home".
std::string RemoveHashAndBundleSuffix(std::string_view fileName);
// Returns only the actual name, such as "ui__home".
std::string GetAssetBundleName(std::string_view fileName);
// Returns an empty string if the name contains no hash.
std::string_view GetHash(std::string_view fileName);
// Whether this is the name of a file in a folder, and can't lead anywhere else.
bool IsPlainFileName(std::string_view fileName);

}  // namespace AssetNameRules

}  // namespace Ostrel::Vantic::Assets
