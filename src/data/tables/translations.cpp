#include "data/tables/translations.h"

#include <algorithm>
#include <array>

namespace Brannick::Tables {
namespace {

using Text = StaticClientStringEntity;

struct Translation {
  std::string_view Language;
  std::optional<std::string> (Text::*Get)() const;
};

constexpr std::array kTranslations{
    Translation{"de", &Text::ValueDE}, Translation{"fr", &Text::ValueFR},
    Translation{"es", &Text::ValueES}, Translation{"it", &Text::ValueIT},
    Translation{"pt", &Text::ValuePT}, Translation{"pl", &Text::ValuePL},
    Translation{"ru", &Text::ValueRU}, Translation{"ja", &Text::ValueJP}};

}  // namespace

std::optional<std::string> TextIn(const StaticClientStringEntity& text, std::string_view language) {
  const auto* const found = std::ranges::find(kTranslations, language, &Translation::Language);
  if (found == kTranslations.end()) return text.Value();
  std::optional<std::string> translation = (text.*found->Get)();
  return translation && !translation->empty() ? translation : text.Value();
}

bool IsTextOf(const StaticClientStringEntity& text, std::string_view shown) {
  return text.Value() == shown ||
         std::ranges::any_of(kTranslations, [&](const Translation& translation) {
           return (text.*translation.Get)() == shown;
         });
}

}  // namespace Brannick::Tables
