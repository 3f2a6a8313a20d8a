#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "base/ordered_map.h"
#include "data/root/data_root.h"

namespace Brannick::Data {

// Something made from one table of the data root. It goes stale when the table changes, and is made
// anew when it is next read.
class DataCache : public Base::Living {
 public:
  virtual ~DataCache() = default;

  // Its table has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  bool IsCacheValid() const { return _isCacheValid; }

 protected:
  // Further tables make it stale as well, but raise no event.
  DataCache(Data::DataRoot& dataRoot, std::string_view table,
            std::vector<std::string_view> furtherTables = {});

  // Drops what was worked out from the cache's contents.
  virtual void OnCacheInvalidated() {}
  // Makes the contents anew. It may read other caches, but not this one.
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

// The rows of a static table as objects of the game, one a key:
//
//   class ChaptersCache : public Data::ArrayDataCache<Tables::StaticChapters, Chapter,
//                                                     &Tables::StaticChapterEntity::StageNo>
//
// An object is made once for a key, by its constructor without arguments, and gets its present row
// by `UpdateData(DataRoot&, const Row&)`. Rows with the same key go to the same object, one after
// the other. Nothing is removed: an object whose row is gone keeps its last one.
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

  // In the order in which the keys first came.
  const Map& Data() {
    UpdateCacheIfNecessary();
    return _data;
  }
  // Null when there is none.
  std::shared_ptr<Wrapper> Find(typename Map::Lookup key) {
    const std::shared_ptr<Wrapper>* const found = Data().Find(key);
    return found ? *found : nullptr;
  }

 protected:
  // What there is by now, for whoever refreshes more than the base class does.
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

// The same for the player's records of one type, by their ids. Records that count as gone have no
// object; one that comes back gets a new one.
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
  // Null when there is none.
  std::shared_ptr<Wrapper> Find(uint64_t id) {
    const std::shared_ptr<Wrapper>* const found = Data().Find(id);
    return found ? *found : nullptr;
  }

 protected:
  const Map& Objects() const { return _data; }

  virtual bool ShouldSkipDataObject(const Record& /*record*/) const { return false; }
  // Called for each object of a refresh, in the order of the records.
  virtual void OnObjectRefreshed(const std::shared_ptr<Wrapper>& /*object*/) {}

  void RefreshCache() override {
    size_t place = 0;
    for (const auto& [id, record] : _dataRoot.template Records<Record>()) {
      if (place == _places.size()) _places.push_back(nullptr);
      std::shared_ptr<Wrapper>*& object = _places[place++];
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
  // The objects of all records in their order, null without one: no record is ever removed.
  std::vector<std::shared_ptr<Wrapper>*> _places;
};

}  // namespace Brannick::Data
