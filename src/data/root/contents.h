/*
 * Lists the objects of the data root once, as a macro that takes another macro, and declares their
 * classes and the table classes without defining them. DataRoot expands the list for its error
 * messages, so an entry's position must match its Place: the first entry is place 0. The place
 * also decides what an object's constructor can read, as DataRoot::Object throws for objects that
 * aren't made yet. Code that calls a method of a listed class also needs the header that defines
 * it.
 */
#pragma once

#include "data/tables/table_names.h"

// The objects that the data root makes from its tables, each with the name of its property and its
// class. They are created and notified of changes in this order.
#define EACH_DATA_OBJECT(USE)                                              \
  USE(HeroesTemplates, Model::HeroesTemplatesCache)                        \
  USE(Levels, Model::LevelsCache)                                          \
  USE(ItemsTemplates, Model::ItemsTemplatesCache)                          \
  USE(Loots, Model::LootsCache)                                            \
  USE(CurrentPlayerItemsInventory, Model::ItemsInventory)                  \
  USE(EnemiesTemplates, Model::EnemiesTemplatesCache)                      \
  USE(GridTilesCache, Setup::GridTilesCache)                               \
  USE(HeroesExpsCache, Model::HeroesExpsCache)                             \
  USE(HeroesInventory, Model::HeroesInventory)                             \
  USE(HeroesTeams, Model::HeroesTeams)                                     \
  USE(PlayerExps, Model::PlayerExpsCache)                                  \
  USE(BattleSets, Model::BattleSetsModel)                                  \
  USE(CurrentPlayer, Model::CurrentPlayer)                                 \
  USE(SkillsEffectsCache, Setup::SkillsEffectsCache)                       \
  USE(SkillsCache, Setup::SkillsCache)                                     \
  USE(PlayerMissionsCache, Model::PlayerMissionsCache)                     \
  USE(MissionTemplatesCache, Model::MissionTemplatesCache)                 \
  USE(MissionsBuildingSettingsCache, Model::MissionsBuildingSettingsCache) \
  USE(QuestsTemplatesCache, Model::QuestsTemplatesCache)                   \
  USE(PlayerQuests, Model::PlayerQuests)                                   \
  USE(BattleStatusesCache, Setup::BattleStatusesCache)                     \
  USE(SkillLevelsCache, Setup::SkillLevelsCache)                           \
  USE(GraphicFilesCache, Data::GraphicFilesCache)                          \
  USE(ClientStringsCache, Model::ClientStringsCache)                       \
  USE(HeroesClassesNamesCache, Model::HeroesClassesNamesCache)             \
  USE(ShopItemsSlotsCache, Model::ShopItemsSlotsCache)                     \
  USE(PlayerShopRowsCache, Model::PlayerShopRowsCache)                     \
  USE(QuestMilestones, Model::QuestMilestones)                             \
  USE(PlayerMilestones, Model::PlayerMilestones)                           \
  USE(HeroAscendRulesCache, Model::HeroAscendRulesCache)                   \
  USE(OfferTemplatesCache, Model::OfferTemplatesCache)                     \
  USE(PlayerOffersCache, Model::PlayerOffersCache)                         \
  USE(OfferRewardMultipliersCache, Model::OfferRewardMultipliersCache)     \
  USE(AscendAutoFill, Model::AscendAutoFill)                               \
  USE(PreserveScreensCache, Model::PreserveScreensCache)                   \
  USE(LevelTiersCache, Model::LevelTiersCache)                             \
  USE(PlayerLevelsCache, Model::PlayerLevelsCache)                         \
  USE(LevelTypesCache, Model::LevelTypesCache)                             \
  USE(ExpeditionsCache, Model::ExpeditionsCache)                           \
  USE(UnreadMessagesCache, Model::UnreadMessagesCache)                     \
  USE(MessagesCache, Model::MessagesCache)                                 \
  USE(TutorialsCache, Model::TutorialsCache)                               \
  USE(TutorialsStateCache, Model::TutorialsStateCache)                     \
  USE(OfferSectionsCache, Model::OfferSectionsCache)                       \
  USE(DailyBonusesCache, Model::DailyBonusesCache)                         \
  USE(EventsCache, Model::EventsCache)                                     \
  USE(EventsProgressCache, Model::EventsProgressCache)                     \
  USE(DialoguesCache, Model::DialoguesCache)                               \
  USE(ChaptersCache, Model::ChaptersCache)                                 \
  USE(RankingsCache, Model::RankingsCache)                                 \
  USE(BattleCombosCache, Setup::BattleCombosCache)                         \
  USE(AwaitingRewardsCache, Model::AwaitingRewardsCache)                   \
  USE(SpinsCache, Model::SpinsCache)                                       \
  USE(SpinsResultCache, Model::SpinsResultCache)                           \
  USE(PlayerFriendsCache, Model::PlayerFriendsCache)                       \
  USE(PvpLeagueTemplatesCache, Model::PvpLeagueTemplatesCache)             \
  USE(PlayerPvpDataCache, Model::PlayerPvpDataCache)                       \
  USE(LevelsGridCache, Setup::LevelsGridCache)                             \
  USE(HomeComicCloudsCache, Model::HomeComicCloudsCache)                   \
  USE(TutorialsStepsCache, Model::TutorialsStepsCache)                     \
  USE(LuaScriptsCache, Model::LuaScriptsCache)

