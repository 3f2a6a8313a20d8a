/*
 * Decodes, checks, cuts, splits and joins UTF-8 text, and leaves letter case and the order of
 * names to ICU. TakeCodePoint is the decoder behind the validity functions and the slow path of
 * Trim, while CodePointCount and Part only tell continuation bytes from the rest. ChangeCase and
 * CompareNames each open an ICU object on first use and keep it in a static.
 */
#include "base/text.h"

#include <unicode/ucasemap.h>
#include <unicode/ucol.h>
#include <unicode/ustring.h>

#include <algorithm>
#include <cstring>
#include <limits>
#include <memory>
#include <stdexcept>

namespace Base {

namespace {

struct Closer {
  void operator()(UCaseMap* map) const { ucasemap_close(map); }
  void operator()(UCollator* collator) const { ucol_close(collator); }
};

void Require(UErrorCode error, const char* what) {
  if (U_FAILURE(error)) throw std::runtime_error(std::string(what) + u_errorName(error));
}

std::int32_t LengthOf(std::string_view text) {
  // ChangeCase also checks its output buffer here, so a result that grows past this limit throws
  // too.
  if (text.size() > std::numeric_limits<std::int32_t>::max() / 4) {
    throw std::length_error("The text is too long");
  }
  return static_cast<std::int32_t>(text.size());
}

using MapCase = decltype(ucasemap_utf8ToLower);

std::string ChangeCase(std::string_view text, MapCase* change) {
  // If opening throws, the static stays uninitialised and the next call tries again.
  static const std::unique_ptr<UCaseMap, Closer> map = [] {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<UCaseMap, Closer> opened(ucasemap_open("", 0, &error));
    Require(error, "Letter case: ");
    return opened;
  }();
  const std::int32_t length = LengthOf(text);
  std::string changed(text.size(), '\0');
  // The first round assumes that the size stays the same. If the result is longer, ICU returns the
  // size it needs, and the next round has that much room. For example, "ŉ" takes 2 bytes and its
  // upper case 3.
  while (true) {
    UErrorCode error = U_ZERO_ERROR;
    const std::int32_t size =
        change(map.get(), changed.data(), LengthOf(changed), text.data(), length, &error);
    const bool fits = size <= LengthOf(changed);
    changed.resize(size);
    // The error is checked only now, because a buffer that is too short also counts as a failure
    // in ICU.
    if (fits) {
      Require(error, "Letter case: ");
      return changed;
    }
  }
}

bool IsSpace(char32_t c) {
  return c == ' ' || (c >= '\t' && c <= '\r') || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
         c == 0x3000;
}

bool IsContinuation(char c) {
  return (c & 0xC0) == 0x80;
}

bool IsAscii(char c) {
  return (c & 0x80) == 0;
}

// Skips ASCII text eight bytes at a time, since most texts are plain ASCII. A few ASCII characters
// may remain.
void SkipAscii(std::string_view& text) {
  std::uint64_t eight;
  while (text.size() >= sizeof(eight)) {
    std::memcpy(&eight, text.data(), sizeof(eight));
    // The mask picks the top bit of each byte, which is set in every byte of a multi-byte
    // sequence. Only ASCII has been skipped, so the text still begins at a code point.
    if (eight & 0x8080808080808080) return;
    text.remove_prefix(sizeof(eight));
  }
}

}  // namespace

char32_t TakeCodePoint(std::string_view& text, bool* valid) {
  const auto lead = static_cast<unsigned char>(text[0]);
  // The range of the second byte excludes overlong forms, surrogates and values above the last code
  // point.
  unsigned lowest = 0x80;
  unsigned highest = 0xBF;
  std::size_t length = 1;
  char32_t codePoint = lead;
  if (lead >= 0xC2 && lead <= 0xDF) {
    length = 2;
    codePoint = lead & 0x1F;
  } else if (lead >= 0xE0 && lead <= 0xEF) {
    length = 3;
    codePoint = lead & 0x0F;
    if (lead == 0xE0) lowest = 0xA0;
    if (lead == 0xED) highest = 0x9F;
  } else if (lead >= 0xF0 && lead <= 0xF4) {
    length = 4;
    codePoint = lead & 0x07;
    if (lead == 0xF0) lowest = 0x90;
    if (lead == 0xF4) highest = 0x8F;
  }
  std::size_t taken = 1;
  // For E2 82 AC the lead leaves 0x2, the second byte makes it 0x82 and the third 0x20AC, the euro
  // sign.
  while (taken < length && taken < text.size()) {
    const auto next = static_cast<unsigned char>(text[taken]);
    // The byte that doesn't fit stays in the text, since it may begin the next code point. E2 82
    // 41 gives one replacement character and then "A".
    if (next < lowest || next > highest) break;
    codePoint = codePoint << 6 | (next & 0x3F);
    // Only the second byte can have a narrower range.
    lowest = 0x80;
    highest = 0xBF;
    ++taken;
  }
  text.remove_prefix(taken);
  // A stray continuation byte or an impossible lead such as 0xFF still has length 1, so the lead
  // itself must be checked.
  if (taken == length && (length > 1 || lead < 0x80)) return codePoint;
  if (valid) *valid = false;
  return kReplacementCharacter;
}

void AppendCodePoint(std::string& text, char32_t codePoint) {
  if (codePoint > 0x10FFFF || (codePoint >= 0xD800 && codePoint <= 0xDFFF)) {
    codePoint = kReplacementCharacter;
  }
  const auto append = [&text](char32_t byte) { text += static_cast<char>(byte); };
  if (codePoint < 0x80) {
    append(codePoint);
  } else if (codePoint < 0x800) {
    append(0xC0 | codePoint >> 6);
    append(0x80 | (codePoint & 0x3F));
  } else if (codePoint < 0x10000) {
    append(0xE0 | codePoint >> 12);
    append(0x80 | (codePoint >> 6 & 0x3F));
    append(0x80 | (codePoint & 0x3F));
  } else {
    append(0xF0 | codePoint >> 18);
    append(0x80 | (codePoint >> 12 & 0x3F));
    append(0x80 | (codePoint >> 6 & 0x3F));
    append(0x80 | (codePoint & 0x3F));
  }
}

bool IsValidUtf8(std::string_view text) {
  bool valid = true;
  for (SkipAscii(text); valid && !text.empty(); SkipAscii(text))
    TakeCodePoint(text, &valid);
  return valid;
}

std::string ReplaceInvalidUtf8(std::string_view text, std::string_view replacement) {
  std::string result;
  result.reserve(text.size());
  while (!text.empty()) {
    // The sizes before and after show how many bytes were taken, so valid ones are copied as they
    // are.
    const std::string_view before = text;
    bool valid = true;
    TakeCodePoint(text, &valid);
    result += valid ? before.substr(0, before.size() - text.size()) : replacement;
  }
  return result;
}

std::size_t CodePointCount(std::string_view text) {
  return text.size() - std::ranges::count_if(text, IsContinuation);
}

std::string_view Part(std::string_view text, std::size_t first, std::size_t count) {
  // Returns the byte offset of the code point with this index, or the size if there are fewer. In
  // "éa", index 1 passes both bytes of "é" and gives 2.
  const auto skip = [](std::string_view from, std::size_t codePoints) {
    std::size_t at = 0;
    for (; at < from.size(); ++at) {
      if (!IsContinuation(from[at]) && codePoints-- == 0) break;
    }
    return at;
  };
  text.remove_prefix(skip(text, first));
  return text.substr(0, skip(text, count));
}

std::string_view Trim(std::string_view text) {
  const auto isPlainSpace = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
  while (!text.empty() && isPlainSpace(text.front()))
    text.remove_prefix(1);
  while (!text.empty() && isPlainSpace(text.back()))
    text.remove_suffix(1);
  // A wider space such as U+3000 begins and ends with non-ASCII bytes, so there is nothing more to
  // trim here.
  if (text.empty() || (IsAscii(text.front()) && IsAscii(text.back()))) return text;
  std::string_view rest = text;
  while (!rest.empty() && IsSpace(TakeCodePoint(rest)))
    text = rest;
  // The decoder only goes forward, so this walks to the end and remembers where the last code
  // point that isn't a space stops. It stays 0 if none is left.
  std::size_t end = 0;
  for (rest = text; !rest.empty();) {
    if (!IsSpace(TakeCodePoint(rest))) end = text.size() - rest.size();
  }
  return text.substr(0, end);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> parts;
  // An empty separator would be found at 0 again and again, so it gives the whole text as the only
  // part.
  std::size_t end = separator.empty() ? text.npos : text.find(separator);
  while (end != text.npos) {
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
    end = text.find(separator);
  }
  parts.push_back(text);
  return parts;
}

std::string Join(std::span<const std::string> parts, std::string_view separator) {
  std::string text;
  for (const std::string& part : parts) {
    // Compares addresses, so an empty first part or a repeated text can't confuse the separators.
    if (&part != parts.data()) text += separator;
    text += part;
  }
  return text;
}

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
  std::string result;
  for (const std::string_view part : Split(text, what)) {
    // The parts are views into `text`, and each one after the first begins at least a separator
    // further on.
    if (part.data() != text.data()) result += with;
    result += part;
  }
  return result;
}

std::string ToUpper(std::string_view text) {
  return ChangeCase(text, ucasemap_utf8ToUpper);
}
std::string ToLower(std::string_view text) {
  return ChangeCase(text, ucasemap_utf8ToLower);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  // Folding also matches letters that lower case keeps apart, such as "ß" and "ss".
  return a == b || ChangeCase(a, ucasemap_utf8FoldCase) == ChangeCase(b, ucasemap_utf8FoldCase);
}

int CompareNames(std::string_view a, std::string_view b) {
  static const std::unique_ptr<UCollator, Closer> collator = [] {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<UCollator, Closer> opened(ucol_open("", &error));
    Require(error, "Order of names: ");
    return opened;
  }();
  UErrorCode error = U_ZERO_ERROR;
  const UCollationResult result =
      ucol_strcollUTF8(collator.get(), a.data(), LengthOf(a), b.data(), LengthOf(b), &error);
  Require(error, "Order of names: ");
  return result;
}

}  // namespace Base
