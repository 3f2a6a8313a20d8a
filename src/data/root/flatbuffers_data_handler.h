#pragma once

#include <string_view>

#include "app/contract/game_response.h"
#include "base/callback.h"
#include "net/answers/flatbuffers_parser.h"

namespace Brannick::Data {

class DataRoot;

// Puts the tables of the game server's answers into the data root.
class FlatbuffersDataHandler final : public Net::IFlatbuffersDataHandler {
 public:
  using Batch = std::vector<DataUpdatedNotification>;
  struct Hooks {
    // Returns whether the request asked for this table. Other tables are ignored.
    Base::Callback<bool(const DataUpdatedNotification&, const Net::INetworkRequest&)> IsExpected;
    // Called when all tables of an answer are stored, before the request's own callback.
    Base::Callback<void(const Batch&, const Net::INetworkRequest&)> AfterDataUpdated;
  };

  FlatbuffersDataHandler(Data::DataRoot& dataRoot, Hooks hooks)
      : _dataRoot(dataRoot), _hooks(std::move(hooks)) {}

  // Stores the tables and returns a response that lists them, including tables whose names the data
  // root doesn't know. A broken table raises a DataParsingException, but the tables before it stay
  // stored.
  Net::ResponsePointer HandleData(const Tables& tables,
                                  const Net::INetworkRequest& request) override;

 private:
  Data::DataRoot& _dataRoot;
  const Hooks _hooks;
};

// Stores a table by its name. Returns false if the name is unknown. If the table is broken, the
// exception contains its name.
bool StoreTable(DataRoot& dataRoot, std::string_view name, std::span<const uint8_t> bytes);

}  // namespace Brannick::Data