namespace Brannick {

namespace Tables {
// Declares one class for each name in the two table lists. A name added to either list is thus
// declared here without a further edit.
#define DECLARE(Name) class Name;
// DataRoot holds one instance of each of these root tables, but a whole dictionary by id for each
// record type below.
EACH_ROOT_TABLE(DECLARE)
EACH_RECORD_TABLE(DECLARE)
#undef DECLARE
}  // namespace Tables

namespace Data {
// The list spells this class as Data::GraphicFilesCache, so the declaration must stay in this
// namespace. In another one it would declare a different class.
class GraphicFilesCache;
}  // namespace Data
namespace Model {
class AscendAutoFill;
class AwaitingRewardsCache;
// Its property is BattleSets, without the suffix of the class. An error from DataRoot::Object
// shows the property's name, not this one.
class BattleSetsModel;
class ChaptersCache;
class ClientStringsCache;
class CurrentPlayer;
class DailyBonusesCache;
class DialoguesCache;
class EnemiesTemplatesCache;
class EventsCache;
class EventsProgressCache;
class ExpeditionsCache;
class HeroAscendRulesCache;
class HeroesClassesNamesCache;
class HeroesExpsCache;
class HeroesInventory;
class HeroesTeams;
// First in the list, at place 0. While it is constructed, the root has no other object yet, so
// asking for one throws. Tables can already be read, because the root creates its contents before
// its objects.
class HeroesTemplatesCache;
class HomeComicCloudsCache;
// Listed as CurrentPlayerItemsInventory at place 4, after ItemsTemplatesCache at place 2. Its
// constructor may thus ask the root for the templates, but not the other way round.
class ItemsInventory;
class ItemsTemplatesCache;
class LevelTiersCache;
class LevelTypesCache;
class LevelsCache;
class LootsCache;
// Last in the list, at place 60. It is made after the other objects and destroyed before them,
// since the root removes its objects from the back.
class LuaScriptsCache;
class MessagesCache;
class MissionTemplatesCache;
class MissionsBuildingSettingsCache;
class OfferRewardMultipliersCache;
class OfferSectionsCache;
class OfferTemplatesCache;
class PlayerExpsCache;
class PlayerFriendsCache;
class PlayerLevelsCache;
class PlayerMilestones;
// Listed just before MissionTemplatesCache, at place 15 against 16, so its constructor can't get
// the templates from the root. Asking for them once the root is complete doesn't depend on the
// order.
class PlayerMissionsCache;
class PlayerOffersCache;
class PlayerPvpDataCache;
class PlayerQuests;
class PlayerShopRowsCache;
class PreserveScreensCache;
class PvpLeagueTemplatesCache;
class QuestMilestones;
class QuestsTemplatesCache;
class RankingsCache;
class ShopItemsSlotsCache;
class SpinsCache;
class SpinsResultCache;
class TutorialsCache;
class TutorialsStateCache;
class TutorialsStepsCache;
class UnreadMessagesCache;
}  // namespace Model
namespace Setup {
// The list mixes the Setup classes with the Model classes, so the grouping and the alphabetical
// order of these declarations say nothing about the order of creation.
class BattleCombosCache;
class BattleStatusesCache;
class GridTilesCache;
class LevelsGridCache;
class SkillLevelsCache;
class SkillsCache;
class SkillsEffectsCache;
}  // namespace Setup

}  // namespace Brannick
