#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "base/ordered_map.h"
#include "data/root/data_root.h"

namespace Brannick::Data {

// Data that is computed from a table of the data root. Changes to the table invalidate it, and it
// is computed again when it is next read.
class DataCache : public Base::Living {
 public:
  virtual ~DataCache() = default;

  // Raised when the cache's own table has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  bool IsCacheValid() const { return _isCacheValid; }

 protected:
  // Changes to further tables also invalidate the cache, but raise no event.
  DataCache(Data::DataRoot& dataRoot, std::string_view table,
            std::vector<std::string_view> furtherTables = {});

  // Called when the cache becomes invalid. Derived classes can drop data here that they have
  // computed from the cache's contents.
  virtual void OnCacheInvalidated() {}
  // Computes the contents again. It may read other caches, but not this one.
  virtual void RefreshCache() = 0;
  void UpdateCacheIfNecessary() {
    if (_isCacheValid) return;
    RefreshCache();
    _isCacheValid = true;
  }

  Data::DataRoot& _dataRoot;

 private:
  void OnDataNeedsUpdate(const DataUpdatedEventArgs& args);
  void OnDataUpdated(const DataUpdatedEventArgs& args);
  bool IsAnyFurtherTableIn(const DataUpdatedEventArgs& args) const;

  const std::string_view _table;
  const std::vector<std::string_view> _furtherTables;
  bool _isCacheValid = false;
};

// The rows of a static table as objects of the game, one for each key:
//
//   class ChaptersCache : public Data::ArrayDataCache<Tables::StaticChapters, Chapter,
//                                                     &Tables::StaticChapterEntity::StageNo>
//
// The object of a key is created once, by its constructor without arguments. `UpdateData(DataRoot&,
// const Row&)` gives it its current row. If several rows have the same key, the object gets them
// one after the other. Objects are never removed: if the row disappears, the object keeps the last
// one.
template <class Table, class Wrapper, auto KeyOf>
class ArrayDataCache : public DataCache {
 public:
  using Row =
      typename std::remove_cvref_t<decltype(std::declval<Table>().Collection())>::value_type;
  using Key = std::remove_cvref_t<std::invoke_result_t<decltype(KeyOf), const Row&>>;
  using Map = Base::OrderedMap<Key, std::shared_ptr<Wrapper>>;

  explicit ArrayDataCache(Data::DataRoot& dataRoot,
                          std::vector<std::string_view> furtherTables = {})
      : DataCache(dataRoot, Table::TypeName, std::move(furtherTables)) {}

  // In the order in which the keys first appeared.
  const Map& Data() {
    UpdateCacheIfNecessary();
    return _data;
  }
  // Null if there is no such object.
  std::shared_ptr<Wrapper> Find(typename Map::Lookup key) {
    const std::shared_ptr<Wrapper>* const found = Data().Find(key);
    return found ? *found : nullptr;
  }

 protected:
  // Returns the objects without refreshing them first, for derived classes that extend
  // RefreshCache.
  const Map& Objects() const { return _data; }

  void RefreshCache() override {
    const auto rows = _dataRoot.template Table<Table>().Collection();
    for (const Row& row : rows) {
      std::shared_ptr<Wrapper>& wrapper = _data[std::invoke(KeyOf, row)];
      if (!wrapper) wrapper = std::make_shared<Wrapper>();
      wrapper->UpdateData(_dataRoot, row);
    }
  }

 private:
  Map _data;
};

// The player's records of one type as objects of the game, by the ids of the records. Records that
// ShouldSkipDataObject rejects have no object. If such a record is accepted again later, it gets a
// new object.
template <class Record, class Wrapper>
class DictionaryDataCache : public DataCache {
 public:
  using Map = Base::OrderedMap<uint64_t, std::shared_ptr<Wrapper>, Base::Places::Reuse>;

  explicit DictionaryDataCache(Data::DataRoot& dataRoot,
                               std::vector<std::string_view> furtherTables = {})
      : DataCache(dataRoot, Record::TypeName, std::move(furtherTables)) {}

  const Map& Data() {
    UpdateCacheIfNecessary();
    return _data;
  }
  // Null if there is no such object.
  std::shared_ptr<Wrapper> Find(uint64_t id) {
    const std::shared_ptr<Wrapper>* const found = Data().Find(id);
    return found ? *found : nullptr;
  }

 protected:
  const Map& Objects() const { return _data; }

  virtual bool ShouldSkipDataObject(const Record& /*record*/) const { return false; }
  // Called for each object when the cache is refreshed, in the order of the records.
  virtual void OnObjectRefreshed(const std::shared_ptr<Wrapper>& /*object*/) {}

  void RefreshCache() override {
    size_t index = 0;
    for (const auto& [id, record] : _dataRoot.template Records<Record>()) {
      if (index == _places.size()) _places.push_back(nullptr);
      std::shared_ptr<Wrapper>*& object = _places[index++];
      if (ShouldSkipDataObject(record)) {
        if (std::exchange(object, nullptr)) _data.Remove(id);
        continue;
      }
      if (!object) object = &_data.Set(id, std::make_shared<Wrapper>());
      (*object)->UpdateData(_dataRoot, record);
      OnObjectRefreshed(*object);
    }
  }

 private:
  Map _data;
  // Has one element for each record, in the order of the records: its object, or null if it has
  // none. Records are never removed, so the order doesn't change.
  std::vector<std::shared_ptr<Wrapper>*> _places;
};

}  // namespace Brannick::Data
