#include "net/answers/flatbuffers_parser.h"

#include <algorithm>
#include <optional>

#include "base/format.h"
#include "base/number_text.h"
#include "base/sort.h"
#include "base/text.h"
#include "data/tables/binding.h"

namespace Brannick::Net {
namespace {

constexpr size_t kMagicSize = 3;

[[noreturn]] void Refuse(const std::string& message) {
  throw Tables::DataParsingException(message);
}

// Replaces every byte that isn't ASCII by a question mark.
std::string Ascii(std::string_view text) {
  std::string read(text);
  std::ranges::replace_if(
      read, [](char letter) { return static_cast<uint8_t>(letter) >= 0x80; }, '?');
  return read;
}

DataOffset ParseOffset(std::string_view entry) {
  const size_t colon = entry.find(':');
  if (colon == std::string_view::npos || entry.find(':', colon + 1) != std::string_view::npos) {
    Refuse("Could not parse data info pair. Found pair: '" + Ascii(entry) + "'.");
  }
  const std::string_view offset = entry.substr(colon + 1);
  const std::optional<uint32_t> number = Base::ParseWhole<uint32_t>(offset);
  if (!number) {
    Refuse("Could not parse data info pair length component to uint. String: '" + Ascii(offset) +
           "'");
  }
  return {Ascii(entry.substr(0, colon)), *number, 0};
}

std::vector<DataOffset> ParseOffsets(std::string_view line) {
  std::vector<DataOffset> offsets;
  if (line.empty()) return offsets;
  for (const std::string_view entry : Base::Split(line, ","))
    offsets.push_back(ParseOffset(entry));
  Base::StableSort(offsets, [](const auto& a, const auto& b) { return a.Offset < b.Offset; });
  return offsets;
}

// Each table ends where the next one begins.
void FindLengths(std::vector<DataOffset>& offsets, size_t payloadSize) {
  size_t end = payloadSize;
  for (auto each = offsets.rbegin(); each != offsets.rend(); ++each) {
    if (each->Offset > end) Refuse("The table " + each->ObjectName + " lies outside the answer");
    each->Length = static_cast<uint32_t>(end - each->Offset);
    end = each->Offset;
  }
}

}  // namespace

ResponsePointer FlatbuffersParser::TryParse(AnswerBody& data,
                                            const INetworkRequest& sourceRequest) {
  const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
  if (!IsFrame(text)) return nullptr;

  const size_t lengthEnd = text.find('\n', kMagicSize);
  if (lengthEnd == text.npos) {
    Refuse("Could not find data delimiter for data length info string");
  }
  const std::string_view length = text.substr(kMagicSize, lengthEnd - kMagicSize);
  const std::optional<uint32_t> declared = Base::ParseWhole<uint32_t>(length);
  if (!declared) {
    Refuse("Data length is not a 'uint'. Data length string: '" + Ascii(length) + "'");
  }
  const size_t lineStart = lengthEnd + 1;
  if (*declared == 0 && lineStart == text.size())
    return _dataHandler->HandleData({}, sourceRequest);

  const size_t lineEnd = text.find('\n', lineStart);
  if (lineEnd == text.npos) {
    Refuse(
        Base::Format("Could not parse data offsets: end data delimiter not found. Start offset: "
                     "{0}",
                     lineStart));
  }
  const std::span<const uint8_t> payload = std::span<const uint8_t>(data).subspan(lineEnd + 1);
  IFlatbuffersDataHandler::Tables tables{payload,
                                         ParseOffsets(text.substr(lineStart, lineEnd - lineStart))};
  if (payload.size() != *declared) {
    Refuse(
        Base::Format("Expected and actual binary data length mismatch. Expected: {0} Actual: {1}",
                     *declared, payload.size()));
  }
  FindLengths(tables.Offsets, payload.size());
  return _dataHandler->HandleData(tables, sourceRequest);
}

}  // namespace Brannick::Net
