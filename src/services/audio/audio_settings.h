#pragma once

#include <string>
#include <vector>

#include "app/contract/panel_type.h"

namespace Platform {
class Fields;
}

namespace Brannick {

struct PanelMusic {
  Brannick::PanelType PanelType = Brannick::PanelType::Unknown;
  std::string EventName;  // empty for silence

  void Describe(Platform::Fields& fields);
};

// A global parameter for music. It is 1 while the screen is on top, otherwise 0.
struct PanelParameter {
  Brannick::PanelType PanelType = Brannick::PanelType::Unknown;
  std::string ParameterName;

  void Describe(Platform::Fields& fields);
};

// Determines the music of each screen, and the volume for each of the player's audio settings.
struct FMODAudioSettings {
  std::vector<PanelType> SkipPanels;  // screens that don't change the music
  std::string MainMusic;
  std::string IntroMusic;
  std::vector<PanelMusic> PanelMusics;
  std::string MasterVcaName;
  std::string SfxVcaName;
  std::string MsxVcaName;
  float OnVolume = 1;
  float OffVolume = 0;
  std::vector<PanelParameter> PanelParameters;

  void Describe(Platform::Fields& fields);
};

}  // namespace Brannick
