#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "base/format.h"
#include "base/ordered_map.h"
#include "framework/core/kernel/localization.h"
#include "model/texts/preloaded_localization_tags.h"

namespace Brannick::Data {
class DataRoot;
class LocalDataManager;
}  // namespace Brannick::Data

namespace Brannick::Model {

class ClientStringsCache;
class LanguageManager;

// Provides all texts that the player reads, in his language. A text has a tag, such as "T_AGO", or
// a number, which the rows of tables use. Developers can replace all texts by "###".
class Localization final : public Ostrel::Core::ILocalization {
 public:
  // `preloaded` may be null.
  Localization(ClientStringsCache& strings, Data::LocalDataManager& localData,
               const LanguageManager& languageManager, const PreloadedLocalizationTags* preloaded);

  // Returns nullopt if the tag is unknown.
  std::optional<std::string> TryTranslate(std::string_view tag, bool logWhenNotFound = true);
  // Returns the tag itself if it is unknown or its text doesn't fit the arguments.
  std::string Translate(std::string_view tag);
  std::string Translate(std::string_view tag, std::span<const Base::FormatArgument> args) override;
  std::string Translate(std::string_view tag, std::initializer_list<Base::FormatArgument> args) {
    return Translate(tag, std::span(args.begin(), args.size()));
  }

  std::string Translate(uint32_t id) { return Translate(id, ""); }
  // Returns `defaultValue` if the text is missing. Logs a warning if `defaultValue` is "", but not
  // if it is a default-constructed string_view.
  std::string Translate(uint32_t id, std::string_view defaultValue) override;

 private:
  struct Entry {
    bool IsKnown = false;
    std::optional<std::string> Text;  // may be missing even if the tag is known
  };
  Entry Find(std::string_view tag, bool logWhenNotFound);
  bool IsInTestMode() const;

  ClientStringsCache& _cache;
  Data::LocalDataManager& _localDataManager;
  const LanguageManager& _languageManager;
  Base::OrderedMap<std::string, PreloadedLocalizationValues> _preloadedCache;
};

// Returns the translation of a text in a table's row, or `plain` if there is none.
std::string TranslatedText(const Data::DataRoot& dataRoot, uint32_t textId,
                           const std::optional<std::string>& plain);

}  // namespace Brannick::Model
