#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/liveness.h"
#include "data/root/data_root.h"
#include "framework/core/events/weak_event.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {

class AscendRule;
class HeroInstance;

// Finds out which heroes can get another star with the heroes that the player owns now, and how to
// ascend as many as possible at once.
class AscendAutoFill final : public Base::Living {
 public:
  using Hero = std::shared_ptr<HeroInstance>;
  struct AscendPossibility {
    Hero MainHero;
    std::vector<Hero> Slots;  // from slot 1 on; MainHero has slot 0
  };

  explicit AscendAutoFill(Data::DataRoot& dataRoot);

  // Raised when the player's heroes have changed, since the results may then be different.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  bool CanBePromote(const IHeroInstance& hero);
  // Slot 0 is the hero itself.
  bool CanSlotBeFilled(const IHeroInstance& hero, uint32_t slotNumber);
  // Returns heroes with 3 to 5 stars that can all be ascended together, beginning with the
  // strongest. Each of them gets the weakest heroes that fit, and no hero is used twice.
  const std::vector<AscendPossibility>& GetPossibilities();

 private:
  // Heroes of the player that are interchangeable.
  struct HeroAscendData {
    std::vector<Hero> Heroes;
    int64_t LockedAmount = 0;
  };
  struct ReadyToPromoteData {
    bool Result = false;
    int32_t SlotsFilled = 0;  // including the hero's own slot
  };
  // The first number is the stars of heroes. The second is their colour in `ByColor`, and otherwise
  // the id of their template.
  using Kind = std::pair<uint8_t, int32_t>;
  struct Buckets {
    std::map<Kind, HeroAscendData> ByQuality;
    std::map<Kind, HeroAscendData> ByColor;
  };

  void OnDataNeedsUpdate(const Data::DataUpdatedEventArgs& args);
  void OnInventoryUpdated(const Ostrel::Core::EventArgs&) { DataUpdatedEvent.Invoke({}); }
  void ClearCache();
  const Buckets& GetBuckets();
  // Returns the player's heroes that fit into this slot, including locked ones, or null if there
  // are none.
  const HeroAscendData* FindBucket(const IHeroInstance& mainHero, const AscendRule& rule,
                                   uint32_t slotNumber);
  // Returns nullopt if the hero can't get another star, whatever the player owns.
  std::optional<ReadyToPromoteData> GetReadyToPromote(const IHeroInstance& hero);
  ReadyToPromoteData CountFilledSlots(const IHeroInstance& hero, const AscendRule& rule);
  std::vector<Hero> GetCandidates();
  std::optional<AscendPossibility> CreatePossibility(const Hero& mainHero, const AscendRule& rule,
                                                     std::vector<Hero>& used);
  Hero GetBestPossibility(const IHeroInstance& mainHero, const AscendRule& rule,
                          uint32_t slotNumber, const std::vector<Hero>& used);

  Data::DataRoot& _dataRoot;
  std::optional<Buckets> _buckets;
  // By kind, and by whether the hero is locked.
  std::map<std::pair<Kind, bool>, ReadyToPromoteData> _heroesReadyToPromote;
  std::optional<std::vector<AscendPossibility>> _possibilities;
};

}  // namespace Brannick::Model
