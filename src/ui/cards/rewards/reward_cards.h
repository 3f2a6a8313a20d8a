#pragma once

#include <vector>

#include "platform/scene/game_object.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Brannick::Ui {

// A layout has a few cards for what something brings: the first ones show it, the others go.
template <class Card>
void ShowOnCards(const std::vector<Model::RewardEntrySlot>& rewards,
                 const std::vector<Platform::Handle<Card>>& cards) {
  for (size_t i = 0; i < cards.size(); ++i) {
    if (!cards[i]) continue;
    cards[i]->Object().SetActive(i < rewards.size());
    if (i < rewards.size()) cards[i]->Setup(rewards[i]);
  }
}

}  // namespace Brannick::Ui
