#include "tests/robot/tours.h"

#include <algorithm>
#include <regex>

namespace Robot {

using enum Brannick::PanelType;

namespace {

using Way = std::vector<std::string>;

Way Repeated(int times, const Way& way, const Way& end) {
  Way whole;
  for (int i = 0; i < times; ++i)
    whole.insert(whole.end(), way.begin(), way.end());
  whole.insert(whole.end(), end.begin(), end.end());
  return whole;
}

}  // namespace

const std::vector<Tour>& Tours() {
  const std::string settings = "TopMenu/PlayerAvatar/Picture";
  const std::string heroes = "BottomMenu/Heroes";
  const std::string shop = "BottomMenu/Shop";
  const std::string explore = "BottomMenu/Explore";
  const std::string summon = "BottomMenu/Summon";
  const std::string hero = "DeckTab/Team/Slots[0]";
  const std::string ascend = "HeroInstanceDetailsScreen/Ascend";
  const std::string missions = "ExploreScreenPanel/Missions";
  const std::string fightEvent = "EventGridCollectionSlot[Lantern]/Card";
  const std::string bestScoreEvent = "EventGridCollectionSlot[Longest]/Card";
  const std::string heroesEvent = "EventGridCollectionSlot[Gathering]/Card";
  const std::string summonEvent = "EventGridCollectionSlot[Wanted]/Card";
  static const std::vector<Tour> tours{
      {"Home",
       {.IsFarOn = true},
       {
           {DailyRewardsPopup, {"home"}},
           {EventWelcomePopup, {shop, "home"}},

           {ConfirmationPopup, {"back"}},
           {Settings, {settings}},
           {ChooseLanguage, {settings, "SettingsPanel/Language"}},
           {AccountManagement, {settings, "SettingsPanel/Account"}},
           {EditPlayerAvatar, {settings, "SettingsPanel/Avatar"}},
           {HeroCreation, {settings, "SettingsPanel/EditName"}},
           {FriendsList, {"FriendsButton"}},
           {FriendsInvite, {"FriendsButton", "FriendsListPopup/Invite"}},
           {MailBox, {"Right/MailBox"}},
           {MailBoxMessagePopup, {"Right/MailBox", "MailBoxPanel/MessageSlotBehaviour[0]"}},
           {IdleRewardsPopup, {"HomeScreenPanel/Chest"}},
           {ItemTooltip, {"Ahead/Items/Item[0]"}},
           {HeroCardTooltipPopup, {"Ahead/Rewards/First/Hero"}},
           {TooltipWithMessage, {"Ahead/Rewards/First/Hero", "HeroCardTooltipPopup/Card/Class"}},
           {ItemsInventory, {"Right/ItemsInventory"}},
           {ExchangeIdleTokens,
            {"Right/ItemsInventory", "drag InventoryPanel/Items",
             "InventorySlotSelectableGridCollectionSlot[our]/Use/Green"}},
           {MergeHeroShards,
            {"Right/ItemsInventory",
             "InventorySlotSelectableGridCollectionSlot[Marrok]/Use/Green"}},
           {Quests, {"Right/Quests"}},
           {QuestPassPopup, {"Right/Quests", "QuestsPanel/Pass"}},
           {RewardsEntriesTooltipPopup,
            {"Right/Quests", "QuestsPanel/Tabs/Daily",
             "QuestMilestoneGridCollectionSlot[2]/Tile/Rewards"}},
           {CyclicRewardsPopup, {"sleep 160", "restart", "home"}},
           {PlayerRecoveryPopup, {"reinstall", "home"}},
       }},
      {"Heroes",
       {.IsFarOn = true},
       {
           {HeroInstanceDetails, {heroes, hero}},
           {UpgradeSkill, {heroes, hero, "HeroInstanceGridItem[0]/Skill/Train/Button"}},
           {Ascend, {heroes, hero, ascend}},
           {PreviewSingleHero, {heroes, hero, ascend, "AscendScreen/Hero/Shown/Touch"}},
           {AutoAscend, {heroes, hero, ascend, "AscendScreen/Auto"}},
           {AscendWarningPopup,
            {heroes, hero, ascend, "AscendScreen/Auto", "AutoAscendPopup/Ascend"}},
           {CollectionTabHeroesDetailsPopup,
            {heroes, "Tabs/Collection", "CollectionTabGridCollectionSlot[1]"}},
           {FullDeckPopup, {"Home/Battle", "Foot/Fight"}},
           {UpgradeCardsPanel, {"Home/Battle", "Foot/Upgrade"}},
       }},
      {"Shop",
       {.IsFarOn = true},
       {
           {PurchaseConfirmation,
            {shop, "ShopScreenPanel/Buttons/Daily", "ShopItemSlotGridCollectionItem[0]/Buy"}},
           {OfferInstancePopup, {"OfferMiniature[0]"}},

           {RewardsPopup, {shop, "Buttons/Gems", "Gems/OfferInstanceGridCollectionSlot[0]/Buy"}},

       }},
      {"Events",
       {.IsFarOn = true, .EnemyStrength = 0.2},
       {
           {BattleEventPanel, {fightEvent}},
           {BattleEventRulesPopup,
            {fightEvent, "BattleEventPanel/Fight", "Foot/Fight", "FullDeckPopup/Fight", "back"}},
           {RewardsTooltip, {fightEvent, "Milestone[0]/Kind/Chest"}},
           {SpinEventPanel, {"EventGridCollectionSlot[Wheel]/Card"}},
           {BestScoreEventRulesPopup, {bestScoreEvent}},
           {BestScoreEventPanel, {bestScoreEvent, "back"}},
           {BestScoreEventVictory,
            {bestScoreEvent, "BestScoreEventPanel/Fight", "Foot/Fight", "FullDeckPopup/Fight",
             "fight"}},
           {CollectHeroesEventPanel, {heroesEvent, "collect"}},
           {CollectHeroesEventPopup, {heroesEvent, "GetHeroes"}},
           {SummonEventPanel, {summonEvent}},
           {BattleEventRanking, Repeated(7,
                                         {fightEvent, "BattleEventPanel/Fight", "Foot/Fight",
                                          "FullDeckPopup/Fight", "fight", "home"},
                                         {fightEvent, "collect", "Ranking/Open"})},
           {BattleEventAwaitingRewardsPopup, {"sleep 60", "restart", "home"}},
       }},
      // A whole round of its milestones takes thirty summons, with gems and room for the heroes.
      {"Summons",
       {.IsFarOn = true},
       {
           {MainScreen, {heroes, "Foot/Level/LevelUp", "SelectMax", "Sheet/LevelUp", "back"}},
           {RewardsPopup,
            {shop, "Buttons/Gems", "Gems/OfferInstanceGridCollectionSlot[3]/Buy",
             "PurchaseConfirmationPopup/Yes"}},
           {SummonEventResetMilestonesPopup, Repeated(3,
                                                      {summonEvent, "SummonEventPanel/GoToSummon",
                                                       "SummonPreviewScreen/SummonTen", "home"},
                                                      {summonEvent, "collect"})},
       }},
      {"Modes",
       {.IsFarOn = true},
       {
           {ArenaRanking, {explore, "ExploreScreenPanel/Arena"}},
           {HelpPopup, {explore, "ExploreScreenPanel/Arena", "ArenaPanel/Help"}},
           {PvpPlayerDetailsPopup,
            {explore, "ExploreScreenPanel/Arena", "ArenaRankingGridCollectionSlot[1]/Info"}},
           {EditDefenseTeamPanel, {explore, "ExploreScreenPanel/Arena", "ArenaPanel/Defence"}},
           {TowerPanel, {explore, "ExploreScreenPanel/Tower", "collect"}},
           {Portal, {explore, "PortalExpeditionCardBehaviour[0]"}},
           {BuyPortalSmashEnergyPopup,
            {explore, "PortalExpeditionCardBehaviour[0]", "PortalPanel/Tickets"}},
           {Missions, {explore, missions}},
           {MissionDetails, {explore, missions, "MissionCard[Send]/Action"}},
           {MissionChancesTooltip, {explore, missions, "Missions/Hint"}},
           {ArenaAwaitingRewardsPopup,
            {explore, "ExploreScreenPanel/Arena", "ArenaPanel/Challenge", "Foot/Fight",
             "FullDeckPopup/Fight", "fight", "home", "sleep 30", "restart", "home", explore,
             "ExploreScreenPanel/Arena"}},
           {GamePassDetailsPopup,
            {explore, missions, "MissionsPanel/Tabs/Rewards",
             "MilestonePairBehaviour[0]/Premium/Lock"}},
       }},
      {"Victory",
       {.IsFarOn = true, .EnemyStrength = 0.2},
       {
           {Battle, {"Home/Battle"}},
           {EditBattleSetPanel, {"Home/Battle", "Bar/Item 1"}},
           {NewBattleItemPopup, {"Home/Battle", "Foot/Fight", "FullDeckPopup/Fight"}},
           {BattlePause,
            {"Home/Battle", "Foot/Fight", "FullDeckPopup/Fight", "back", "BattlePanel/Pause"}},
           {BattleVictory, {"Home/Battle", "Foot/Fight", "FullDeckPopup/Fight", "fight"}},
           {RateUsPopup, {"home"}},
       }},
      {"Defeat",
       {.EnemyStrength = 12},
       {
           {BattleDefeat, {"Home/Battle", "Foot/Fight", "fight"}},
           {OffersChainPopup,
            {"Home/Battle", "Foot/Fight", "fight", "BattleDefeatPanel/Revive", "fight",
             "BattleDefeatPanel/Revive", "fight", "BattleDefeatPanel/Revive"}},
       }},
      {"Beginning",
       {.EnemyStrength = 0.2},
       {
           {SummonPreview, {summon, "SummonCardInstanceBehaviour[3]"}},
           {HeroTemplatePopup,
            {summon, "SummonCardInstanceBehaviour[3]", "SummonPreviewScreen/Foot/Stats"}},
           {NewHeroRewardPopup, {"sleep 30", "restart", "home"}},
           {PreviewSingleHero, {summon, "SummonCardInstanceBehaviour[0]"}},
           {SummonAnimation,
            {summon, "SummonCardInstanceBehaviour[3]", "SummonPreviewScreen/Summon"}},
           {BattleVictory, {"Home/Battle", "Foot/Fight", "fight"}},
           {PlayerLevelPopup, Repeated(4, {"Home/Battle", "Foot/Fight", "fight", "home"}, {})},
       }},
      {"Tutorials",
       {.HasTutorials = true, .EnemyStrength = 0.3},
       {
           {TutorialTooltip, {"play"}},
           {TutorialLegendTooltip, {"play"}},
           {TutorialBlocksTooltip, {"play"}},
           {Dialogue, {"play"}},
       }},
  };
  return tours;
}

const std::map<Brannick::PanelType, std::string>& ScreensWithoutTour() {
  static const std::map<Brannick::PanelType, std::string> screens{
      {Unknown, "has no screen"},
      {Other, "has no screen"},
      {Loading, "has no screen"},
      {BottomMenu, "has no screen"},
      {Marketplace, "has no screen"},
      {EventsOverview, "has no screen"},
      {Arena, "has no screen"},
      {Boss, "has no screen"},
      {PortalSelectedExpedition, "has no screen"},
      {Intro, "waits for a story that opens it"},
      {Reload, "comes only in a bad world"},
      {BugReporter, "is for developers"},
      {Tests, "is for developers"},
  };
  return screens;
}

bool MayHaveNoEffect(const std::string& button) {
  static const std::vector<std::pair<std::regex, std::string>> reasons = [] {
    std::vector<std::pair<std::regex, std::string>> list;
    for (const auto& [name, reason] : std::initializer_list<std::pair<const char*, const char*>>{
             {R"(Slot \(#;#\))", "a tile without neighbours of its colour stays"},
             {R"((Tabs|BottomMenu|Buttons)/\w+)", "its page may be open"},
             {"TopMenu/AddGems", "they may be for sale right here"},
             {R"((Colors|Sorts)/\w+)", "may be how the list is sorted"},
             {"Languages/.*/Row", "may be the language that is spoken"},
             {"FilterTooltip/ShowAll", "all may be shown already"},
             {"AscendScreen/List/Filter/.*/ColorFilterSlotSelectableGridCollectionSlot",
              "may be the colour that is shown"},
             {"SkillLevelSlotGridCollectionSlot", "may be the level that is shown"},
             {"EditPlayerAvatarPopup/.*/AvatarSlotSelectableGridCollectionSlot",
              "may be the picture that is chosen"},
             {"SettingsPanel/Window/Help", "opens its page once in a while"},
             {"FriendsInvitePopup/Window/Invite", "the device asks whom to send it to"},
             {"Sets/(Left|Right)", "is dark at the last set"},
             {"MergeHeroShardsPopup/Window/(One|Several)/Merge(All)?",
              "is grey until there are enough shards"},
             {"((Battle)?Set/Row/Slot#|EditDefenseTeamPanel/Team/Team/Slots)",
              "may be the chosen place"},
             {"Items/Bar/Item #", "may be empty"},
             {"BattlePanel/.*Heroes/Slots/Place/Ground/Free", "takes whom one chooses below"},
             {".*/Next/Panel/ToRow", "its row may be in view"},
             {R"((BuyPortalSmashEnergyPanel/Window/)?(Less|More)/\w+)",
              "there may be no less or more"},
             {"ExchangeIdleTokensPopup/Window/(Less|More|Slider|Use)",
              "may be at one end, or none is chosen"},
             {"OfferBanner/Go/ToShop", "may stand in the shop"},
             {"HomeScreenPanel/Team/Heroes", "the hero waves"},
             {"SummonAnimationScreen", "turns the cards, until all are turned"},
             {"OfferLink/Front/Buy", "is locked until the one before it was bought"},
         })
      list.emplace_back(std::string("(.*/)?") + name, reason);
    return list;
  }();
  return std::ranges::any_of(
      reasons, [&](const auto& each) { return std::regex_match(button, each.first); });
}

}  // namespace Robot
