#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "app/contract/overlay.h"
#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class HeroStars;
class MultiSwitch;
class TextSetter;

// Shows the chance of heroes with a certain number of stars.
class StarChancesEntry : public SceneObject {
 public:
  void Setup(uint8_t stars, float chance);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroStars> _stars;
  Platform::Handle<TextSetter> _chancesText;
};

class StarChancesTooltip : public SceneObject, public IOverlay {
 public:
  using Chances = std::map<uint8_t, float>;  // from 0 to 1, by number of stars
  static constexpr uint8_t HERO_OF_THE_MONTH_STARS = 5;

  // `bonusChance` is the extra chance of the hero of the month, in percent.
  void Show(const Chances& chances, float bonusChance);
  void Close();
  bool CloseOverlay() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _activeSwitch;
  std::vector<Platform::Handle<StarChancesEntry>> _entries;
  Platform::Handle<StarChancesEntry> _bonusDrawEntry;
  Platform::Handle<MultiSwitch> _bonusDrawSwitch;
};

}  // namespace Brannick::Ui
