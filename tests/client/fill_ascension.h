/*
 * Lets a test fill the slots of the ascend screen by taps and drags alone. Each round taps the
 * first visible card whose hero fits and isn't chosen yet, or drags the list if there is none,
 * until the screen accepts its slots.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "base/format.h"
#include "platform/scene/game_object.h"
#include "screens/heroes/ascend_screen.h"
#include "tests/support/application/running_game.h"

namespace Brannick {

// Chooses the heroes that the ascension uses up, and scrolls down the list to find them.
inline void FillAscension(RunningGame& game) {
  // The ascend screen must be open already, because the result is dereferenced at once.
  const auto& screen = *game.Driver.Find("AscendScreen")->Get<Ui::AscendScreen>();
  const auto tapOneWhoFits = [&] {
    for (int i = 0; i < 30; ++i) {
      const std::string card =
          Base::Format("AscendScreen/HeroSlotSelectableGridCollectionSlot[{0}]", i);
      if (!game.Driver.IsSeen(card)) continue;
      const auto* const slot =
          game.Driver.Find(card)->Get<Ui::HeroSlotSelectableGridCollectionSlot>();
      const Ui::HeroPointer hero = slot->Item()->HeroInstance;
      if (!screen.IsChosen(hero) && screen.Fits(hero) && game.Driver.Tap(card)) return true;
    }
    return false;
  };
  // After 60 rounds it gives up without a failure, so callers notice missing heroes only in their
  // own checks.
  for (int i = 0; i < 60 && !screen.ValidateSlots(); ++i) {
    if (tapOneWhoFits()) continue;
    EXPECT_TRUE(game.Driver.Drag("AscendScreen/List/Heroes", {0, 150}));
    EXPECT_TRUE(game.Driver.RunUntilIdle());
  }
}

}  // namespace Brannick
