/*
 * Looks up texts by tag or id in the language given to the constructor. Only the lookup by tag
 * fills in placeholders.
 */
#include "server/texts.h"

#include "data/tables/translations.h"

namespace Brannick::Server {

std::string Texts::Get(const std::string& tag, std::span<const Base::FormatArgument> values) const {
  const auto text = _data.FindText(tag);
  if (!text) return tag;
  // A known tag without a text gives an empty string, not the tag.
  const std::string format = Tables::TextIn(*text, _language).value_or("");
  return Base::TryFormat(format, values).text;
}

std::string Texts::Get(std::uint32_t id) const {
  const auto text = FindById(_data.Get<Tables::StaticClientStrings>(), id);
  return text ? Tables::TextIn(*text, _language).value_or("") : "";
}

}  // namespace Brannick::Server
