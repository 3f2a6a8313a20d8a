#include "platform/effects/asset.h"

namespace Platform {

std::weak_ptr<Asset>& NamedAssets::At(std::string_view type, std::string_view name) {
  return _known[{type, std::string(name)}];
}

}  // namespace Platform
