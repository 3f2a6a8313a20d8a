#pragma once

#include <vector>

#include "platform/scene/game_object.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Brannick::Ui {

// Shows rewards on the cards of a layout. Hides the cards that are left over, and leaves out
// rewards for which there is no card.
template <class Card>
void ShowOnCards(const std::vector<Model::RewardEntrySlot>& rewards,
                 const std::vector<Platform::Handle<Card>>& cards) {
  for (size_t i = 0; i < cards.size(); ++i) {
    if (!cards[i]) continue;
    cards[i]->Object().SetActive(i < rewards.size());
    if (i < rewards.size()) cards[i]->Setup(rewards[i]);
  }
}

// Shows all rewards. If there are too few cards, adds copies of the last card. The last card always
// stays hidden and unused, because a copy of a used card would still show the stars of that card's
// hero.
template <class Card>
void ShowAllOnCards(const std::vector<Model::RewardEntrySlot>& rewards,
                    std::vector<Platform::Handle<Card>>& cards) {
  while (!cards.empty() && cards.size() <= rewards.size())
    cards.push_back(&Copy(*cards.back(), cards.back()->Object().Parent()));
  ShowOnCards(rewards, cards);
}

}  // namespace Brannick::Ui
