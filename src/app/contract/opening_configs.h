#pragma once

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"

// With these configs, code can open screens without including their classes.
namespace Brannick {

// Opens the screen on which the player chooses his name.
struct HeroProfileCreationConfig {
  static constexpr auto Screen = PanelType::HeroCreation;
  bool CanBeCanceled = false;
};

// Opens the intro, which closes when it has ended, and then calls `Callback`.
struct IntroPanelConfig {
  static constexpr auto Screen = PanelType::Intro;
  Base::Callback<void()> Callback;
};

// Opens the intro for a tutorial. It stays open until the tutorial closes it.
struct IntroPanelTutorialConfig {
  static constexpr auto Screen = PanelType::Intro;
  Base::Callback<void()> Callback;
};

}  // namespace Brannick
