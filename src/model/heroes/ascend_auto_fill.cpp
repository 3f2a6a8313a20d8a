/*
 * Works out which heroes can be ascended and which others would be sacrificed for it. Both kinds
 * of answer use the same buckets, which group the inventory by stars and either hero or colour.
 * GetReadyToPromote makes a quick count of the slots that can be filled for one hero, while
 * GetPossibilities chooses actual heroes across the whole inventory. The results and the buckets
 * are computed on first use and kept until ClearCache drops them.
 */
#include "model/heroes/ascend_auto_fill.h"

#include <algorithm>
#include <tuple>

#include "base/sort.h"
#include "model/heroes/hero_ascend_rules.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<AscendAutoFill> registered;

constexpr uint8_t kFirstAutoAscendStars = 3;
// Heroes with more stars are too valuable to be ascended automatically.
constexpr uint8_t kLastAutoAscendStars = 5;

bool IsWeaker(const AscendAutoFill::Hero& a, const AscendAutoFill::Hero& b) {
  // The skill level only matters between heroes of the same level. If both are equal, neither hero
  // is weaker.
  return std::tuple(a->Level(), a->SkillLevel()) < std::tuple(b->Level(), b->SkillLevel());
}

bool Contains(const std::vector<AscendAutoFill::Hero>& heroes, const AscendAutoFill::Hero& hero) {
  // Compares pointers, so another copy of the same hero doesn't count as contained.
  return std::ranges::find(heroes, hero) != heroes.end();
}

int32_t ColorOf(const IHeroInstance& hero) {
  return static_cast<int32_t>(hero.Template()->Data().Color());
}

}  // namespace

AscendAutoFill::AscendAutoFill(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  dataRoot.DataNeedsUpdateEvent.SubscribeOnceAsWeak({this, &AscendAutoFill::OnDataNeedsUpdate});
  dataRoot.HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &AscendAutoFill::OnInventoryUpdated});
}

// Clears the results before DataUpdatedEvent is raised, because teams and cards read them during
// that event.
void AscendAutoFill::OnDataNeedsUpdate(const Data::DataUpdatedEventArgs& args) {
  if (args.WasTypeUpdated<Tables::PlayerHeroRef>() || args.WasTypeUpdated<Tables::StaticHeroes>() ||
      args.WasTypeUpdated<Tables::StaticHeroAscendRules>()) {
    ClearCache();
  }
}

void AscendAutoFill::ClearCache() {
  // All three go together, because the other results are derived from the buckets.
  _possibilities.reset();
  _buckets.reset();
  _heroesReadyToPromote.clear();
}

bool AscendAutoFill::CanBePromote(const IHeroInstance& hero) {
  const auto ready = GetReadyToPromote(hero);
  return ready && ready->Result;
}

bool AscendAutoFill::CanSlotBeFilled(const IHeroInstance& hero, uint32_t slotNumber) {
  const auto ready = GetReadyToPromote(hero);
  // Slot 0 is the hero himself and is included in SlotsFilled, so a value of 3 means that slots 0,
  // 1 and 2 can be filled. The comparison is between a signed and an unsigned number, which
  // cmp_greater handles without converting a negative value.
  return ready && std::cmp_greater(ready->SlotsFilled, slotNumber);
}

// Copies of a hero with the same stars share one result.
std::optional<AscendAutoFill::ReadyToPromoteData> AscendAutoFill::GetReadyToPromote(
    const IHeroInstance& hero) {
  if (!hero.IsPossibleAscendCandidate(false)) return std::nullopt;
  // Rules are found by the stars that the hero would have afterwards: a hero with 4 stars needs
  // the rule for 5.
  const auto rule = _dataRoot.HeroAscendRulesCache().GetPromoRuleByQuality(hero.Stars() + 1);
  if (!rule) return std::nullopt;
  // The lock is part of the key because an unlocked hero has to be subtracted from the free
  // copies, and a locked one doesn't. The two can therefore get different counts.
  const std::pair kind(Kind(hero.Stars(), hero.Template()->Data().Id()), hero.IsLocked());
  const auto known = _heroesReadyToPromote.find(kind);
  if (known != _heroesReadyToPromote.end()) return known->second;
  return _heroesReadyToPromote[kind] = CountFilledSlots(hero, *rule);
}

// Counts the slots that can be filled, without using `hero` itself or locked heroes. Another hero
// may be counted for two slots, once as a copy and once by its colour, so the result may be too
// high. GetPossibilities finds out what is really possible.
AscendAutoFill::ReadyToPromoteData AscendAutoFill::CountFilledSlots(const IHeroInstance& hero,
                                                                    const AscendRule& rule) {
  // If `hero` is locked, LockedAmount already includes it.
  std::map<uint8_t, int64_t> usedCopies = {{hero.Stars(), hero.IsLocked() ? 0 : 1}};
  std::map<uint8_t, int64_t> usedColors = usedCopies;
  const int32_t slotsCount = rule.GetSlotsCount();
  // Slot 0 is taken by `hero`, so the search starts at 1.
  for (int32_t i = 1; i < slotsCount; ++i) {
    const auto slot = static_cast<uint32_t>(i);
    auto& used = rule.IsColorRequired(slot) ? usedColors : usedCopies;
    const HeroAscendData* const bucket = FindBucket(hero, rule, slot);
    // Take an unlocked hero in a bucket of 3 copies, one of them locked. The first slot sees 3 - 1
    // - 1 = 1 and is filled. The next one sees 3 - 1 - 2 = 0 and isn't.
    const bool isFilled = bucket && std::ssize(bucket->Heroes) - bucket->LockedAmount -
                                            used[rule.GetRequiredQuality(slot)]++ >
                                        0;
    // Stops at the first slot that can't be filled, even if later ones could be. Slots 0 to i - 1
    // are filled, which makes i of them.
    if (!isFilled) return {.Result = false, .SlotsFilled = i};
  }
  return {.Result = true, .SlotsFilled = slotsCount};
}

