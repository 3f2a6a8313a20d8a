#pragma once

#include <string>
#include <vector>

#include "model/items/currency_type.h"
#include "platform/scene/component.h"

namespace Brannick::Model {

// The sounds for spending currencies. A component of the loading scene.
class CurrencyUsedSoundsConfig final : public Platform::Component {
 public:
  struct ButtonSoundConfig {
    CurrencyType Type = CurrencyType::Unknown;
    std::string SoundName;

    void Describe(Platform::Fields& fields);
  };

  // Empty if there is no sound.
  std::string GetSound(CurrencyType type) const;

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<ButtonSoundConfig> _config;
};

}  // namespace Brannick::Model
