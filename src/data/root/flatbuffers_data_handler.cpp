/*
 * Stores the tables of one answer and lists them for the response. HandleData cuts each table out
 * of the shared payload, lets the IsExpected hook reject it, and passes it to StoreTable, which
 * adds the table's name to any error. The AfterDataUpdated hook sees the batch only when the whole
 * loop has succeeded.
 */
#include "data/root/flatbuffers_data_handler.h"

#include <exception>

#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/binding.h"
#include "net/transport/request_debugger.h"
#include "services/log/glog.h"

namespace Brannick::Data {

Net::ResponsePointer FlatbuffersDataHandler::HandleData(const Tables& tables,
                                                        const Net::INetworkRequest& request) {
  Batch batch;
  batch.reserve(tables.Offsets.size());
  const auto debugger = Net::NetworkCommunicatorDebugger::Current();  // null in builds for players
  for (const Net::DataOffset& each : tables.Offsets) {
    const auto bytes = tables.Payload.subspan(each.Offset, each.Length);
    // Copies the bytes, so that the batch doesn't depend on the payload's lifetime.
    DataUpdatedNotification table{each.ObjectName, {bytes.begin(), bytes.end()}, false};
    if (_hooks.IsExpected && !_hooks.IsExpected(table, request)) continue;
    const bool isKnown = StoreTable(_dataRoot, table.Name, table.Buffer);
    if (debugger) {
      debugger->OnDataReceived(request, table.Name, isKnown);
      if (!isKnown) GLog::Info("Unknown data: " + table.Name);
    }
    batch.push_back(std::move(table));
  }
  // Has to run before the next line, which moves the batch into the response.
  if (_hooks.AfterDataUpdated) _hooks.AfterDataUpdated(batch, request);
  return std::make_shared<FlatBuffersNetworkResponse>(std::move(batch), request.AnswerTable());
}

bool StoreTable(DataRoot& dataRoot, std::string_view name, std::span<const uint8_t> bytes) {
  try {
    return dataRoot.Store(name, bytes);
  } catch (const std::exception&) {
    // Keeps the original exception nested inside the new one, so its cause isn't lost.
    std::throw_with_nested(Tables::DataParsingException(
        Base::Format("Error while trying to update field data. Data type name: '{0}'", name)));
  }
}

}  // namespace Brannick::Data
