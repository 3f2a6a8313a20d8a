#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/progress.h"
#include "data/tables/static/quests.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class HeroTemplate;
class ItemTemplate;
class QuestMilestone;

class QuestTemplate final : public RowWrapper<QuestTemplate, Tables::StaticQuestEntity> {
 public:
  std::string Name() const;
  std::string Description() const;
  // Null if there is no such reward.
  std::shared_ptr<HeroTemplate> HeroReward() const;
  std::shared_ptr<ItemTemplate> ItemReward() const;
};

class QuestsTemplatesCache final : public Data::ArrayDataCache<Tables::StaticQuests, QuestTemplate,
                                                               &Tables::StaticQuestEntity::Id> {
 public:
  explicit QuestsTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown quests share one empty template.
  std::shared_ptr<QuestTemplate> GetOrDefault(uint16_t id, bool logWhenNotFound);
};

// The player's progress in a quest.
class PlayerQuest final : public RowWrapper<PlayerQuest, Tables::PlayerQuestRef> {
 public:
  // Never null. Unknown quests have an empty template.
  std::shared_ptr<QuestTemplate> Template() const;
};

enum class QuestsScreenCardState : int32_t { Available, RewardToClaim, Locked };

// The data for a quest's card. It keeps the progress from when it was created, so that a screen can
// animate the change.
struct QuestsScreenCardData final {
  explicit QuestsScreenCardData(std::shared_ptr<PlayerQuest> quest,
                                std::shared_ptr<QuestMilestone> milestone = nullptr);

  std::string Title() const { return QuestTemplate->Name(); }
  std::string Description() const { return QuestTemplate->Description(); }
  std::shared_ptr<HeroTemplate> HeroReward() const { return QuestTemplate->HeroReward(); }
  std::shared_ptr<ItemTemplate> ItemReward() const { return QuestTemplate->ItemReward(); }
  // The amount of the hero, or of the item if there is no hero.
  uint32_t RewardCount() const;

  const std::shared_ptr<PlayerQuest> Quest;
  const std::shared_ptr<QuestMilestone> Milestone;  // milestone that needs the quest; may be null
  const std::shared_ptr<Model::QuestTemplate> QuestTemplate;
  const uint16_t QuestId;
  const QuestsScreenCardState State;
  const int32_t ProgressFloor = 0;
  const int32_t Progress;
  const int32_t ProgressCap;
};

// All quests of the player: those with a reward to claim come first.
class PlayerQuests final : public Data::DictionaryDataCache<Tables::PlayerQuestRef, PlayerQuest> {
 public:
  using Card = std::shared_ptr<QuestsScreenCardData>;
  using Cards = std::vector<Card>;

  explicit PlayerQuests(Data::DataRoot& dataRoot);

  Cards GetQuests();
  Cards GetQuests(Tables::QuestType type);
  // The quests that the milestones of this type need, in the order of the milestones.
  Cards GetQuests(Tables::MilestoneType type);
  int32_t GetFinishedQuestCount(Tables::QuestType type);
  bool IsAnyQuestReadyToClaim(Tables::QuestType type);
  // `questId` is the id of the quest, not of the player's record.
  bool IsQuestFinished(uint16_t questId);
  bool IsQuestCollected(uint16_t questId);

 private:
  bool ShouldSkipDataObject(const Tables::PlayerQuestRef& quest) const override {
    return quest.IsDeleted();
  }
  void RefreshCache() override;
  // Null if the player doesn't have the quest.
  std::shared_ptr<PlayerQuest> FindQuest(uint16_t questId);

  Cards _cards;
  Base::OrderedMap<uint16_t, std::shared_ptr<PlayerQuest>> _byQuestId;
};

}  // namespace Brannick::Model
