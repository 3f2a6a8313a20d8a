#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// String functions. All strings are UTF-8, and lengths are numbers of code points.
namespace Base {

inline constexpr char32_t kReplacementCharacter = 0xFFFD;

// Removes the first code point from a text that isn't empty, and returns it. An invalid sequence is
// removed as a whole and returned as the replacement character, and `valid` is set to false.
char32_t TakeCodePoint(std::string_view& text, bool* valid = nullptr);

// Appends the replacement character if `codePoint` is invalid.
void AppendCodePoint(std::string& text, char32_t codePoint);

bool IsValidUtf8(std::string_view text);

// Replaces every invalid sequence.
std::string ReplaceInvalidUtf8(std::string_view text, std::string_view replacement = "\uFFFD");

std::size_t CodePointCount(std::string_view text);

// Returns `count` code points, or fewer at the end of the text. `first` is the index of a code
// point.
std::string_view Part(std::string_view text, std::size_t first,
                      std::size_t count = std::string_view::npos);

// Removes the white space at both ends.
std::string_view Trim(std::string_view text);

// Returns the parts between the separators, including empty ones. A text without a separator is the
// only part.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);

std::string Join(std::span<const std::string> parts, std::string_view separator);

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

// Upper and lower case by the rules of Unicode, the same in every language.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);

// Compares names in alphabetical order: case and accents only matter if the letters are the same.
// Returns a negative number if the first name comes first, and 0 if the names count as the same.
int CompareNames(std::string_view a, std::string_view b);

}  // namespace Base
