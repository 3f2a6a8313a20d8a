#include "tests/robot/tours.h"

#include "app/contract/panel_type.h"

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
  const std::string heroes = "BottomMenu/Heroes";
  const std::string shop = "BottomMenu/Shop";
  const std::string explore = "BottomMenu/Explore";
  const std::string summon = "BottomMenu/Summon";
  const std::string fightEvent = "EventGridCollectionSlot[Lantern]/Card";
  const std::string bestScoreEvent = "EventGridCollectionSlot[Longest]/Card";
  const std::string heroesEvent = "EventGridCollectionSlot[Gathering]/Card";
  const std::string summonEvent = "EventGridCollectionSlot[Wanted]/Card";
  // Steps to the popup that asks for a rating. More important popups open first, so the player
  // comes home several times. He also fights several times, since he may lose.
  const Way fightAtHome = Repeated(1, {"Home/Battle", "Foot/Fight", "fight", "home"},
                                   Repeated(4, {heroes, "home"}, {}));
  const Way winLater = Repeated(1, {"sleep 400", "restart", "back", "back", "Window/Claim", "home"},
                                Repeated(3, fightAtHome, {}));
  const Way fightForHero{explore, "ExploreScreenPanel/Portal", "Content/Current/Battle",
                         "Foot/Fight"};
  static const std::vector<Tour> tours{
      {"Home",
       {.IsVeteran = true},
       {
           {DailyRewardsPopup, {"home"}},
           {EventWelcomePopup},
           {OfferInstancePopup},
           {MainScreen, {"home"}},
           {ConfirmationPopup, {"back"}},
           {Settings},
           {ChooseLanguage},
           {AccountManagement},
           {EditPlayerAvatar},
           {HeroCreation},
           {FriendsList},
           {FriendsInvite, {"Right/More/FriendsButton", "FriendsListPopup/Window/Invite"}},
           {MailBox},
           {MailBoxMessagePopup},
           {IdleRewardsPopup},
           {ItemTooltip},
           {HeroCardTooltipPopup},
           {TooltipWithMessage},
           {ItemsInventory},
           {MergeHeroShards,
            {"Right/ItemsInventory", "InventorySlotSelectableGridCollectionSlot[Marrok]/Item"}},
           {ExchangeIdleTokens,
            {"Right/ItemsInventory", "drag InventoryPanel/Items",
             "InventorySlotSelectableGridCollectionSlot[our]/Item"}},
           {Quests},
           // The steps to this popup also show a hero who is locked without the quest pass.
           {RewardsPopup,
            {"Right/Quests", "QuestsPanel/Tabs/Main", "QuestsPanel/Pass",
             "MilestonePairBehaviour[0]/Free/Ready"}},
           {QuestPassPopup, {"Right/Quests", "QuestsPanel/Tabs/Main", "QuestsPanel/Pass"}},
           {GamePassDetailsPopup,
            {"Right/Quests", "QuestsPanel/Tabs/Main", "QuestsPanel/Pass", "QuestPassPopup/Info"}},
           {RewardsEntriesTooltipPopup},
           {RewardsTooltip},
           {CyclicRewardsPopup, {"sleep 160", "restart", "home"}},
           {PlayerRecoveryPopup, {"reinstall", "home"}},
           {PlayerRecoveryPopup, {"reinstall", "home"}},
       }},
      {"Heroes",
       {.IsVeteran = true},
       {
           // Ten summons fill the player's deck.
           {SummonAnimation,
            {summonEvent, "SummonEventPanel/GoToSummon", "SummonPreviewScreen/SummonTen"}},
           // Each day, another expedition is open. The one in three days has a hero as its reward,
           // so the popup about a full deck can open.
           {Portal, {"sleep 72", "restart", "home", explore, "ExploreScreenPanel/Portal"}},
           {FullDeckPopup, fightForHero},
           // On the first visit, the player chose to fight anyway. This visit is for the other
           // buttons.
           {FullDeckPopup, fightForHero},
           // Using up a trained hero needs a confirmation.
           {AscendWarningPopup,
            {"Home/Battle", "Sheet/Sort", "FilterTooltip/Sorts/Power", "Sheet/Sort", "Foot/Upgrade",
             "Recommended/HeroSlotSelectableGridCollectionSlot[0]/HeroCard/Hint", "Skill/Train",
             "UpgradeSkillPanel/Upgrade", "home", heroes, "DeckTab/Team/Slots[0]",
             "HeroInstanceDetailsScreen/Ascend", "AscendScreen/Auto", "AutoAscendPopup/Ascend"}},
           {UpgradeCardsPanel,
            {"Home/Battle", "Sheet/Sort", "FilterTooltip/Sorts/Name", "FilterTooltip/Sorts/Stars",
             "FilterTooltip/Sorts/Power", "FilterTooltip/Colors/Red", "FilterTooltip/Colors/Green",
             "FilterTooltip/Colors/Blue", "FilterTooltip/Colors/Yellow",
             "FilterTooltip/Colors/Purple", "Sheet/Sort", "Foot/Upgrade"}},
           {MainScreen, {heroes}},
           {HeroInstanceDetails},
           {UpgradeSkill},
           {Ascend},
           {PreviewSingleHero},
           {AutoAscend},
           {CollectionTabHeroesDetailsPopup},
           {MainScreen,
            {heroes, "Team/Edit/Button", "DeckTab/Team/Slots[0]",
             "Deck/Grid/HeroSlotSelectableGridCollectionSlot[0]", "Edited/Done"}},
           // The unclaimed rewards of the ten summons include a hero.
           {BattleEventAwaitingRewardsPopup, {"restart", "home"}},
       }},
      {"Shop",
       {.IsVeteran = true},
       {
           {RewardsPopup, {shop, "Buttons/Gems", "Gems/OfferInstanceGridCollectionSlot[0]/Buy"}},
           {PurchaseConfirmation,
            {shop, "Buttons/Daily", "ShopItemSlotGridCollectionItem[4]/Buy"}},  // [4] is a hero
           {MainScreen, {shop}},
           {PurchaseConfirmation},
       }},
      {"Events",
       {.IsVeteran = true, .EnemyStrength = 0.2},
       {
           {BattleEventPanel, {fightEvent}},
           {OfferInstancePopup},
           {RewardsTooltip},
           {SpinEventPanel, {"EventGridCollectionSlot[Wheel]/Card"}},
           {BestScoreEventRulesPopup, {bestScoreEvent}},
           {BestScoreEventPanel},
           {CollectHeroesEventPanel, {heroesEvent, "collect"}},
           {CollectHeroesEventPopup, {heroesEvent, "collect", "GetHeroes"}},
           {SummonEventPanel, {summonEvent}},
           {SummonEventPanel, {summon, "SummonCardInstanceBehaviour/Event"}},
           {BattleEventRulesPopup,
            {fightEvent, "collect", "BattleEventPanel/Fight", "EventLock/Sign", "Foot/Fight",
             "back"}},
           {BestScoreEventVictory,
            {bestScoreEvent, "BestScoreEventPanel/Fight", "Foot/Fight", "fight"}},
           {BattleEventRanking,
            Repeated(
                7, {fightEvent, "collect", "BattleEventPanel/Fight", "Foot/Fight", "fight", "home"},
                {fightEvent, "collect", "Ranking/Open"})},
           {BattleEventAwaitingRewardsPopup, {"sleep 60", "restart", "home"}},
       }},
      // To reach all milestones of the event, the player needs thirty summons, gems, and room for
      // the heroes.
      {"Summons",
       {.IsVeteran = true},
       {
           {SummonAnimation,
            {heroes, "Foot/Level/LevelUp", "SelectMax", "Sheet/LevelUp", "back", shop,
             "Buttons/Gems", "Gems/OfferInstanceGridCollectionSlot[3]/Buy",
             "PurchaseConfirmationPopup/Yes", "home", summonEvent, "SummonEventPanel/GoToSummon",
             "SummonPreviewScreen/SummonTen"}},
           {SummonEventResetMilestonesPopup, Repeated(2,
                                                      {summonEvent, "SummonEventPanel/GoToSummon",
                                                       "SummonPreviewScreen/SummonTen", "home"},
                                                      {summonEvent, "collect"})},
           {SummonPreview, {summonEvent, "collect", "SummonEventPanel/GoToSummon"}},
       }},
      {"Modes",
       {.IsVeteran = true},
       {
           {MainScreen, {explore}},
           {ArenaRanking},
           {HelpPopup},
           {PvpPlayerDetailsPopup},
           {EditDefenseTeamPanel},
           {TowerPanel},
           {Portal},
           {BuyPortalSmashEnergyPopup},
           {Missions},
           {RewardsPopup},
           {MissionDetails, {explore, "ExploreScreenPanel/Missions", "MissionCard[Send]/Action"}},
           {MissionChancesTooltip},
           {BattlePause,
            {explore, "ExploreScreenPanel/Arena", "ArenaPanel/Challenge", "BattlePanel/ArenaEnergy",
             "Foot/Fight", "back", "BattlePanel/Pause"}},
           {ArenaAwaitingRewardsPopup,
            {explore, "ExploreScreenPanel/Arena", "ArenaPanel/Challenge", "Foot/Fight", "fight",
             "home", "sleep 30", "restart", "home", explore, "ExploreScreenPanel/Arena"}},
       }},
      {"Victory",
       {.IsVeteran = true, .EnemyStrength = 0.2},
       {
           {Battle, {"Home/Battle"}},
           {EditBattleSetPanel},
           {NewBattleItemPopup},
           {BattlePause, {"Home/Battle", "Foot/Fight", "back", "BattlePanel/Pause"}},
           {BattleVictory, {"Home/Battle", "Foot/Fight", "fight"}},
           {RateUsPopup},
           {RateUsPopup, winLater},
           {ItemTooltip, {"Ahead/Rewards/First/Item"}},
           {RateUsPopup, winLater},
       }},
      {"Defeat",
       {.IsVeteran = true, .EnemyStrength = 12},
       {
           // Revives the team until the player lacks the gems, which opens this popup. Each revival
           // costs twice as much as the one before.
           {OffersChainPopup,
            {"Home/Battle", "Foot/Fight", "fight", "BattleDefeatPanel/Revive", "fight",
             "BattleDefeatPanel/Revive", "fight", "BattleDefeatPanel/Revive", "fight",
             "BattleDefeatPanel/Revive", "fight", "BattleDefeatPanel/Revive", "fight",
             "BattleDefeatPanel/Revive", "fight", "BattleDefeatPanel/Revive"}},
           {BattleDefeat, {"Home/Battle", "Foot/Fight", "fight"}},
           // Visits the screen again, since the first visit ended when a tip led the player to
           // another screen.
           {BattleDefeat, {"Home/Battle", "Foot/Fight", "fight"}},
       }},
      {"Beginning",
       {.EnemyStrength = 0.2},
       {
           {MainScreen, {summon}},
           {SummonPreview, {summon, "SummonCardInstanceBehaviour[3]"}},
           {HeroTemplatePopup},
           {Dialogue},
           {PreviewSingleHero},
           {SummonAnimation},
           {IdleRewardsPopup, {"sleep 30", "restart", "home", "HomeScreenPanel/Chest"}},
           {NewHeroRewardPopup,
            {"sleep 30", "restart", "home", "HomeScreenPanel/Chest", "IdleRewardsPopup/Collect"}},
           {BattleVictory, {"Home/Battle", "Foot/Fight", "fight"}},
           {PlayerLevelPopup, Repeated(4, {"Home/Battle", "Foot/Fight", "fight", "home"}, {})},
           {MainScreen, {"home", "Events/Beginner"}},
           {MainScreen, {shop}},
       }},
      {"Tutorials",
       {.HasTutorials = true, .EnemyStrength = 0.3},
       {
           {TutorialTooltip, {"play"}},
           {TutorialLegendTooltip, {"play"}},
           {TutorialBlocksTooltip, {"play"}},
           {Intro, {"play"}},
           {Dialogue, {"play"}},
           {TutorialTooltip, {"play", "TutorialTooltipWithMessage/Bubble/Button", "TutorialSkip"}},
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
      {Reload, "comes only in a bad world"},
      {BugReporter, "is for developers"},
      {Tests, "is for developers"},
  };
  return screens;
}

namespace {

// Patterns of button names, each with the reason for its exception.
using Reasons = std::vector<std::pair<std::regex, std::string>>;

Reasons ReadReasons(std::initializer_list<std::pair<const char*, const char*>> texts) {
  Reasons reasons;
  for (const auto& [name, reason] : texts)
    reasons.emplace_back(std::string("(.*/)?") + name, reason);
  return reasons;
}

bool IsIn(const Reasons& reasons, const std::string& button) {
  return std::ranges::any_of(
      reasons, [&](const auto& each) { return std::regex_match(button, each.first); });
}

}  // namespace

bool MayStayUnpressed(const std::string& button) {
  static const Reasons reasons = ReadReasons({
      {"RateUsPopup/.*/Great", "whoever has sent what he thinks is asked no more"},
      {"NoEnergy/.*", "it comes only when the energy is used up"},
      {"SummonEventResetMilestonesPopup/Window/Close",
       "it comes once after thirty summons, and the other button closes it, too"},
  });
  return IsIn(reasons, button);
}

bool MayHaveNoEffect(const std::string& button) {
  static const Reasons reasons = ReadReasons({
      {R"(Slot \(#;#\))", "a tile without neighbours of its colour stays"},
      {R"((Tabs|BottomMenu|Buttons)/\w+)", "its page may be open"},
      {"TopMenu/Add(Gems|Energy)", "they may be for sale right here"},
      {R"((Colors|Sorts)/\w+)", "may be how the list is sorted"},
      {"Languages/.*/Row", "may be the language that is spoken"},
      {"FilterTooltip/ShowAll", "all may be shown already"},
      {"AscendScreen/List/Filter/.*/ColorFilterSlotSelectableGridCollectionSlot",
       "may be the colour that is shown"},
      {"AscendScreen/List/Heroes/.*/HeroSlotSelectableGridCollectionSlot",
       "a dark one can't be chosen"},
      {"AscendScreen/Material#", "nobody may fit there"},
      {"InventoryPanel/.*/InventorySlotSelectableGridCollectionSlot", "the battle set may be full"},
      {"(DeckTab|EditDefenseTeamPanel)/.*/HeroSlotSelectableGridCollectionSlot",
       "the team may be full"},
      {"SkillLevelSlotGridCollectionSlot", "may be the level that is shown"},
      {"SummonScreenHeroSlotGridCollectionSlot", "only the hero in the middle opens"},
      {"VanticPausePanel/Window/AllSound", "is only heard"},
      {"MissionDetailsPopup/Window/Autofill", "nobody may be free"},
      {"EditPlayerAvatarPopup/.*/AvatarSlotSelectableGridCollectionSlot",
       "may be the picture that is chosen"},
      {"SettingsPanel/Window/Rows/Help", "opens its page once in a while"},
      {"FriendsInvitePopup/Window/Invite", "the device asks whom to send it to"},
      {"Sets/(Left|Right)", "is dark at the last set"},
      {"MergeHeroShardsPopup/Window/(One|Several)/Merge(All)?",
       "is grey until there are enough shards"},
      {"((Battle)?Set/Row/Slot#|Team/Team/Slots)", "may be the chosen place"},
      {"Items/Bar/Item #", "may be empty"},
      {"BattlePanel/.*Heroes/Slots/Place/Ground/Free", "takes whom one chooses below"},
      {".*/Next/Panel/ToRow", "its row may be in view"},
      {R"((BuyPortalSmashEnergyPanel/Window/)?(Less|More)/\w+)", "there may be no less or more"},
      {"ExchangeIdleTokensPopup/Window/(Less|More|Slider|Use)",
       "may be at one end, or none is chosen"},
      {"OfferBanner/Go/ToShop", "may stand in the shop"},
      {"HomeScreenPanel/Team/Heroes/Touch", "the hero waves"},
      {"SummonAnimationScreen", "turns the cards, until all are turned"},
      {"MailBoxMessagePopup/.*/Message", "only links in a letter lead somewhere"},
      {"OfferLink/Front/Buy", "is locked until the one before it was bought"},
  });
  return IsIn(reasons, button);
}

bool MayPromiseElse(const std::string& button) {
  static const Reasons reasons = ReadReasons({
      {"SpinEventPanel/Spin", "one of many comes"},
      {"MailBoxPanel/ClaimAll/.*", "more letters are out of view"},
      {"GamePassDetailsPopup/.*/Buy/Button", "only what he has reached comes at once"},
      {"DailyRewardsPopup/.*/(States|Take)", "each day takes today's gift"},
      {"MilestonePairBehaviour/Lit/Light", "stands between two rewards"},
      {"BattleVictoryPanel/.*", "what it shows has come before"},
      {"(FullDeckPopup/Window|BattlePanel/Foot)/Fight", "the way there says what the fight costs"},
      {"IdleRewardsPopup/.*/Collect", "becomes more while he looks"},
      {".*AwaitingRewardsPopup/.*/Claim", "so does this over midnight"},
      {"PlayerRecoveryPopup/.*", "leads to another player"},
      {"EventWelcomePopup/.*/Go/Button", "leads to what the whole event may bring"},
  });
  return IsIn(reasons, button);
}

}  // namespace Robot
