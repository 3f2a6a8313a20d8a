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

// One step of a track of rewards: the player reaches it by having enough of an item, and then
// claims what it brings. Steps count from 1.
class QuestMilestone final : public RowWrapper<QuestMilestone, Tables::StaticMilestoneEntity> {
 public:
  enum class QuestMilestoneState : int32_t { Locked, Available, Claimed };

  std::vector<RewardEntrySlot> Rewards() const;

  bool IsReached() const;
  bool IsCollected() const;
  QuestMilestoneState GetState() const;
  // Of a step that only the owners of a pass can claim.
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

  // By the points that they take.
  List GetMilestones(Tables::MilestoneType type);
  // The following two are null when there is none.
  Milestone GetLastMilestone(Tables::MilestoneType type);
  // The one that waits for this quest.
  Milestone GetMilestone(uint64_t questId, Tables::MilestoneType type);
  // Whether or not the track takes a pass.
  bool IsAnyQuestMilestoneReadyToClaim(Tables::MilestoneType type);

  // Another number, never 0, after each change.
  uint32_t Version();

 private:
  void RefreshCache() override;
  const List& Track(Tables::MilestoneType type);

  std::map<Tables::MilestoneType, List> _tracks;
  uint32_t _version = 0;
};

// Which steps of one track the player has claimed.
class PlayerMilestone final : public RowWrapper<PlayerMilestone, Tables::PlayerMilestoneRef> {};

class PlayerMilestones final
    : public Data::DictionaryDataCache<Tables::PlayerMilestoneRef, PlayerMilestone> {
 public:
  explicit PlayerMilestones(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // A track begins anew with each version.
  bool IsMilestoneCollected(uint64_t no, Tables::MilestoneType type, uint8_t version);
  // 0 when the player has claimed nothing yet.
  uint16_t GetMilestoneVersion(Tables::MilestoneType type);
};

// A row of a track that has a second step for the owners of its pass.
struct MilestonePairSlot {
  std::shared_ptr<QuestMilestone> FreeMilestone;     // either of them
  std::shared_ptr<QuestMilestone> PremiumMilestone;  // may be missing
  int64_t NextThreshold = -1;                        // of the next row; below 0 for the last one
  bool IsPassActive = false;
  bool IsFirst = false;
  float FirstProgressBarValue = 0;  // of the way from the row before

  int64_t Threshold() const;
  int32_t Tier() const;
  bool HasNextThreshold() const { return NextThreshold >= 0; }
  uint32_t GetPointsCollected(Data::DataRoot& dataRoot) const;
  bool IsAnyRewardToClaim() const;
  // Whether the player's points lie between this row and the next one.
  bool IsCurrent(Data::DataRoot& dataRoot) const;

 private:
  Tables::StaticMilestoneEntity FirstRow() const;
};

}  // namespace Brannick::Model
