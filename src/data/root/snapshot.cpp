/*
 * Saves the tables of the data root as a JSON file and loads them again. Single tables are kept as
 * raw bytes under their names, and the records of three types as lists of such bytes. Loading
 * passes each piece to DataRoot::Store() under its type name. The login is reduced to the player's
 * id, so that his token doesn't get into the file.
 */
#include "data/root/snapshot.h"

#include <stdexcept>

#include "base/format.h"
#include "base/json.h"
#include "data/root/data_root.h"
#include "data/tables/catalogue.h"
#include "data/tables/player/server_state_generated.h"
#include "framework/services/storage/file_storage.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

using Bytes = std::vector<uint8_t>;

// RECORD uses the names of the fields, so renaming one changes the format of the snapshots.
struct DataStorage {
  Base::OrderedMap<std::string, Bytes> _files;
  Base::OrderedMap<std::string, std::vector<Bytes>> _multiFiles;

  RECORD(_files, _multiFiles)
};

std::string PathOf(std::string_view name) {
  return std::string("DataRoot/").append(name);
}

Bytes BytesOf(const Tables::Row& table) {
  const auto bytes = table.ByteBuffer();
  return {bytes.begin(), bytes.end()};
}

// Builds a new table that has only the id, since a copy of the original bytes would include the
// token. The result is copied out because the builder frees its buffer on return.
Bytes WithoutToken(const Tables::PlayerLogin& login) {
  flatbuffers::FlatBufferBuilder builder;
  Tables::Schema::PlayerLoginBuilder table(builder);
  table.add_Id(login.Id());
  builder.Finish(table.Finish());
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

template <class Record>
void SaveRecords(const DataRoot& dataRoot, DataStorage& storage) {
  // LoadRecords() must form the same key, or it finds no records.
  const std::string name = std::string(Record::TypeName) + "Dict";
  GLog::Info("[DataRoot] SERIALIZE DICT: " + name);
  for (const auto& [id, record] : dataRoot.Records<Record>())
    storage._multiFiles[name].push_back(BytesOf(record));
}

template <class Record>
void LoadRecords(const DataStorage& storage, DataRoot& dataRoot) {
  const std::string name = std::string(Record::TypeName) + "Dict";
  // A snapshot without this key is accepted and loads no records of the type.
  const std::vector<Bytes>* const records = storage._multiFiles.Find(name);
  for (const Bytes& bytes : records ? *records : std::vector<Bytes>())
    dataRoot.Store(Record::TypeName, bytes);
  GLog::Info(Base::Format("[DataRoot] DESERIALIZE DICT: {0} loaded_count:{1}", name,
                          records ? records->size() : 0));
}

}  // namespace

void Serialize(const DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files,
               std::string_view name) {
  DataStorage storage;
#define SAVE(Name)                            \
  GLog::Info("[DataRoot] SERIALIZE: " #Name); \
  storage._files[#Name] = BytesOf(dataRoot.Name());
  // Must come before the next two assignments, which replace what the list may have stored for the
  // login and the preview.
  EACH_ROOT_TABLE(SAVE)
#undef SAVE
  storage._files["PlayerLogin"] = WithoutToken(dataRoot.PlayerLogin());
  storage._files["PlayerPreview"].clear();  // contains the token of another account
  SaveRecords<Tables::Player>(dataRoot, storage);
  SaveRecords<Tables::PlayerHeroRef>(dataRoot, storage);
  SaveRecords<Tables::PlayerItemRef>(dataRoot, storage);
  files.SaveFile(PathOf(name), Base::ToJson(storage));
}

void Deserialize(DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files, std::string_view name) {
  const auto text = files.LoadText(PathOf(name));
  if (!text) throw std::runtime_error("There is no snapshot with this name");
  // The whole text is parsed before the first table is stored, so a missing or unreadable snapshot
  // leaves the data root unchanged.
  const auto storage = Base::FromJson<DataStorage>(*text);
  for (const auto& [table, bytes] : storage._files) {
    // Skips tables without content, such as PlayerPreview, which Serialize() empties.
    if (bytes.empty()) continue;
    GLog::Info(Base::Format("[DataRoot] DESERIALIZE: {0} size:{1}", table, bytes.size()));
    dataRoot.Store(table, bytes);
  }
  LoadRecords<Tables::Player>(storage, dataRoot);
  LoadRecords<Tables::PlayerHeroRef>(storage, dataRoot);
  LoadRecords<Tables::PlayerItemRef>(storage, dataRoot);
}

}  // namespace Brannick::Data
