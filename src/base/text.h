#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Helpers for texts. All texts are UTF-8; their length counts code points.
namespace Base {

inline constexpr char32_t kReplacementCharacter = 0xFFFD;

// Takes the first code point off a text that isn't empty. An invalid sequence is taken as a whole
// and read as the replacement character; `valid` then turns false.
char32_t TakeCodePoint(std::string_view& text, bool* valid = nullptr);

// What is no code point is written as the replacement character.
void AppendCodePoint(std::string& text, char32_t code_point);

bool IsValidUtf8(std::string_view text);

// The text with every invalid sequence replaced.
std::string ReplaceInvalidUtf8(std::string_view text, std::string_view replacement = "\uFFFD");

std::size_t CodePointCount(std::string_view text);

// The part of the text from a place on, never cut inside a code point.
std::string_view Part(std::string_view text, std::size_t first,
                      std::size_t count = std::string_view::npos);

// Without the white space at both ends.
std::string_view Trim(std::string_view text);

// The parts between the separators, also empty ones; a text without separator is its only part.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);

std::string Join(std::span<const std::string> parts, std::string_view separator);

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

// Upper and lower case by the rules of Unicode, the same in every language.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);

// The order in which people look for names: letters before case and accents, whatever their codes.
// Negative when the first text comes before the second, 0 when they count as the same.
int CompareNames(std::string_view a, std::string_view b);

}  // namespace Base