const AscendAutoFill::HeroAscendData* AscendAutoFill::FindBucket(const IHeroInstance& mainHero,
                                                                 const AscendRule& rule,
                                                                 uint32_t slotNumber) {
  const bool isByColor = rule.IsColorRequired(slotNumber);
  const auto& buckets = isByColor ? GetBuckets().ByColor : GetBuckets().ByQuality;
  // The second part of the key is a colour in one map and a hero's template id in the other, so
  // the map and the key must be chosen by the same condition.
  const auto bucket =
      buckets.find({rule.GetRequiredQuality(slotNumber),
                    isByColor ? ColorOf(mainHero) : mainHero.Template()->Data().Id()});
  return bucket == buckets.end() ? nullptr : &bucket->second;
}

const AscendAutoFill::Buckets& AscendAutoFill::GetBuckets() {
  if (_buckets) return *_buckets;
  _buckets.emplace();
  for (const auto& [id, hero] : _dataRoot.HeroesInventory().Data()) {
    // Each hero goes into two buckets. Locked heroes are added too, so whoever reads a bucket has
    // to leave them out.
    for (HeroAscendData* const bucket :
         {&_buckets->ByQuality[{hero->Stars(), hero->Data().HeroTpl()}],
          &_buckets->ByColor[{hero->Stars(), ColorOf(*hero)}]}) {
      bucket->Heroes.push_back(hero);
      bucket->LockedAmount += hero->IsLocked();
    }
  }
  return *_buckets;
}

const std::vector<AscendAutoFill::AscendPossibility>& AscendAutoFill::GetPossibilities() {
  if (_possibilities) return *_possibilities;
  std::vector<AscendPossibility> possibilities;
  // Shared by all candidates, so that no hero takes part in two possibilities.
  std::vector<Hero> used;
  for (const Hero& hero : GetCandidates()) {
    if (Contains(used, hero)) continue;
    const auto rule = _dataRoot.HeroAscendRulesCache().GetPromoRuleByQuality(hero->Stars() + 1);
    if (!rule) continue;
    if (auto possibility = CreatePossibility(hero, *rule, used)) {
      possibilities.push_back(*std::move(possibility));
    }
  }
  return _possibilities.emplace(std::move(possibilities));
}

std::vector<AscendAutoFill::Hero> AscendAutoFill::GetCandidates() {
  std::vector<Hero> candidates;
  for (const auto& [id, hero] : _dataRoot.HeroesInventory().Data()) {
    const uint8_t stars = hero->Stars();
    if (stars >= kFirstAutoAscendStars && stars <= kLastAutoAscendStars && hero->CanBeAscended()) {
      candidates.push_back(hero);
    }
  }
  // The swapped arguments put the strongest heroes first, so they get the first choice of
  // sacrifices. Equal heroes keep the order of the inventory.
  Base::StableSort(candidates, [](const Hero& a, const Hero& b) -> bool { return IsWeaker(b, a); });
  return candidates;
}

// Adds `mainHero` to `used` even if it can't be ascended. Otherwise it might be sacrificed for a
// weaker hero later.
std::optional<AscendAutoFill::AscendPossibility> AscendAutoFill::CreatePossibility(
    const Hero& mainHero, const AscendRule& rule, std::vector<Hero>& used) {
  used.push_back(mainHero);
  AscendPossibility possibility{.MainHero = mainHero};
  for (int32_t i = 1; i < rule.GetSlotsCount(); ++i) {
    const Hero best = GetBestPossibility(*mainHero, rule, static_cast<uint32_t>(i), used);
    if (!best) return std::nullopt;
    possibility.Slots.push_back(best);
    used.push_back(best);
  }
  return possibility;
}

AscendAutoFill::Hero AscendAutoFill::GetBestPossibility(const IHeroInstance& mainHero,
                                                        const AscendRule& rule, uint32_t slotNumber,
                                                        const std::vector<Hero>& used) {
  const HeroAscendData* const bucket = FindBucket(mainHero, rule, slotNumber);
  if (!bucket) return nullptr;
  Hero best;
  for (const Hero& hero : bucket->Heroes) {
    // The main hero is already in `used`, so he can't be chosen for his own slot.
    if (hero->IsLocked() || Contains(used, hero)) continue;
    // Sacrifices the weakest hero that is left. Among equals, the first in the bucket is kept.
    if (!best || IsWeaker(hero, best)) best = hero;
  }
  return best;
}

}  // namespace Brannick::Model
