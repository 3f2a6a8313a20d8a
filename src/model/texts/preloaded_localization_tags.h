#pragma once

#include <string>
#include <vector>

#include "data/root/local_data_types.h"
#include "platform/scene/component.h"

namespace Brannick::Model {

using Data::DeviceLanguage;

// One text in all languages.
struct PreloadedLocalizationValues {
  std::string Value;  // English; also used if there is no translation
  std::string ValueFR;
  std::string ValueDE;
  std::string ValueRU;
  std::string ValueES;
  std::string ValuePT;
  std::string ValueIT;
  std::string ValuePL;
  std::string ValueJP;

  const std::string& Get(DeviceLanguage language) const;
  void Describe(Platform::Fields& fields);
};

struct PreloadedLocalizationTag {
  std::string Tag;
  PreloadedLocalizationValues Values;

  void Describe(Platform::Fields& fields);
};

// The few texts that are needed before the server's texts have arrived. A component of the loading
// scene.
class PreloadedLocalizationTags : public Platform::Component {
 public:
  std::vector<PreloadedLocalizationTag> Tags;

  void Describe(Platform::Fields& fields) override;
};

}  // namespace Brannick::Model
