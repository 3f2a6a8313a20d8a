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
    // Whether a table is what the request asked for; others are left out.
    Base::Callback<bool(const DataUpdatedNotification&, const Net::INetworkRequest&)> IsExpected;
    // Once all tables of an answer are there, before the request's own callback.
    Base::Callback<void(const Batch&, const Net::INetworkRequest&)> AfterDataUpdated;
  };

  FlatbuffersDataHandler(Data::DataRoot& dataRoot, Hooks hooks)
      : _dataRoot(dataRoot), _hooks(std::move(hooks)) {}

  // Names that the data root doesn't know are listed in the answer all the same. A table that is
  // broken raises a DataParsingException; those before it stay.
  Net::ResponsePointer HandleData(const Tables& tables,
                                  const Net::INetworkRequest& request) override;

 private:
  Data::DataRoot& _dataRoot;
  const Hooks _hooks;
};

// Stores one table by its name; false when there is none of that name. Says which one is broken.
bool StoreTable(DataRoot& dataRoot, std::string_view name, std::span<const uint8_t> bytes);

}  // namespace Brannick::Data
