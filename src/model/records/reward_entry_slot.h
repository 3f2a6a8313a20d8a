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

// What a reward is. Whoever treats some unlike others lists all in a `switch` without `default`, so
// the compiler names him when there is a new one.
enum class RewardKind { None, Item, Hero };

// One reward, as every screen describes it: an item, a hero template, an owned hero or a hero of
// whom the server only tells the template. Normally one of them is set.
struct RewardEntrySlot {
  uint16_t ItemTemplateId = 0;
  uint16_t HeroTemplateId = 0;
  std::shared_ptr<IHeroInstance> HeroInstance;
  uint32_t Amount = 0;                     // of items, or of copies of the hero template
  std::string AmountAdditionalFormatTags;  // markup in front of the amount's format
  uint16_t TruncatedHeroId = 0;

  static RewardEntrySlot From(const Tables::ItemPair& itemPair);
  // What an answer of the server tells, by the player's items and heroes.
  static RewardEntrySlot From(const Tables::RewardEntry& rewardEntry,
                              const Data::DataRoot& dataRoot);

  RewardKind Kind() const;
  bool HasReward() const { return Kind() != RewardKind::None; }
  // The template of a hero, however he is told; 0 for everything else.
  uint16_t HeroId() const;
  // The same without its markup.
  RewardEntrySlot Clone() const;
  // Items of one kind become one entry, at the place of the first.
  void AddTo(std::vector<RewardEntrySlot>& rewards) const;

  // Markup doesn't count.
  bool operator==(const RewardEntrySlot& other) const;
};

}  // namespace Brannick::Model
