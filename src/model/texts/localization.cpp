#include "model/texts/localization.h"

#include <vector>

#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "model/texts/client_strings.h"
#include "model/texts/language_manager.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

constexpr std::string_view kTestText = "###";

std::string TextOf(std::span<const Base::FormatArgument> args) {
  std::vector<std::string> texts;
  for (const Base::FormatArgument& each : args)
    texts.push_back(each.Text().value_or(""));
  return Base::Join(texts, ", ");
}

}  // namespace

Localization::Localization(ClientStringsCache& strings, Data::LocalDataManager& localData,
                           const LanguageManager& languageManager,
                           const PreloadedLocalizationTags* preloaded)
    : _cache(strings), _localDataManager(localData), _languageManager(languageManager) {
  if (!preloaded) return;
  for (const PreloadedLocalizationTag& each : preloaded->Tags)
    _preloadedCache.Set(each.Tag, each.Values);
}

std::optional<std::string> Localization::TryTranslate(std::string_view tag, bool logWhenNotFound) {
  Entry found = Find(tag, logWhenNotFound);
  if (!found.IsKnown) return std::nullopt;
  return std::move(found.Text).value_or("");
}

std::string Localization::Translate(std::string_view tag) {
  return TryTranslate(tag).value_or(std::string(tag));
}

std::string Localization::Translate(std::string_view tag,
                                    std::span<const Base::FormatArgument> args) {
  if (IsInTestMode()) return std::string(kTestText);
  const Entry found = Find(tag, true);
  if (!found.IsKnown) return std::string(tag);
  if (found.Text) {
    if (Base::FormatResult result = Base::TryFormat(*found.Text, args)) return result.text;
  }
  GLog::Warning("Could not format tag with provided parameters.",
                {"Tag: " + std::string(tag), "Parameters: " + TextOf(args)});
  return std::string(tag);
}

std::string Localization::Translate(uint32_t id, std::string_view defaultValue) {
  if (IsInTestMode()) return std::string(kTestText);
  if (id == 0 && defaultValue.empty()) return "";
  if (const auto string = _cache.GetOrDefault(id)) {
    return string->Get(_languageManager.Language()).value_or("");
  }
  if (defaultValue.data() && defaultValue.empty()) {
    GLog::Warning(Base::Format("There is no translation for client string id: {0}", id));
  }
  return std::string(defaultValue);
}

Localization::Entry Localization::Find(std::string_view tag, bool logWhenNotFound) {
  if (tag.empty()) {
    GLog::Warning("No translation tag set");
    return {};
  }
  if (IsInTestMode()) return {true, std::string(kTestText)};
  if (const auto string = _cache.GetOrDefault(tag)) {
    return {true, string->Get(_languageManager.Language())};
  }
  if (const PreloadedLocalizationValues* const values = _preloadedCache.Find(tag)) {
    return {true, values->Get(_languageManager.Language())};
  }
  if (logWhenNotFound) GLog::Warning("There is no translation for tag: " + std::string(tag));
  return {};
}

bool Localization::IsInTestMode() const {
  return _localDataManager.LocalizationTestMode().Get();
}

std::string TranslatedText(const Data::DataRoot& dataRoot, uint32_t textId,
                           const std::optional<std::string>& plain) {
  if (textId == 0 || !dataRoot.Localization()) return plain.value_or("");
  return dataRoot.Localization()->Translate(textId, plain ? *plain : std::string_view());
}

}  // namespace Brannick::Model
