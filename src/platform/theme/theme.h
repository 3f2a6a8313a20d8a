#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"
#include "platform/scene/component.h"
#include "platform/ui/button.h"

namespace Platform {

// Written as "#RRGGBB".
struct HexColor : Color {};
bool ParseField(std::string_view text, HexColor& to);

// A colour gradient from top to bottom.
struct Shade {
  HexColor Top;
  HexColor Bottom;

  void Describe(Fields& fields);
};

// The look of objects that layouts don't draw. The values come from the packed file
// templates/Theme.tree. Sizes are in units of a canvas that is 640 units wide.
class Theme : public Component {
 public:
  static const Theme& Current();

  // Returns the colours of a surface that lies on `depth` others.
  const Shade& Surface(int depth) const;
  const Shade& ButtonShade(ButtonLook look) const;

  // Returns the text's own colour, or a light or dark one if its contrast is below 3:1.
  Color ReadableOn(const Color& background, const Color& text) const;

  HexColor Background;
  HexColor Ink;  // colour of rims
  HexColor Dim;  // covers the screen behind a popup
  std::vector<Shade> Surfaces;
  Shade Window;
  Shade Ribbon;
  Shade Badge;
  Shade Tab;
  Shade OpenTab;
  Shade Menu;
  HexColor Text;
  HexColor DarkText;
  Shade Green;
  Shade Gold;
  Shade Blue;
  Shade Grey;
  Shade Red;
  Shade Bar;
  Shade Knob;
  HexColor Chosen;
  HexColor BarGround;

  // Pictures that a wide window shows beside the game; empty for none.
  std::string LeftOfGame;
  std::string RightOfGame;

  // Sounds for everything without a sound of its own; empty for none.
  std::string ButtonSound;
  std::string BackSound;
  std::string TabSound;
  std::string SwitchSound;  // played when a switch is turned on
  std::string SwitchOffSound;
  std::string PopupOpenSound;
  std::string PopupCloseSound;

  float Radius = 0;
  float SmallRadius = 0;
  float RimWidth = 0;

  float Edge = 0;
  float Padding = 0;
  float Gap = 0;

  float TitleSize = 0;
  float TextSize = 0;
  float SmallestTextSize = 0;

  float ButtonHeight = 0;
  float ToggleHeight = 0;
  float StateHeight = 0;
  float BarHeight = 0;
  float PictureSize = 0;

  void Describe(Fields& fields) override;
};

}  // namespace Platform
