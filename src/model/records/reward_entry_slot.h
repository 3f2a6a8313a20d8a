#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Brannick::Tables {
class ItemPair;
class RewardEntry;
}  // namespace Brannick::Tables
namespace Brannick::Data {
class DataRoot;
}

namespace Brannick::Model {

class IHeroInstance;

// The kinds of rewards. Code that distinguishes them uses a `switch` without `default`, so that the
// compiler finds it when there is a new kind.
enum class RewardKind { None, Item, Hero };

// One reward on any screen: an item, a hero template, an owned hero, or a hero for whom the server
// only sends the template's id. Normally only one of them is set.
struct RewardEntrySlot {
  uint16_t ItemTemplateId = 0;
  uint16_t HeroTemplateId = 0;
  std::shared_ptr<IHeroInstance> HeroInstance;
  uint32_t Amount = 0;                     // of items, or of copies of the hero template
  std::string AmountAdditionalFormatTags;  // markup that is put in front of the amount
  uint16_t TruncatedHeroId = 0;

  static RewardEntrySlot From(const Tables::ItemPair& itemPair);
  // Converts a reward from a server's answer, which refers to the player's items and heroes.
  static RewardEntrySlot From(const Tables::RewardEntry& rewardEntry,
                              const Data::DataRoot& dataRoot);

  RewardKind Kind() const;
  bool HasReward() const { return Kind() != RewardKind::None; }
  // The id of the hero's template. 0 if the reward isn't a hero.
  uint16_t HeroId() const;
  // Returns a copy without markup.
  RewardEntrySlot Clone() const;
  // Adds this reward to a list. If the list already has the same item, adds up the amounts.
  void AddTo(std::vector<RewardEntrySlot>& rewards) const;

  // Ignores the markup.
  bool operator==(const RewardEntrySlot& other) const;
};

}  // namespace Brannick::Model
