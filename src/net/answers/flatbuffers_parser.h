#pragma once

#include <cstdint>
#include <string>

#include "net/answers/data_receiver.h"

namespace Brannick::Net {

// One table within an answer.
struct DataOffset {
  std::string ObjectName;
  uint32_t Offset = 0;  // from the first byte of all tables
  uint32_t Length = 0;
};

// Keeps the tables of an answer.
class IFlatbuffersDataHandler {
 public:
  struct Tables {
    std::span<const uint8_t> Payload;
    std::vector<DataOffset> Offsets;  // in the order in which they lie
  };

  virtual ~IFlatbuffersDataHandler() = default;
  virtual ResponsePointer HandleData(const Tables& tables, const INetworkRequest& request) = 0;
};

// Reads the frame of the game server's answers: the letters "FB", the length of the tables, their
// names and places ("WorldState:0,PlayerHeroRef:40"), each on a line of its own, and then the
// tables back to back. Whatever begins otherwise is a text; a broken frame raises a
// DataParsingException.
class FlatbuffersParser final : public IDataParser {
 public:
  explicit FlatbuffersParser(std::unique_ptr<IFlatbuffersDataHandler> dataHandler)
      : _dataHandler(std::move(dataHandler)) {}
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) override;

  // By its first letters.
  static bool IsFrame(std::string_view body) { return body.starts_with("FB\n"); }

 private:
  const std::unique_ptr<IFlatbuffersDataHandler> _dataHandler;
};

}  // namespace Brannick::Net
