#pragma once

#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "data/root/local_data_types.h"

namespace Brannick::Model {

struct PreDownloadLocalizationHelper {
  using Texts = Base::OrderedMap<Data::DeviceLanguage, std::string>;

  // Returns the texts by tag. The response is an object in which "T_HI" is the English text and
  // "T_HI_fr" the French one. Missing translations are replaced by the English text. Throws a
  // JsonError if the response isn't such an object.
  static Base::OrderedMap<std::string, Texts> FormatServerResponse(std::string_view response);
};

}  // namespace Brannick::Model
