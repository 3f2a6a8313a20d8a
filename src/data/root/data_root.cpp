/*
 * Holds the tables and records that arrive as bytes, together with the objects computed from them.
 * Store only replaces data; the objects learn of it when NotifyDataUpdated is called afterwards,
 * which raises the two update events in turn. Objects are made in the order of their places and
 * destroyed in reverse, and asking for one that isn't there throws.
 */
#include "data/root/data_root.h"

#include <algorithm>
#include <array>
#include <string>
#include <tuple>

#include "data/tables/binding.h"
#include "data/tables/catalogue.h"

namespace Brannick::Data {
namespace {

template <class Tuple>
struct DictionariesOf;
template <class... Records>
struct DictionariesOf<std::tuple<Records...>> {
  using Type = std::tuple<DataRoot::Dictionary<Records>...>;
};

// Keeps a counter increased by 1 while the object exists.
class Running {
 public:
  explicit Running(int& counter) : _counter(counter) { ++_counter; }
  ~Running() { --_counter; }

 private:
  int& _counter;
};

}  // namespace

DataUpdatedEventArgs::DataUpdatedEventArgs(const Batch& updatedData) : _updatedData(&updatedData) {
  for (const DataUpdatedNotification& each : updatedData) {
    if (!WasTypeUpdated(each.Name)) _updatedTypes.push_back(each.Name);
  }
}

DataUpdatedEventArgs DataUpdatedEventArgs::Everything() {
  // The arguments keep a pointer to their batch, so the empty batch must outlive this call.
  static const Batch none;
  DataUpdatedEventArgs args(none);
  args._isEverything = true;
  return args;
}

bool DataUpdatedEventArgs::WasTypeUpdated(std::string_view tableName) const {
  // Even a forced update leaves PaymentStatus out, so an object that watches only that table
  // ignores it.
  if (_isEverything) return tableName != Tables::PaymentStatus::TypeName;
  return std::ranges::find(_updatedTypes, tableName) != _updatedTypes.end();
}

struct DataRoot::Contents {
  Tables::RootTables Tables;
  DictionariesOf<Tables::RecordTables>::Type Records;
};

DataRoot::DataRoot() : _contents(std::make_unique<Contents>()) {
  _objects.resize(static_cast<size_t>(Place::Count));
  for (size_t i = 0; i < _objects.size(); ++i) {
    // A place without a maker stays null, and Object throws for it. The same happens if a
    // constructor asks for a later place.
    if (const Maker make = Makers()[i]) _objects[i] = make(*this);
  }
}

DataRoot::~DataRoot() {
  while (!_objects.empty())
    _objects.pop_back();
}

DataRoot::Maker* DataRoot::Makers() {
  // Being local, the array exists from the first call on, even if that comes while another source
  // file's globals are initialized.
  static std::array<Maker, static_cast<size_t>(Place::Count)> makers = {};
  return makers.data();
}

void* DataRoot::Object(Place place) const {
  static constexpr std::string_view names[] = {
#define NAME_OBJECT(Name, Class) #Name,
      EACH_DATA_OBJECT(NAME_OBJECT)
#undef NAME_OBJECT
  };
  const auto index = static_cast<size_t>(place);
  if (index < _objects.size() && _objects[index]) return _objects[index].get();
  throw std::logic_error("The data root has no " + std::string(names[index]));
}

template <class T>
const T& DataRoot::Table() const {
  return std::get<T>(_contents->Tables);
}
template <class T>
const DataRoot::Dictionary<T>& DataRoot::Records() const {
  return std::get<Dictionary<T>>(_contents->Records);
}
#define MAKE_READER(Name) template const Tables::Name& DataRoot::Table<Tables::Name>() const;
EACH_ROOT_TABLE(MAKE_READER)
#undef MAKE_READER
#define MAKE_READER(Name) \
  template const DataRoot::Dictionary<Tables::Name>& DataRoot::Records<Tables::Name>() const;
EACH_RECORD_TABLE(MAKE_READER)
#undef MAKE_READER

bool DataRoot::Store(std::string_view name, std::span<const uint8_t> bytes) {
  const auto keepTable = [&]<class T>() {
    std::get<T>(_contents->Tables) = Tables::Bind<T>(bytes);
  };
  const auto fileRecord = [&]<class T>() {
    T record = Tables::Bind<T>(bytes);
    // The id is read before the move, as function arguments are evaluated in no fixed order.
    const uint64_t id = record.Id();
    std::get<Dictionary<T>>(_contents->Records).Set(id, std::move(record));
  };
  return Tables::WithTable<Tables::RootTables>(name, keepTable) ||
         Tables::WithTable<Tables::RecordTables>(name, fileRecord);
}

void DataRoot::NotifyDataUpdated(const Batch& updatedData) {
  if (!updatedData.empty()) Notify(DataUpdatedEventArgs(updatedData));
}

void DataRoot::ForceUpdateAllData() {
  Notify(DataUpdatedEventArgs::Everything());
}

void DataRoot::Notify(const DataUpdatedEventArgs& args) {
  // If a subscriber starts another update, the counter goes from 1 to 2 and back. It is lowered
  // even if a subscriber throws.
  const Running running(_dataUpdatesRunning);
  DataNeedsUpdateEvent.Invoke(args);
  DataUpdatedEvent.Invoke(args);
}

}  // namespace Brannick::Data
