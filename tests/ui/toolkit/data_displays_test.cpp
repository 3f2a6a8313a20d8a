/*
 * Checks the small displays that turn game data and downloaded files into something visible, such
 * as pictures, skeletons, badges, currency counters and progress bars. Most tests build components
 * from layout text, hand them data and then compare what they show. Files come from a test loader,
 * which lets a test decide when a file arrives and count loads and references. Tables are either
 * received, which updates the displays at once, or stored first and announced afterwards. Steps of
 * the runtime stand for frames, and some changes only take effect in the next one.
 */
#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "model/heroes/enemies_templates.h"
#include "model/player/seen_badges.h"
#include "platform/content/content.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/scene/unused_assets.h"
#include "platform/ui/label.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/model/model_services.h"
#include "ui/toolkit/assets/bundle_loader.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/configs/lookup_configs.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/items/item_displays.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DataDisplaysTest : public testing::Test, protected ModelServices {
 protected:
  DataDisplaysTest() {
    TestGameMaster::Use(Services);
    Services.SetAssetsLoader(&_assets.Loader);
  }
  template <class T>
  T& Read(const std::string& layout) {
    return *Platform::ReadObject(layout, "test").Get<T>();
  }
  // Ends each text with a semicolon, so "100;" means exactly one label with that text.
  static std::string TextBelow(const Platform::Component& component) {
    std::string texts;
    for (const auto* const label : component.Object().GetAllInChildren<Platform::Label>())
      texts += label->Text() + ";";
    return texts;
  }
  Ostrel::Vantic::Assets::TestAssets _assets;
};

// Loads the file of an item. In this test, items are numbers, and the last digit is the file's id.
class NumberLoader : public BundleLoader<uint64_t, Platform::Label> {
 public:
  std::string Setups;

 protected:
  uint64_t GetFileId(const uint64_t& item) override { return item % 10; }
  void SetupBundle(const uint64_t& item, Platform::Label& label) override {
    Setups += label.Text() + std::to_string(item) + " ";
  }
};
// Registers the class before the tests run, since the layout text refers to it by name.
const Platform::Registered<NumberLoader> registered;

std::shared_ptr<Platform::Template> Layout(const std::string& text) {
  return Platform::Template::Read("object \"Card\" { Label { _text: \"" + text + "\" } }", text);
}

TEST_F(DataDisplaysTest, DownloadedLayoutsShowTheLatestItem) {
  auto& loader = Read<NumberLoader>("object \"Loader\" { NumberLoader {} }");
  // Items 11 and 21 share file 1, so there is one load, and when the file arrives only 21 is set
  // up. Item 31 reuses the loaded layout at once. The file's second version is then set up with
  // the current item, which gives b31.
  loader.LoadBundleAsync(11);
  loader.LoadBundleAsync(21);
  EXPECT_EQ(_assets.Loads(1), 1);
  _assets.Set(1, Layout("a"));
  loader.LoadBundleAsync(31);
  _assets.Set(1, Layout("b"));
  EXPECT_EQ(std::exchange(loader.Setups, {}), "a21 a31 b31 ");

  // Item 0 has the file id 0, which means no file. The instance is gone at once, but the reference
  // to file 1 is only checked after a step.
  loader.LoadBundleAsync(0);
  EXPECT_EQ(loader.ItemInstance(), nullptr);
  Runtime.Step(0);
  EXPECT_EQ(_assets.References(1), 0);
  loader.LoadBundleAsync(41);
  EXPECT_EQ(loader.Setups, "b41 ");

  // This layout has no label, so it can't be set up. The file must be released and the useless
  // instance removed.
  _assets.Set(2, Platform::Template::Read("object \"Card\" {}", "other"));
  loader.LoadBundleAsync(12);
  EXPECT_EQ(_assets.References(2), 0);
  Runtime.Step(0);
  EXPECT_EQ(loader.Object().ChildCount(), 0);
}

TEST_F(DataDisplaysTest, APlayerWithoutAPictureDoesNotKeepThePreviousOne) {
  auto& avatar = Read<PlayerAvatarBehaviour>("object \"Player\" { PlayerAvatarBehaviour {} }");
  // The picture never arrives in this test, so the reference already counts while the file is
  // loading.
  avatar.Setup("Mira", 7);
  EXPECT_EQ(_assets.References(7), 1);
  avatar.Setup("Odo", 0);
  EXPECT_EQ(_assets.References(7), 0);
}

