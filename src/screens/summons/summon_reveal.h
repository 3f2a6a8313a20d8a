#pragma once

#include <optional>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "screens/summons/summon_claim.h"
#include "ui/cards/screens.h"

// From a summon to the heroes in the player's hands.
namespace Brannick::Ui {

// New heroes to be revealed. One of them is the hero of the month, who comes on top.
struct SummonAnimationScreenSetupConfig {
  static constexpr auto Screen = PanelType::SummonAnimation;
  std::vector<HeroPointer> RewardedHeroes;
  HeroPointer RewardedHeroOfTheMonth;
  std::optional<Ui::SummonPreviewScreenSetupConfig> SummonPreviewScreenConfig;
  std::optional<Ui::NextSummonButton::Config> NextSummonButton;
  Base::Callback<void()> OnClose;
};

// On the screen that is there already, when one summon follows the other. Else it opens one, and
// tells when that is there.
void Reveal(SummonAnimationScreenSetupConfig heroes, Base::Callback<void()> onOpened);

// The heroes that an answer of the server has brought.
struct SummonedHeroes {
  std::vector<HeroPointer> Heroes;
  HeroPointer HeroOfTheMonth;  // who came on top of others

  static SummonedHeroes From(const FlatBuffersNetworkResponse& answer);
};

}  // namespace Brannick::Ui
