#pragma once

#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "data/root/local_data_types.h"

namespace Brannick::Model {

struct PreDownloadLocalizationHelper {
  using Texts = Base::OrderedMap<Data::DeviceLanguage, std::string>;

  // Texts by tag, from an object in which "T_HI" is English and "T_HI_fr" French. Where a language
  // has none, it gets the English one. Throws a JsonError when the response is no such object.
  static Base::OrderedMap<std::string, Texts> FormatServerResponse(std::string_view response);
};

}  // namespace Brannick::Model
