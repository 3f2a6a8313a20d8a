/*
 * Turns quest rows into templates, player records and sorted screen cards. PlayerQuests rebuilds
 * its card list and its index by quest id together in RefreshCache, and its public queries bring
 * the cache up to date before they read either of them. A quest without a static row still gets a
 * card, because the template lookup falls back to a shared empty object.
 */
#include "model/quests/quests.h"

#include <algorithm>
#include <tuple>

#include "base/format.h"
#include "base/sort.h"
#include "model/events/milestones.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "model/records/missing_rows.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<QuestsTemplatesCache> registeredTemplates;
const Data::RegisteredObject<PlayerQuests> registeredQuests;

}  // namespace

std::string QuestTemplate::Name() const {
  return TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::string QuestTemplate::Description() const {
  return TranslatedText(Root(), Data().TranslatedDescription(), Data().Description());
}

// Id 0 in the row means that there is no hero reward and gives null. Any other id goes to the
// cache of hero templates, even if its row is missing.
std::shared_ptr<HeroTemplate> QuestTemplate::HeroReward() const {
  const uint16_t id = Data().RewardHero();
  return id == 0 ? nullptr : Root().HeroesTemplates().GetOrDefault(id, true);
}

std::shared_ptr<ItemTemplate> QuestTemplate::ItemReward() const {
  const uint16_t id = Data().RewardItem();
  return id == 0 ? nullptr : Root().ItemsTemplates().GetOrDefault(id, true);
}

std::shared_ptr<QuestTemplate> QuestsTemplatesCache::GetOrDefault(uint16_t id,
                                                                  bool logWhenNotFound) {
  if (auto found = Find(id)) return found;
  // IsFirstMiss records the id, so it must come second: a lookup with logging turned off then
  // doesn't use up the only warning for that id.
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<QuestTemplate>(id)) {
    GLog::Warning("Could not find quest template", {Base::Format("Quest template ID: {0}", id)});
  }
  return MissingRows::Of(_dataRoot).Get<QuestTemplate>();
}

std::shared_ptr<QuestTemplate> PlayerQuest::Template() const {
  return Root().QuestsTemplatesCache().GetOrDefault(Data().QuestId(), true);
}

// Fields are initialised in the order of their declaration, and the later ones read Quest and
// QuestTemplate. Those two must stay declared first. The parameter `quest` is already empty after
// the first move, so only the field may be used.
QuestsScreenCardData::QuestsScreenCardData(std::shared_ptr<PlayerQuest> quest,
                                           std::shared_ptr<QuestMilestone> milestone)
    : Quest(std::move(quest)),
      Milestone(std::move(milestone)),
      QuestTemplate(Quest->Template()),
      QuestId(Quest->Data().QuestId()),
      State(Quest->Data().IsFinished() ? QuestsScreenCardState::RewardToClaim
                                       : QuestsScreenCardState::Available),
      Progress(static_cast<int32_t>(Quest->Data().Progress())),
      ProgressCap(static_cast<int32_t>(QuestTemplate->Data().ProgressLimit())) {}

uint32_t QuestsScreenCardData::RewardCount() const {
  const Tables::StaticQuestEntity& row = QuestTemplate->Data();
  return row.RewardHero() != 0 ? row.RewardHeroAmount() : row.RewardItemAmount();
}

PlayerQuests::PlayerQuests(Data::DataRoot& dataRoot)
    : DictionaryDataCache(dataRoot, {Tables::StaticQuests::TypeName}) {}

void PlayerQuests::RefreshCache() {
  // Must run first, since the loop below reads Objects().
  DictionaryDataCache::RefreshCache();
  _cards.clear();
  _byQuestId.Clear();
  for (const auto& [id, quest] : Objects()) {
    _cards.push_back(std::make_shared<QuestsScreenCardData>(quest));
    // If several records have the same quest id, the first one stays in the index, though each
    // record gets its own card.
    if (!_byQuestId.Contains(quest->Data().QuestId())) {
      _byQuestId.Set(quest->Data().QuestId(), quest);
    }
  }
  // False sorts before true, so claimable quests lead whatever their display order: (false, 7)
  // comes before (true, 2). Cards with equal keys keep the order of Objects().
  const auto order = [](const Card& card) {
    return std::tuple(card->State != QuestsScreenCardState::RewardToClaim,
                      card->QuestTemplate->Data().DisplayOrder());
  };
  Base::StableSort(_cards, [&](const Card& a, const Card& b) { return order(a) < order(b); });
}

PlayerQuests::Cards PlayerQuests::GetQuests() {
  UpdateCacheIfNecessary();
  return _cards;
}

PlayerQuests::Cards PlayerQuests::GetQuests(Tables::QuestType type) {
  Cards cards = GetQuests();
  std::erase_if(cards,
                [&](const Card& card) { return card->QuestTemplate->Data().Type() != type; });
  return cards;
}

// Makes new cards on each call, since the cached ones have no milestone. Uses Find for the
// template, not GetOrDefault, so that a quest without a static row is left out instead of
// appearing as an empty card.
PlayerQuests::Cards PlayerQuests::GetQuests(Tables::MilestoneType type) {
  Cards cards;
  for (const auto& milestone : _dataRoot.QuestMilestones().GetMilestones(type)) {
    const uint16_t questId = milestone->Data().RequiredPointsQuest();
    const auto quest = FindQuest(questId);
    if (!quest || !_dataRoot.QuestsTemplatesCache().Find(questId)) continue;
    cards.push_back(std::make_shared<QuestsScreenCardData>(quest, milestone));
  }
  return cards;
}

int32_t PlayerQuests::GetFinishedQuestCount(Tables::QuestType type) {
  return static_cast<int32_t>(std::ranges::count(
      GetQuests(type), QuestsScreenCardState::RewardToClaim, &QuestsScreenCardData::State));
}

// State can't answer this, because it doesn't tell whether the reward has been collected.
bool PlayerQuests::IsAnyQuestReadyToClaim(Tables::QuestType type) {
  return std::ranges::any_of(GetQuests(type), [](const Card& card) {
    return card->Quest->Data().IsFinished() && !card->Quest->Data().IsCollected();
  });
}

bool PlayerQuests::IsQuestFinished(uint16_t questId) {
  const auto quest = FindQuest(questId);
  return quest && quest->Data().IsFinished();
}

bool PlayerQuests::IsQuestCollected(uint16_t questId) {
  const auto quest = FindQuest(questId);
  return quest && quest->Data().IsCollected();
}

std::shared_ptr<PlayerQuest> PlayerQuests::FindQuest(uint16_t questId) {
  // The index is only filled by RefreshCache, so a lookup without this could miss quests or return
  // old ones.
  UpdateCacheIfNecessary();
  const auto* const found = _byQuestId.Find(questId);
  return found ? *found : nullptr;
}

}  // namespace Brannick::Model
