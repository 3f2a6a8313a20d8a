#include "model/texts/pre_download_localization_helper.h"

#include <algorithm>
#include <array>

#include "base/json.h"
#include "data/root/language_codes.h"

namespace Brannick::Model {
namespace {

using Data::DeviceLanguage;

struct Ending {
  DeviceLanguage Language;
  std::string_view Text;
};

constexpr std::array kEndings = {
    Ending{DeviceLanguage::French, "_fr"},  Ending{DeviceLanguage::Portuguese, "_pt"},
    Ending{DeviceLanguage::Polish, "_pl"},  Ending{DeviceLanguage::Russian, "_ru"},
    Ending{DeviceLanguage::German, "_de"},  Ending{DeviceLanguage::Spanish, "_es"},
    Ending{DeviceLanguage::Italian, "_it"}, Ending{DeviceLanguage::Japanese, "_jp"},
};
static_assert(kEndings.size() + 1 == Data::kLanguageCodes.size(),
              "each language but English has its ending here");

}  // namespace

Base::OrderedMap<std::string, PreDownloadLocalizationHelper::Texts>
PreDownloadLocalizationHelper::FormatServerResponse(std::string_view response) {
  Base::OrderedMap<std::string, Texts> tags;
  if (response.empty()) return tags;
  const auto members = Base::FromJson<Base::OrderedMap<std::string, std::string>>(response);
  for (const auto& [key, text] : members) {
    if (key.empty()) continue;
    std::string_view tag = key;
    const auto* const ending = std::ranges::find_if(
        kEndings, [&](const Ending& each) { return tag.ends_with(each.Text); });
    const bool isEnglish = ending == kEndings.end();
    if (!isEnglish) tag.remove_suffix(ending->Text.size());
    Texts& texts = tags[tag];
    if (texts.empty()) {
      texts[DeviceLanguage::English];
      for (const Ending& each : kEndings)
        texts[each.Language];
    }
    texts[isEnglish ? DeviceLanguage::English : ending->Language] = text;
  }
  for (auto& [tag, texts] : tags) {
    const std::string english = texts.Get(DeviceLanguage::English);
    for (auto& [language, text] : texts) {
      if (text.empty()) text = english;
    }
  }
  return tags;
}

}  // namespace Brannick::Model
