/*
 * Groups all milestones into one track per type, sorted by required points, and derives their
 * state from the inventory and the player's claim records. A refresh rebuilds the tracks and
 * raises a version number, by which holders of filtered copies notice that theirs are outdated.
 * Claims are stored as bits, one record per type and version. MilestonePairSlot combines a free
 * and a premium milestone that share a step.
 */
#include "model/events/milestones.h"

#include <algorithm>

#include "base/sort.h"
#include "framework/core/utils/bitwise_utils.h"
#include "model/items/items_inventory.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<QuestMilestones> registeredMilestones;
const Data::RegisteredObject<PlayerMilestones> registeredPlayers;

}  // namespace

// The items come first, then the hero, if any. A hero id of 0 means that there is none.
std::vector<RewardEntrySlot> QuestMilestone::Rewards() const {
  std::vector<RewardEntrySlot> rewards;
  for (const Tables::ItemPair& item : Data().RewardItems())
    rewards.push_back(RewardEntrySlot::From(item));
  if (Data().RewardHero() != 0) {
    rewards.push_back({.HeroTemplateId = Data().RewardHero(), .Amount = 1});
  }
  return rewards;
}

// Reads the points from the inventory. Event milestones are tested by score or hero count instead,
// in the classes derived from EventMilestonesBase.
bool QuestMilestone::IsReached() const {
  return Root().CurrentPlayerItemsInventory().HasItem(Data().RequiredPointsItem(),
                                                      Data().RequiredPoints());
}

bool QuestMilestone::IsCollected() const {
  return Root().PlayerMilestones().IsMilestoneCollected(Data().No(), Data().Type(),
                                                        Data().Version());
}

QuestMilestone::QuestMilestoneState QuestMilestone::GetState() const {
  // This check comes first, so a collected milestone shows as Locked if the player no longer has
  // enough points.
  if (!IsReached()) return QuestMilestoneState::Locked;
  return IsCollected() ? QuestMilestoneState::Claimed : QuestMilestoneState::Available;
}

void QuestMilestones::RefreshCache() {
  ArrayDataCache::RefreshCache();
  _tracks.clear();
  for (const auto& [id, milestone] : Objects())
    _tracks[milestone->Data().Type()].push_back(milestone);
  for (auto& [type, track] : _tracks) {
    // The sort is stable, so milestones with equal points keep the cache's order. Callers take the
    // last element as the highest goal.
    Base::StableSort(track, [](const Milestone& a, const Milestone& b) {
      return a->Data().RequiredPoints() < b->Data().RequiredPoints();
    });
  }
  ++_version;
}

uint32_t QuestMilestones::Version() {
  // A pending refresh must run first, or callers would compare against an outdated version and
  // keep their old lists.
  UpdateCacheIfNecessary();
  return _version;
}

// The reference points into the tracks, which the next refresh clears. Callers that keep or change
// the list should use GetMilestones, which copies it.
const QuestMilestones::List& QuestMilestones::Track(Tables::MilestoneType type) {
  static const List none;
  UpdateCacheIfNecessary();
  const auto found = _tracks.find(type);
  return found == _tracks.end() ? none : found->second;
}

QuestMilestones::List QuestMilestones::GetMilestones(Tables::MilestoneType type) {
  return Track(type);
}

QuestMilestones::Milestone QuestMilestones::GetLastMilestone(Tables::MilestoneType type) {
  const List& track = Track(type);
  return track.empty() ? nullptr : track.back();
}

// If several milestones have this quest, the one with the fewest required points is returned.
QuestMilestones::Milestone QuestMilestones::GetMilestone(uint64_t questId,
                                                         Tables::MilestoneType type) {
  const List& track = Track(type);
  const auto found = std::ranges::find_if(track, [&](const Milestone& milestone) {
    return milestone->Data().RequiredPointsQuest() == questId;
  });
  return found == track.end() ? nullptr : *found;
}

bool QuestMilestones::IsAnyQuestMilestoneReadyToClaim(Tables::MilestoneType type) {
  return type != Tables::MilestoneType::None &&
         std::ranges::any_of(GetMilestones(type), [](const Milestone& milestone) {
           return milestone->GetState() == QuestMilestone::QuestMilestoneState::Available;
         });
}

bool PlayerMilestones::IsMilestoneCollected(uint64_t no, Tables::MilestoneType type,
                                            uint8_t version) {
  for (const auto& [id, milestone] : Data()) {
    const Tables::PlayerMilestoneRef& record = milestone->Data();
    if (record.Type() == type && record.Version() == version) {
      // Milestone numbers start at 1 and bit positions at 0, so milestone 3 is looked up at bit 2.
      // The first record with this type and version decides.
      return Ostrel::Core::Utils::BitwiseUtils::GetBit(record.TakenBits(), no - 1);
    }
  }
  return false;
}

// Returns the version of the first record of this type, or 0 if the player has none.
uint16_t PlayerMilestones::GetMilestoneVersion(Tables::MilestoneType type) {
  for (const auto& [id, milestone] : Data()) {
    if (milestone->Data().Type() == type) return milestone->Data().Version();
  }
  return 0;
}

// The free milestone takes precedence, so the threshold, tier and points item come from the
// premium one only if there is no free one. With neither, an empty row is used.
Tables::StaticMilestoneEntity MilestonePairSlot::FirstRow() const {
  const auto& milestone = FreeMilestone ? FreeMilestone : PremiumMilestone;
  return milestone ? milestone->Data() : Tables::StaticMilestoneEntity();
}

int64_t MilestonePairSlot::Threshold() const {
  return FirstRow().RequiredPoints();
}

int32_t MilestonePairSlot::Tier() const {
  return FirstRow().No();
}

uint32_t MilestonePairSlot::GetPointsCollected(Data::DataRoot& dataRoot) const {
  return dataRoot.CurrentPlayerItemsInventory().GetTotalItemsAmount(
      FirstRow().RequiredPointsItem());
}

bool MilestonePairSlot::IsAnyRewardToClaim() const {
  constexpr auto available = QuestMilestone::QuestMilestoneState::Available;
  // The premium state also depends on whether the pass is active.
  return (FreeMilestone && FreeMilestone->GetState() == available) ||
         (PremiumMilestone && PremiumMilestone->GetPremiumState(IsPassActive) == available);
}

bool MilestonePairSlot::IsCurrent(Data::DataRoot& dataRoot) const {
  const int64_t points = GetPointsCollected(dataRoot);
  // With thresholds of 100 and 200, the slot is current from 100 to 199 points. Without a next
  // threshold it stays current from 100 on.
  return points >= Threshold() && (!HasNextThreshold() || points < NextThreshold);
}

}  // namespace Brannick::Model
