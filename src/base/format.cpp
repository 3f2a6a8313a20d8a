#include "base/format.h"

#include <cstdlib>

#include "base/text.h"

namespace Base {

namespace {

void Append(std::string& text, std::string_view value, int width) {
  const std::size_t wanted = static_cast<std::size_t>(std::abs(width));
  const std::size_t length = wanted == 0 ? 0 : CodePointCount(value);
  const std::string blanks(wanted > length ? wanted - length : 0, ' ');
  if (width > 0) text += blanks;
  text += value;
  if (width < 0) text += blanks;
}

}  // namespace

std::optional<std::string> FormatArgument::Text(std::string_view format) const {
  if (const auto* text = std::get_if<std::string>(&_value)) return *text;
  return FormatNumber(std::get<Number>(_value), format);
}

FormatResult TryFormat(std::string_view format, std::span<const FormatArgument> arguments) {
  const auto failure = [format](std::string_view rest, std::string reason) {
    const std::size_t position = format.size() - rest.size();
    return FormatResult{{}, std::move(reason) + " before character " + std::to_string(position)};
  };
  FormatResult result;
  Detail::FormatPiece piece;
  for (std::string_view rest = format; !rest.empty();) {
    if (!Detail::TakeFormatPiece(rest, piece)) return failure(rest, "Invalid placeholder");
    if (!piece.isPlaceholder) {
      result.text += piece.text;
      continue;
    }
    if (piece.index >= arguments.size()) {
      return failure(rest, "No argument " + std::to_string(piece.index));
    }
    const std::optional<std::string> value = arguments[piece.index].Text(piece.text);
    if (!value) return failure(rest, "Invalid number format");
    Append(result.text, *value, piece.width);
  }
  return result;
}

}  // namespace Base
