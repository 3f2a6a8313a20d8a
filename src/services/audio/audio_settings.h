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

// A parameter of all music that is 1 while the screen is on top, else 0.
struct PanelParameter {
  Brannick::PanelType PanelType = Brannick::PanelType::Unknown;
  std::string ParameterName;

  void Describe(Platform::Fields& fields);
};

// Which music plays where, and how loud the player's switches make it.
struct FMODAudioSettings {
  std::vector<PanelType> SkipPanels;  // below them the music simply goes on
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
