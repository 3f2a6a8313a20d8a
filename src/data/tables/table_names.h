#pragma once

// The types of tables that the server sends. The order of the lists is fixed.

// clang-format off
// The client keeps only the last table of each of these types.
#define EACH_ROOT_TABLE(USE)                                  \
  USE(Pong) USE(StaticDataCrc) USE(StaticDataGlobalCrc)       \
  USE(CheckName) USE(Rewards) USE(GameSettings)               \
  USE(ConsoleMsg) USE(WorldState) USE(BattleSetup) USE(Alert) \
  USE(UpcomingMaintenance) USE(FilesWithQuality)              \
  USE(FilesUpdate) USE(IdleRewards) USE(PaymentStatus)        \
  USE(ActiveExpeditions) USE(FutureExpeditions)               \
  USE(RankingLadder) USE(VersionedDrafts) USE(SpinResult)     \
  USE(BattleBestScoreDetails) USE(UrlConfig) USE(PlayerLogin) \
  USE(PlayerPreview) USE(NextReviveCost) USE(UnreadMessages)  \
  USE(PlayerHeroCollection) USE(StaticLevels)                 \
  USE(StaticLevelGrids) USE(StaticLevelTiles)                 \
  USE(StaticHeroes) USE(StaticEnemies) USE(StaticLoots)       \
  USE(StaticItems) USE(StaticSummons) USE(StaticHeroExps)     \
  USE(StaticPlayerExps) USE(StaticSkills)                     \
  USE(StaticSkillEffects) USE(StaticQuests)                   \
  USE(StaticMissions) USE(StaticMissionSettings)              \
  USE(StaticSkillLevels) USE(StaticBattleStatusSettings)      \
  USE(StaticClientStrings) USE(StaticMilestones)              \
  USE(StaticShopRows) USE(StaticHeroAscendRules)              \
  USE(StaticOffers) USE(StaticOfferSections)                  \
  USE(StaticLevelTiers) USE(StaticSettingsLevelTypes)         \
  USE(StaticMagicPathNodes) USE(StaticSettingsClassNames)     \
  USE(StaticMagicPathBonuses) USE(StaticTutorials)            \
  USE(StaticTutorialSteps) USE(StaticTutorialLuaScripts)      \
  USE(StaticCyclicNotifications) USE(StaticDialogues)         \
  USE(StaticDailyBonuses) USE(StaticEvents)                   \
  USE(StaticBattleComboSettings) USE(StaticSpins)             \
  USE(StaticOfferDisplayConfigs) USE(StaticPvpLeagues)        \
  USE(StaticOfferRewardsMultipliers) USE(StaticChapters)      \
  USE(StaticHomeComicClouds)

// Records, which the client stores by their ids.
#define EACH_RECORD_TABLE(USE)                       \
  USE(Player) USE(PlayerHeroRef) USE(PlayerItemRef)  \
  USE(PlayerQuestRef) USE(PlayerMissionRef)          \
  USE(PlayerMilestoneRef) USE(PlayerShopRowRef)      \
  USE(PlayerOfferRef) USE(PlayerLevelRef)            \
  USE(PlayerMessageRef) USE(PlayerMagicPathBonusRef) \
  USE(PlayerTutorialRef) USE(PlayerEventRef)         \
  USE(PlayerAwaitingRewardRef) USE(PlayerFriendRef)  \
  USE(PlayerPvpRef)
// clang-format on