class FiguresTest : public DataDisplaysTest {
 protected:
  FiguresTest() {
    Store<Tables::StaticHeroes>("{Collection: [{Id: 5, BodyFile: 50}]}");
    Store<Tables::StaticEnemies>("{Collection: [{Id: 5, BodyFile: 60}]}");
    Notify();
    _skeleton->Motions.push_back({"Idle", 1, {}});
  }
  // The members are initialized in this order, after the base has installed the assets loader and
  // before the constructor body stores the tables. The figure is found through the loader, so it
  // has to come second.
  HeroSkeletonGraphicLoader& _loader = Read<HeroSkeletonGraphicLoader>(
      "object \"Hero\" { HeroSkeletonGraphicLoader { _skeleton: \"./Figure\" } object \"Figure\" { "
      "SkeletonGraphic {} } }");
  const Platform::SkeletonGraphic& _figure =
      *_loader.Object().GetInChildren<Platform::SkeletonGraphic>(true);
  const std::shared_ptr<Platform::SkeletonData> _skeleton =
      std::make_shared<Platform::SkeletonData>();
};

TEST_F(FiguresTest, AHeroAndAnEnemyWithTheSameIdDiffer) {
  const auto other = std::make_shared<Platform::SkeletonData>();
  _assets.Set(50, _skeleton);
  _assets.Set(60, other);
  _loader.LoadHero(5, nullptr);
  EXPECT_EQ(_figure.Data(), _skeleton);
  EXPECT_TRUE(_figure.Object().IsActive());
  _loader.LoadEnemy(5, nullptr);
  EXPECT_EQ(_figure.Data(), other);
  EXPECT_EQ(_assets.References(50), 0);
  _loader.LoadEnemy(5, nullptr);
  EXPECT_EQ(_assets.Loads(60), 1);
  _loader.UnloadUnusedAssets();
  EXPECT_EQ(_assets.References(60), 0);
}

TEST_F(FiguresTest, AFailedFigureIsLoadedAgain) {
  // A null file plays the part of a failed download. The failure must not be remembered, and the
  // single reference at the end shows that the failed try left none behind.
  _assets.Set(50, nullptr);
  _loader.LoadHero(5, nullptr);
  EXPECT_FALSE(_figure.Object().IsActive());
  _assets.Set(50, _skeleton);
  _loader.LoadHero(5, nullptr);
  EXPECT_EQ(_figure.Data(), _skeleton);
  EXPECT_EQ(_assets.References(50), 1);
}

// One card shows several enemies in turn. The file of an enemy may arrive when the card already
// shows the next one.
TEST_F(FiguresTest, ReplaceMissingPortraitsOfEnemies) {
  Receive<Tables::StaticEnemies>(
      "{Collection: [{Id: 1, AvatarFile: 10, BodyFile: 60}, {Id: 2, BodyFile: 61}, {Id: 3}]}");
  auto& card = Read<EnemyInstanceCard>(R"(object "Card" {
      EnemyInstanceCard { _portrait: "./Face" _skeletonGraphicLoader: "./Figure" _icon: none _nameLabel: none }
      object "Face" { OstrelImage {} }
      object "Figure" {
        HeroSkeletonGraphicLoader { _skeleton: "./Skeleton" }
        object "Skeleton" { active: false SkeletonGraphic {} } } })");
  // File 61 is delivered after each setup, whoever is shown by then. For enemy 1 it is the late
  // file of enemy 2 and must not bring up the skeleton. The result joins the names of the visible
  // parts, so two parts at once would give a longer text.
  const auto shown = [&](uint16_t enemy) {
    card.Setup(DataRoot.EnemiesTemplates().Find(enemy));
    _assets.Set(61, _skeleton);
    std::string parts;
    for (const auto* const part : card.Object().GetAllInChildren<Platform::Graphic>())
      parts += part->Object().Name();
    return parts;
  };
  card.Setup(DataRoot.EnemiesTemplates().Find(2));
  EXPECT_EQ(shown(1), "Face");
  EXPECT_EQ(shown(2), "Skeleton");
  EXPECT_EQ(shown(3), "");
  EXPECT_EQ(shown(1), "Face");
}

