#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/contract/game_response.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "data/root/contents.h"
#include "framework/core/events/weak_event.h"

namespace Ostrel::Core {
class ILocalization;
}

namespace Brannick::Data {

// A batch of changed tables.
class DataUpdatedEventArgs : public Ostrel::Core::EventArgs {
 public:
  using Batch = std::vector<DataUpdatedNotification>;

  explicit DataUpdatedEventArgs(const Batch& updatedData);
  // Reports every table as changed except PaymentStatus, so that no purchase is handled twice.
  static DataUpdatedEventArgs Everything();

  const Batch& UpdatedData() const { return *_updatedData; }
  bool WasTypeUpdated(std::string_view tableName) const;
  template <class Table>
  bool WasTypeUpdated() const {
    return WasTypeUpdated(Table::TypeName);
  }

 private:
  const Batch* _updatedData;
  std::vector<std::string_view> _updatedTypes;  // without duplicates
  bool _isEverything = false;
};

// Stores everything that the server has sent. Tables are kept and read in the form in which they
// arrived. A new table replaces the old one, and a new record replaces the one with the same id.
// Copies that were taken earlier still read the old data. For the main thread only.
//
// It also owns the objects that the layers above make from its tables. Their classes register
// themselves:
//
//   static const Data::RegisteredObject<HeroesTemplatesCache> registered;
class DataRoot final : public Base::Living {
 public:
  template <class Record>
  using Dictionary = Base::OrderedMap<uint64_t, Record>;
  using Batch = DataUpdatedEventArgs::Batch;

  DataRoot();
  ~DataRoot();
  DataRoot(const DataRoot&) = delete;

  // The last table received. If there is none yet, a table without any fields.
  template <class T>
  const T& Table() const;
#define READ_TABLE(Name)             \
  const Tables::Name& Name() const { \
    return Table<Tables::Name>();    \
  }
  EACH_ROOT_TABLE(READ_TABLE)
#undef READ_TABLE

  // The records in the order in which their ids first appeared. They are never removed.
  template <class T>
  const Dictionary<T>& Records() const;
#define READ_RECORDS(Name)                             \
  const Dictionary<Tables::Name>& Name##Dict() const { \
    return Records<Tables::Name>();                    \
  }
  EACH_RECORD_TABLE(READ_RECORDS)
#undef READ_RECORDS

#define READ_OBJECT(Name, Class)                      \
  Class& Name() const {                               \
    return *static_cast<Class*>(Object(Place::Name)); \
  }
  EACH_DATA_OBJECT(READ_OBJECT)
#undef READ_OBJECT

  // Stores a table or record by the name that the server uses. Returns false if the name is
  // unknown. If the bytes are invalid, raises a DataParsingException and keeps the old data.
  bool Store(std::string_view name, std::span<const uint8_t> bytes);

  // Notifies first the objects that are made from the tables, so that they drop old data, and then
  // everybody else.
  void NotifyDataUpdated(const Batch& updatedData);
  void ForceUpdateAllData();
  bool DataUpdateInProgress() const {
    return _dataUpdatesRunning > 0;
  }

  // Translates the names of heroes and items. Null until the game's texts are loaded.
  Ostrel::Core::ILocalization* Localization() const {
    return _localization;
  }
  void SetLocalization(Ostrel::Core::ILocalization* localization) {
    _localization = localization;
  }

  Ostrel::Core::BevitorWeakEvent<DataUpdatedEventArgs> DataNeedsUpdateEvent;
  Ostrel::Core::BevitorWeakEvent<DataUpdatedEventArgs> DataUpdatedEvent;

 private:
  template <class T>
  friend struct RegisteredObject;

  // The index of each data object in `_objects`.
  enum class Place {
#define NAME_PLACE(Name, Class) Name,
    EACH_DATA_OBJECT(NAME_PLACE)
#undef NAME_PLACE
        Count
  };
  using Maker = std::shared_ptr<void> (*)(DataRoot&);

  template <class T>
  static constexpr Place PlaceOf() {
#define FIND_PLACE(Name, Class) \
  if constexpr (std::is_same_v<T, Class>) return Place::Name;
    EACH_DATA_OBJECT(FIND_PLACE)
#undef FIND_PLACE
  }
  static Maker* Makers();
  void* Object(Place place) const;
  void Notify(const DataUpdatedEventArgs& args);

  struct Contents;
  const std::unique_ptr<Contents> _contents;
  std::vector<std::shared_ptr<void>> _objects;
  int _dataUpdatesRunning = 0;
  Ostrel::Core::ILocalization* _localization = nullptr;
};

// Makes every data root create an object of this class, with the data root as its argument.
template <class T>
struct RegisteredObject {
  RegisteredObject() {
    DataRoot::Makers()[static_cast<int>(DataRoot::PlaceOf<T>())] =
        [](DataRoot& dataRoot) -> std::shared_ptr<void> { return std::make_shared<T>(dataRoot); };
  }
};

}  // namespace Brannick::Data
