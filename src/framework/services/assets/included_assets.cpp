/*
 * Reads the package's list of included asset files and turns the names in it into package paths.
 */
#include "framework/services/assets/included_assets.h"

#include "base/format.h"
#include "base/json.h"
#include "base/text.h"
#include "framework/services/assets/asset_info.h"
#include "framework/services/assets/assets_config.h"

namespace Ostrel::Vantic::Assets {

std::optional<std::vector<StreamingAssetInfo>> GetAssetsPaths(const Platform::PackedFiles& files,
                                                              Core::IOstrelLogger& logger) {
  const std::string list = Base::Format("{0}.json", AssetsConfig::INCLUDED_BUNDLES_TEXT_ASSET);
  if (!files.Has(list)) return {};
  try {
    auto assets = Base::FromJson<std::vector<StreamingAssetInfo>>(files.ReadText(list));
    // Drops only the entries whose names break the rule and keeps the rest. The result can
    // therefore be an empty list, which still counts as a valid one, unlike nullopt.
    std::erase_if(assets, [](const StreamingAssetInfo& asset) {
      return !AssetNameRules::IsPlainFileName(asset.FileName);
    });
    return assets;
  } catch (const std::exception& error) {
    logger.Error("cannot read the list of included assets", {error.what()});
    return {};
  }
}

std::string GetAssetPath(const std::string& fileName) {
  // Only the name is lowered: "Ab.png" becomes "ab.png" behind the unchanged directory.
  return Base::Format("{0}/{1}", AssetsConfig::STREAMING_ASSETS_DIR, Base::ToLower(fileName));
}

}  // namespace Ostrel::Vantic::Assets
