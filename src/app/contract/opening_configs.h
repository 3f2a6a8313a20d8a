#pragma once

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"

// What screens are opened with by others that don't know them.
namespace Brannick {

// The screen on which the player chooses his name.
struct HeroProfileCreationConfig {
  static constexpr auto Screen = PanelType::HeroCreation;
  bool CanBeCanceled = false;
};

// The intro closes when it has been seen, and calls back.
struct IntroPanelConfig {
  static constexpr auto Screen = PanelType::Intro;
  Base::Callback<void()> Callback;
};

// It stays open for the tutorial, which closes it.
struct IntroPanelTutorialConfig {
  static constexpr auto Screen = PanelType::Intro;
  Base::Callback<void()> Callback;
};

}  // namespace Brannick
