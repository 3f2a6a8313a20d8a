#pragma once

#include <optional>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "screens/summons/summon_claim.h"
#include "ui/cards/screens.h"

// Reveals the heroes of a summon.
namespace Brannick::Ui {

// New heroes to be revealed. The hero of the month may come in addition.
struct SummonAnimationScreenSetupConfig {
  static constexpr auto Screen = PanelType::SummonAnimation;
  std::vector<HeroPointer> RewardedHeroes;
  HeroPointer RewardedHeroOfTheMonth;
  std::optional<Ui::SummonPreviewScreenSetupConfig> SummonPreviewScreenConfig;
  std::optional<Ui::NextSummonButton::Config> NextSummonButton;
  Base::Callback<void()> OnClose;
};

// If the SummonAnimationScreen is still open from the last summon, shows the new heroes there.
// Otherwise opens the screen, and then calls `onOpened`.
void Reveal(SummonAnimationScreenSetupConfig heroes, Base::Callback<void()> onOpened);

// The heroes in an answer of the server.
struct SummonedHeroes {
  std::vector<HeroPointer> Heroes;
  HeroPointer HeroOfTheMonth;  // only set if there are other heroes, too

  static SummonedHeroes From(const FlatBuffersNetworkResponse& answer);
};

}  // namespace Brannick::Ui
