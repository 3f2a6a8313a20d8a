#pragma once

#include <algorithm>
#include <array>
#include <string_view>

#include "data/root/local_data_types.h"

// The locale codes of the game's languages.
namespace Brannick::Data {

struct LanguageCode {
  DeviceLanguage Language;
  std::string_view Code;
};
inline constexpr auto kLanguageCodes = std::to_array<LanguageCode>({
#define CODE(Name, Number, Code, Field) {DeviceLanguage::Name, Code},
    EACH_LANGUAGE(CODE)
#undef CODE
});

// Empty for a language that the game doesn't support.
constexpr std::string_view CodeOf(DeviceLanguage language) {
  const auto* const found = std::ranges::find(kLanguageCodes, language, &LanguageCode::Language);
  return found == kLanguageCodes.end() ? "" : found->Code;
}
constexpr DeviceLanguage LanguageOf(std::string_view code) {
  const auto* const found = std::ranges::find(kLanguageCodes, code, &LanguageCode::Code);
  return found == kLanguageCodes.end() ? DeviceLanguage::Unknown : found->Language;
}

}  // namespace Brannick::Data
