#include "net/answers/data_receiver.h"

#include "base/text.h"
#include "data/tables/binding.h"

namespace Brannick::Net {

ResponsePointer BytesParser::TryParse(AnswerBody& data, const INetworkRequest& /*sourceRequest*/) {
  auto response = std::make_shared<BytesResponse>();
  response->Data = std::move(data);
  return response;
}

ResponsePointer EmptyParser::TryParse(AnswerBody& /*data*/,
                                      const INetworkRequest& /*sourceRequest*/) {
  return std::make_shared<EmptyResponse>();
}

ResponsePointer JsonParser::TryParse(AnswerBody& data, const INetworkRequest& /*sourceRequest*/) {
  auto response = std::make_shared<JsonResponse>();
  for (const uint8_t letter : data)
    response->Message += letter < 0x80 ? static_cast<char>(letter) : '?';
  return response;
}

std::string ErrorText(std::span<const uint8_t> data) {
  return Base::ReplaceInvalidUtf8({reinterpret_cast<const char*>(data.data()), data.size()});
}

ResponsePointer DataReceiver::DataReceived(AnswerBody data,
                                           const INetworkRequest& sourceRequest) const {
  try {
    if (ResponsePointer response = _mainParser->TryParse(data, sourceRequest)) return response;
  } catch (...) {
    std::throw_with_nested(
        Tables::DataParsingException("Exception while parsing data using main parser"));
  }
  return std::make_shared<NetworkErrorResponse>(data.empty() ? "Error data is empty"
                                                             : ErrorText(data));
}

}  // namespace Brannick::Net