TEST_F(FiguresTest, AreKeptForDialogues) {
  SkeletonDataAssetCache cache(Services);
  std::vector<std::shared_ptr<Platform::SkeletonData>> given;
  const auto take = [&](const auto& data) { given.push_back(data); };
  // Hero 5 leads to file 50, so both calls want the same skeleton. The first waits for the file
  // and the second is answered at once.
  cache.LoadAndGetHeroSkeletonAnimation(5, take);
  EXPECT_THAT(given, IsEmpty());
  _assets.Set(50, _skeleton);
  cache.LoadAndGetSkeletonAnimation(50, take);
  ASSERT_EQ(given.size(), 2);
  EXPECT_EQ(given[1]->Motions.size(), 1);
  EXPECT_EQ(_assets.References(50), 0);
  // The cache keeps the skeleton without holding a reference to the file. The skeleton must still
  // survive the unloading of unused assets, so the next request must not add a load.
  const int loads = _assets.Loads(50);
  given.clear();  // no component shows the skeleton any more
  Platform::UnusedAssets::Current().UnloadAsync();
  Runtime.Step(0);
  cache.LoadAndGetSkeletonAnimation(50, take);
  EXPECT_EQ(_assets.Loads(50), loads);
}

TEST_F(DataDisplaysTest, BadgesShowTheMostImportantMarkAndRefreshOnceAFrame) {
  auto& badge = Read<CollectBadge>("object \"Badge\" { CollectBadge {} }");
  const auto shown = [&] {
    std::string marks;
    // Each mark gives one digit, in this order, so 1001 means that the content and the counter are
    // on. A mark that doesn't exist would give no digit.
    for (const char* const name : {"_content", "_done", "_exclamation", "_counter"}) {
      const auto* const field = badge.Description().FindField(name);
      const auto& mark = *static_cast<const Platform::Handle<MultiSwitch>*>(field->In(&badge));
      if (static_cast<const Platform::HandleBase&>(mark)) marks += std::to_string(mark->State());
    }
    return marks;
  };
  EXPECT_EQ(shown(), "0000");

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> event;
  bool isDone = false;
  int count = 12;
  int looks = 0;
  CollectBadge::Config config;
  config.Events.emplace().Subscribe(event);
  config.DoneDelegate = [&] { return ++looks, isDone; };
  config.CounterDelegate = [&] { return count; };
  badge.Setup(config);
  EXPECT_EQ(shown(), "1001");
  EXPECT_THAT(TextBelow(badge), testing::HasSubstr("12"));

  isDone = true;
  // Two events fall into one frame. The badge must look only once, by the next step, and then the
  // done mark replaces the counter although the count is still 12.
  looks = 0;
  event.Invoke({});
  event.Invoke({});
  Runtime.Step(0);
  EXPECT_EQ(looks, 1);
  EXPECT_EQ(shown(), "1100");

  badge.Setup(std::nullopt);
  EXPECT_EQ(shown(), "0000");
  EXPECT_FALSE(event.HasSubscribers());
}

TEST_F(DataDisplaysTest, BadgesFollowTheDataOfTheirFeature) {
  Model::SeenBadges seen(Services);
  Services.SetSeenBadges(&seen);
  const BadgeActions actions(Services);
  EXPECT_TRUE(actions.IsSomethingNewInQuests());
  EXPECT_FALSE(actions.IsSomethingNewInQuests(Tables::QuestType::MonthlyTask));
  EXPECT_FALSE(actions.NewTowerLevelsAvailable());
  EXPECT_FALSE(actions.ShouldHighlightDefenseTeamButton());
  EXPECT_FALSE(actions.HaveRequiredShardsToSummon());

  auto events = actions.TowerEvents();
  int changes = 0;
  events.SubscribeToEvents([&] { ++changes; });
  seen.SetBadgeAsSeen(&Model::SeenBadges::SeenBadgesData::SeenEndOfTowerLevels, true);
  EXPECT_GT(changes, 0);
  changes = 0;
  // The badge must also be checked after a claimed reward. The reward may be a hero, and then no
  // item changes.
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: TowerKey, TakenBits: 1}");
  EXPECT_GT(changes, 0);
  Receive<Tables::GameSettings>("{TheLastTowerLevel: 5}");
  EXPECT_TRUE(actions.NewTowerLevelsAvailable());

  auto missions = actions.MissionsEvents();
  missions.SubscribeToEvents([&] { ++changes; });
  changes = 0;
  // The badge must also be checked when the game pass is bought, since the pass adds rewards for
  // all steps so far.
  Receive<Tables::PlayerOfferRef>("{Id: 1, Count: 1}");
  EXPECT_GT(changes, 0);

  auto& logins = *Services.LocalData();
  EXPECT_TRUE(actions.LoginDayChangedDelegate());
  // Both times lie within day 10, the second in its last second, so this is no new day.
  logins.PreviousLoginTimestamp().Set(86400 * 10);
  logins.LoginTimestamp().Set(86400 * 11 - 1);
  EXPECT_FALSE(actions.LoginDayChangedDelegate());
  // Day 375 falls on the same date as day 10, so comparing the day of the year alone would miss
  // the change.
  logins.LoginTimestamp().Set(86400 * (365 + 10));  // a year later
  EXPECT_TRUE(actions.LoginDayChangedDelegate());
}

