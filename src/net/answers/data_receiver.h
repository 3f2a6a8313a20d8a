#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "net/contract/network_request.h"
#include "net/contract/network_response.h"

namespace Brannick::Net {

using AnswerBody = std::vector<uint8_t>;
using ResponsePointer = std::shared_ptr<INetworkResponse>;

// An error message that came instead of an answer.
struct NetworkErrorResponse final : INetworkResponse {
  explicit NetworkErrorResponse(std::string message) : Message(std::move(message)) {}
  std::string Message;
};

// Turns the body of an answer into a response. For the main thread only.
class IDataParser {
 public:
  virtual ~IDataParser() = default;
  // Returns null if the body isn't in the format that this parser reads. May move `data` into the
  // response.
  virtual ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) = 0;
};

struct BytesParser final : IDataParser {
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) override;
};
struct EmptyParser final : IDataParser {
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) override;
};
struct JsonParser final : IDataParser {
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) override;
};

// Returns the body as text. Invalid UTF-8 becomes replacement characters.
std::string ErrorText(std::span<const uint8_t> data);

// Turns the body of each answer into a response, using the given parser. If the parser doesn't
// recognise the body, the response is a NetworkErrorResponse.
class DataReceiver {
 public:
  explicit DataReceiver(std::unique_ptr<IDataParser> mainParser)
      : _mainParser(std::move(mainParser)) {}

  // Raises a DataParsingException for a body that is broken.
  ResponsePointer DataReceived(AnswerBody data, const INetworkRequest& sourceRequest) const;

 private:
  const std::unique_ptr<IDataParser> _mainParser;
};

}  // namespace Brannick::Net
