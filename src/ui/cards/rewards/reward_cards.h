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

// The same where all are to be seen. There is always a card left that has shown nothing yet, to be
// copied when more are needed: a used one would pass on the stars of its hero.
template <class Card>
void ShowAllOnCards(const std::vector<Model::RewardEntrySlot>& rewards,
                    std::vector<Platform::Handle<Card>>& cards) {
  while (!cards.empty() && cards.size() <= rewards.size())
    cards.push_back(&Copy(*cards.back(), cards.back()->Object().Parent()));
  ShowOnCards(rewards, cards);
}

}  // namespace Brannick::Ui