class ItemsTest : public DataDisplaysTest {
 protected:
  ItemsTest() {
    Store<Tables::GameSettings>("{ItemGoldId: 3}");
    Store<Tables::StaticItems>("{Collection: [{Id: 3, Name: \"Gold\", Type: Gold}]}");
    SetAmount(100);
  }
  void SetAmount(int amount) {
    Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 3, Amount: " + std::to_string(amount) + "}");
  }
  // Small steps let a test stop in the middle of an animation. Rounding may add one more step, so
  // the tests can't rely on an exact end time.
  void Advance(double seconds) {
    for (double time = 0; time < seconds; time += 0.05)
      Runtime.Step(0.05);
  }
};

TEST_F(ItemsTest, AnAnimationMayShowTheNextChangeOfACurrency) {
  auto& bar = Read<CurrencyBar>("object \"Bar\" { CurrencyBar { _type: Gold } }");
  EXPECT_EQ(TextBelow(bar), "100;");
  // Only the next change is held back. The animation brings the counter to 500 within about 1.1
  // seconds, and the later change to 7 shows at once again.
  bar.SetRefreshOnEvent(false);
  SetAmount(500);
  EXPECT_EQ(TextBelow(bar), "100;");
  EXPECT_FALSE(bar.IsUpToDate());
  bar.AnimateCurrencyCounter(false);
  EXPECT_TRUE(bar.IsUpToDate()) << "it is on the way";
  Advance(0.5);
  EXPECT_THAT(TextBelow(bar), testing::Not(testing::AnyOf("100;", "500;")));
  Advance(0.6);
  EXPECT_EQ(TextBelow(bar), "500;");
  SetAmount(7);
  EXPECT_EQ(TextBelow(bar), "7;");
}

TEST_F(ItemsTest, TheBarLeadsToTheNextMilestone) {
  auto& bar = Read<MilestoneProgressBarSetter>("object \"Bar\" { MilestoneProgressBarSetter {} }");
  const auto shown = [&] { return bar.Object().GetInChildren<ProgressBar>()->Reading(); };
  Store<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, Type: Mission, No: 1, RequiredPointsItem: 3, RequiredPoints: 50},
      {Id: 2, Type: Mission, No: 2, RequiredPointsItem: 3, RequiredPoints: 250}]})");
  Notify();
  bar.Setup({Tables::MilestoneType::Mission});
  EXPECT_EQ(shown(), "100%");
  EXPECT_THAT(TextBelow(bar), testing::HasSubstr("100 50")) << "more than it takes";
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Mission, TakenBits: 1}");
  // The bar runs from the collected milestone to the next one, so 100 points give (100 - 50) /
  // (250 - 50) = 25%. With 20 points this would be negative, and the bar stops at 0.
  EXPECT_EQ(shown(), "25%");
  EXPECT_THAT(TextBelow(bar), testing::HasSubstr("100 250"));
  SetAmount(20);  // less than the 50 for the collected milestone
  EXPECT_EQ(shown(), "0%");
}

TEST_F(DataDisplaysTest, CategoriesIncludeOrExcludeTheListedTypes) {
  // The first entry for a category decides, so the second one for CraftMaterials has no effect and
  // Gold isn't in it. An entry without a mode includes the listed types. A category without an
  // entry, like BattleItems, doesn't contain the item.
  const auto& items = Read<ItemsClientConfig>(R"(object "Items" {
    ItemsClientConfig {
      _categories: [
        { Category: General CategoryMode: IncludesAllTypesExceptForListed Types: [Craft] }
        { Category: CraftMaterials Types: [Craft] }
        { Category: CraftMaterials Types: [Gold] }
      ]
    }
  })");
  using enum InventoryItemCategory;
  EXPECT_TRUE(items.DoesCategoryContainItem(General, Tables::ItemType::Gold));
  EXPECT_FALSE(items.DoesCategoryContainItem(General, Tables::ItemType::Craft));
  EXPECT_TRUE(items.DoesCategoryContainItem(CraftMaterials, Tables::ItemType::Craft));
  EXPECT_FALSE(items.DoesCategoryContainItem(CraftMaterials, Tables::ItemType::Gold));
  EXPECT_FALSE(items.DoesCategoryContainItem(BattleItems, Tables::ItemType::Gold));
}

}  // namespace
}  // namespace Brannick::Ui
