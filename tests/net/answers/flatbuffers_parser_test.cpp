#include "net/answers/flatbuffers_parser.h"

#include <gmock/gmock.h>

#include "data/tables/binding.h"
#include "net/requests/diagnostic_requests.h"

namespace Brannick::Net {
namespace {

struct Handler : IFlatbuffersDataHandler {
  explicit Handler(std::string& seen) : Seen(seen) {}
  ResponsePointer HandleData(const Tables& tables, const INetworkRequest&) override {
    Seen = "ok ";
    for (const DataOffset& each : tables.Offsets) {
      const auto bytes = tables.Payload.subspan(each.Offset, each.Length);
      Seen += each.ObjectName + "=" + std::string(bytes.begin(), bytes.end()) + ";";
    }
    return std::make_shared<EmptyResponse>();
  }
  std::string& Seen;
};

// Returns what the handler received, or the error message from the body, or the parser's error.
std::string Read(std::string_view body) {
  std::string seen;
  const DataReceiver receiver(std::make_unique<FlatbuffersParser>(std::make_unique<Handler>(seen)));
  try {
    const ResponsePointer response =
        receiver.DataReceived({body.begin(), body.end()}, NetworkMonitorFastSamplesRequest("{}"));
    if (const auto error = std::dynamic_pointer_cast<NetworkErrorResponse>(response)) {
      return "text " + error->Message;
    }
    return seen;
  } catch (const Tables::DataParsingException& error) {
    try {
      std::rethrow_if_nested(error);
    } catch (const std::exception& inner) {
      return inner.what();
    }
    return error.what();
  }
}

TEST(FlatbuffersParser, ReadsTablesAndReportsErrors) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"FB\n0\n", "ok "},
      {"FB\n0\n\n", "ok "},
      {"FB\n 5\r\nB:3,A:0\naaabb", "ok A=aaa;B=bb;"},
      {"", "text Error data is empty"},
      {"FB\r0\n", "text FB\r0\n"},
      {"Closed for \xFFtoday", "text Closed for \uFFFDtoday"},
      {"Вернёмся", "text Вернёмся"},
      {"\x01noise", "text \x01noise"},
      {"FB\n5", "Could not find data delimiter for data length info string"},
      {"FB\nfive\n\n", "Data length is not a 'uint'. Data length string: 'five'"},
      {"FB\n5\nA:0", "Could not parse data offsets: end data delimiter not found. Start offset: 5"},
      {"FB\n1\nA:0,\na", "Could not parse data info pair. Found pair: ''."},
      {"FB\n1\nA:0:1\na", "Could not parse data info pair. Found pair: 'A:0:1'."},
      {"FB\n1\nA:x\na", "Could not parse data info pair length component to uint. String: 'x'"},
      {"FB\n10\nA:0\n123456789",
       "Expected and actual binary data length mismatch. Expected: 10 Actual: 9"},
      {"FB\n10\nA:0,B:9\n12345",
       "Expected and actual binary data length mismatch. Expected: 10 Actual: 5"},
      {"FB\n1\nA:4294967295\na", "The table A lies outside the answer"},
  };
  for (const auto& [body, result] : cases)
    EXPECT_EQ(Read(body), result);
}

}  // namespace
}  // namespace Brannick::Net
