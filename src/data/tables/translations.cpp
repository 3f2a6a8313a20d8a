/*
 * Looks up a text's translation through one table of language codes and getters, which is built
 * from the language list, so a new language there needs no change here.
 */
#include "data/tables/translations.h"

#include <algorithm>
#include <array>

#include "data/tables/languages.h"

namespace Brannick::Tables {
namespace {

using Text = StaticClientStringEntity;

struct Translation {
  std::string_view Language;
  std::optional<std::string> (Text::*Get)() const;
};

constexpr auto kTranslations = std::to_array<Translation>({
#define TRANSLATION(Name, Number, Code, Field) {Code, &Text::Field},
    EACH_LANGUAGE(TRANSLATION)
#undef TRANSLATION
});

}  // namespace

std::optional<std::string> TextIn(const StaticClientStringEntity& text, std::string_view language) {
  const auto* const found = std::ranges::find(kTranslations, language, &Translation::Language);
  if (found == kTranslations.end()) return text.Value();
  std::optional<std::string> translation = (text.*found->Get)();
  // A translation that is present but empty counts as missing too, and gives `Value()`, just like
  // an unknown language code.
  return translation && !translation->empty() ? translation : text.Value();
}

bool IsTextOf(const StaticClientStringEntity& text, std::string_view shown) {
  return std::ranges::any_of(kTranslations, [&](const Translation& translation) {
    // A missing translation equals no text, not even an empty `shown`.
    return (text.*translation.Get)() == shown;
  });
}

}  // namespace Brannick::Tables
