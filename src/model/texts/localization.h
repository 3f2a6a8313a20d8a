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

// Every text that the player reads, in his language: by a tag such as "T_AGO", or by the number
// that a row of a table names. A developer can have "###" in place of them all.
class Localization final : public Ostrel::Core::ILocalization {
 public:
  // The preloaded texts may be null.
  Localization(ClientStringsCache& strings, Data::LocalDataManager& localData,
               const LanguageManager& languageManager, const PreloadedLocalizationTags* preloaded);

  // Nothing when there is no text of that tag.
  std::optional<std::string> TryTranslate(std::string_view tag, bool logWhenNotFound = true);
  // The tag itself where there is no text, or none that fits the arguments.
  std::string Translate(std::string_view tag);
  std::string Translate(std::string_view tag, std::span<const Base::FormatArgument> args) override;
  std::string Translate(std::string_view tag, std::initializer_list<Base::FormatArgument> args) {
    return Translate(tag, std::span(args.begin(), args.size()));
  }

  std::string Translate(uint32_t id) { return Translate(id, ""); }
  // A missing text is worth a warning when its default is the empty text, but not when there is no
  // default at all: a view without data.
  std::string Translate(uint32_t id, std::string_view defaultValue) override;

 private:
  struct Entry {
    bool IsKnown = false;
    std::optional<std::string> Text;  // a known one may have none
  };
  Entry Find(std::string_view tag, bool logWhenNotFound);
  bool IsInTestMode() const;

  ClientStringsCache& _cache;
  Data::LocalDataManager& _localDataManager;
  const LanguageManager& _languageManager;
  Base::OrderedMap<std::string, PreloadedLocalizationValues> _preloadedCache;
};

// A text of a table's row: its translation, or the plain one without translation or localisation.
std::string TranslatedText(const Data::DataRoot& dataRoot, uint32_t textId,
                           const std::optional<std::string>& plain);

}  // namespace Brannick::Model
