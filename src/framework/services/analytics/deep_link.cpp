/*
 * Collects the data of the links by tag and rebuilds the collection when a link has changed.
 */
#include "framework/services/analytics/deep_link.h"

#include <algorithm>

namespace Ostrel::Analytics {

bool DeepLinkProvider::HasDataChanged() const {
  return std::ranges::any_of(_links, [](const auto& link) { return link->HasChanged(); });
}

const DeepLinkProvider::NameValueCollection& DeepLinkProvider::GetData() {
  if (!HasDataChanged()) return _cachedData;
  _cachedData = {};
  for (const auto& link : _links) {
    // Read even for a link without a tag, because reading resets its changed flag, and
    // HasDataChanged would otherwise stay true.
    const std::string& data = link->DeepLinkData();
    if (!data.empty() && !link->NetworkTag().empty()) _cachedData.Add(link->NetworkTag(), data);
  }
  return _cachedData;
}

}  // namespace Ostrel::Analytics
