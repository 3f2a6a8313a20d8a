#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/progress.h"
#include "data/tables/static/quests.h"
#include "model/records/reward_entry_slot.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// One milestone on a track of rewards. The player reaches it by owning enough of an item, and then
// claims its rewards. Milestones are numbered from 1.
class QuestMilestone final : public RowWrapper<QuestMilestone, Tables::StaticMilestoneEntity> {
 public:
  enum class QuestMilestoneState : int32_t { Locked, Available, Claimed };

  std::vector<RewardEntrySlot> Rewards() const;

  bool IsReached() const;
  bool IsCollected() const;
  QuestMilestoneState GetState() const;
  // The state of a premium milestone, which can only be claimed with a pass.
  QuestMilestoneState GetPremiumState(bool isPassActive) const {
    return isPassActive ? GetState() : QuestMilestoneState::Locked;
  }
};

class QuestMilestones final : public Data::ArrayDataCache<Tables::StaticMilestones, QuestMilestone,
                                                          &Tables::StaticMilestoneEntity::Id> {
 public:
  using Milestone = std::shared_ptr<QuestMilestone>;
  using List = std::vector<Milestone>;

  explicit QuestMilestones(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Sorted by the points that they need.
  List GetMilestones(Tables::MilestoneType type);
  // The next two functions return null if there is no such milestone.
  Milestone GetLastMilestone(Tables::MilestoneType type);
  // The milestone that needs this quest.
  Milestone GetMilestone(uint64_t questId, Tables::MilestoneType type);
  // Doesn't check whether the player has the pass that the milestones may need.
  bool IsAnyQuestMilestoneReadyToClaim(Tables::MilestoneType type);

  // Returns another number after each change. Never 0.
  uint32_t Version();

 private:
  void RefreshCache() override;
  const List& Track(Tables::MilestoneType type);

  std::map<Tables::MilestoneType, List> _tracks;
  uint32_t _version = 0;
};

// Which milestones of one type the player has claimed.
class PlayerMilestone final : public RowWrapper<PlayerMilestone, Tables::PlayerMilestoneRef> {};

class PlayerMilestones final
    : public Data::DictionaryDataCache<Tables::PlayerMilestoneRef, PlayerMilestone> {
 public:
  explicit PlayerMilestones(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // Whether the player has claimed milestone `no` in this version of the list of milestones.
  bool IsMilestoneCollected(uint64_t no, Tables::MilestoneType type, uint8_t version);
  // 0 if the player hasn't claimed anything yet.
  uint16_t GetMilestoneVersion(Tables::MilestoneType type);
};

// A free and a premium milestone that need the same number of points. The screen of the game pass
// shows them in one row.
struct MilestonePairSlot {
  std::shared_ptr<QuestMilestone> FreeMilestone;     // may be null
  std::shared_ptr<QuestMilestone> PremiumMilestone;  // may be null
  int64_t NextThreshold = -1;  // threshold of the next row; negative for the last row
  bool IsPassActive = false;
  bool IsFirst = false;
  float FirstProgressBarValue = 0;  // progress from the previous row to this one (0 to 1)

  int64_t Threshold() const;
  int32_t Tier() const;
  bool HasNextThreshold() const { return NextThreshold >= 0; }
  uint32_t GetPointsCollected(Data::DataRoot& dataRoot) const;
  bool IsAnyRewardToClaim() const;
  // Whether the player's points are between this row's threshold and the next.
  bool IsCurrent(Data::DataRoot& dataRoot) const;

 private:
  Tables::StaticMilestoneEntity FirstRow() const;
};

}  // namespace Brannick::Model
