/*
 * Marks a cache invalid when one of its tables changes. DataRoot raises two events for each
 * update: the first lets the caches drop outdated contents, the second invalidates them once more
 * and tells the listeners of a cache whose own table changed. Nothing is computed here; that waits
 * for the next read.
 */
#include "data/root/data_cache.h"

#include <algorithm>

namespace Brannick::Data {

DataCache::DataCache(Data::DataRoot& dataRoot, std::string_view table,
                     std::vector<std::string_view> furtherTables)
    : _dataRoot(dataRoot), _table(table), _furtherTables(std::move(furtherTables)) {
  dataRoot.DataNeedsUpdateEvent.SubscribeOnceAsWeak({this, &DataCache::OnDataNeedsUpdate});
  dataRoot.DataUpdatedEvent.SubscribeOnceAsWeak({this, &DataCache::OnDataUpdated});
}

void DataCache::OnDataNeedsUpdate(const DataUpdatedEventArgs& args) {
  if (!args.WasTypeUpdated(_table) && !IsAnyFurtherTableIn(args)) return;
  _isCacheValid = false;
  OnCacheInvalidated();
}

// Invalidates the cache again. It may have been read after OnDataNeedsUpdate, and filled from other
// caches that were still outdated.
void DataCache::OnDataUpdated(const DataUpdatedEventArgs& args) {
  const bool isOwn = args.WasTypeUpdated(_table);
  if (isOwn || IsAnyFurtherTableIn(args)) _isCacheValid = false;
  // Listeners may read the cache at once, so the flag must be cleared before they are called.
  if (isOwn) DataUpdatedEvent.Invoke({});
}

bool DataCache::IsAnyFurtherTableIn(const DataUpdatedEventArgs& args) const {
  return std::ranges::any_of(_furtherTables,
                             [&](std::string_view table) { return args.WasTypeUpdated(table); });
}

}  // namespace Brannick::Data
