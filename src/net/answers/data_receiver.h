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

// What the server says instead of an answer.
struct NetworkErrorResponse final : INetworkResponse {
  explicit NetworkErrorResponse(std::string message) : Message(std::move(message)) {}
  std::string Message;
};

// Makes an answer of a body. For the main thread.
class IDataParser {
 public:
  virtual ~IDataParser() = default;
  // Null when it is no answer of this kind. The body may be taken.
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

// The text of an error answer; whatever is no text in it reads as replacement characters.
std::string ErrorText(std::span<const uint8_t> data);

// The last step of every exchange: what the stack's own parser refuses is an error text.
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
