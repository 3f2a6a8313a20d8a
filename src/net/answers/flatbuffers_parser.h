#pragma once

#include <cstdint>
#include <string>

#include "net/answers/data_receiver.h"

namespace Brannick::Net {

// The position of one table in an answer.
struct DataOffset {
  std::string ObjectName;
  uint32_t Offset = 0;  // from the beginning of the first table
  uint32_t Length = 0;
};

// Receives the tables of an answer and makes the response.
class IFlatbuffersDataHandler {
 public:
  struct Tables {
    std::span<const uint8_t> Payload;
    std::vector<DataOffset> Offsets;  // sorted by offset
  };

  virtual ~IFlatbuffersDataHandler() = default;
  virtual ResponsePointer HandleData(const Tables& tables, const INetworkRequest& request) = 0;
};

// Parses the answers of the game server. They consist of three lines and then the tables, back to
// back:
//
//   FB
//   1234                             the length of all tables together
//   WorldState:0,PlayerHeroRef:40    the name and offset of each table
//
// TryParse returns null if the body begins otherwise. If the body is broken, it raises a
// DataParsingException.
class FlatbuffersParser final : public IDataParser {
 public:
  explicit FlatbuffersParser(std::unique_ptr<IFlatbuffersDataHandler> dataHandler)
      : _dataHandler(std::move(dataHandler)) {}
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& sourceRequest) override;

  // Whether the body begins like an answer with tables.
  static bool IsFrame(std::string_view body) { return body.starts_with("FB\n"); }

 private:
  const std::unique_ptr<IFlatbuffersDataHandler> _dataHandler;
};

}  // namespace Brannick::Net
