#include "platform/content/content.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "platform/content/content_error.h"
#include "platform/content/content_syntax.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/math/random.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_loader.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/grid_layout_group.h"
#include "sample_screen.h"
#include "tests/support/platform/content_check.h"

namespace Platform {
namespace {

using namespace SampleScreen;
using namespace std::chrono_literals;
using testing::HasSubstr;

class ContentTest : public testing::Test {
 protected:
  void Pack(const std::string& name, std::string_view text) {
    const auto path = Host::Current().Packed().Folder() / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }

  Runtime _runtime;
  std::string _logged;
  Subscription _log =
      Log::Listen([this](auto message, auto, LogType) { _logged += std::string(message) + "\n"; });
};

constexpr std::string_view kLevels = R"(
# A screen with two captions of one name.
object "Levels" {
  layer: 5
  LevelScreen {
    _hero: -3, _speed: Fast, _indentation: 1e-3, _offset: (1, -2.5, 3)
    _format: "\"{0}\"\n\\"
    _tags: []
    _clips: { Clips: [ { Name: "Open" Duration: 0.5 Events: [ { Time: 0.25 Operation: "Close" } ] } ]
              Rules: [ { On: Trigger Name: "open" Clip: "Open" } ] }
    _title: "Levels/Caption[1]"
    _customHint: "Levels/Caption:Caption[1]"
    _icons: [ "Levels/Caption", "Levels" ]
    _scroller: none
    _onClosed: [ "Levels/Caption".SetText("Closed") "Levels".SetSpeed(Slow) "Levels".Close() ]
  }
  object "Caption" { active: false  Caption { _text: "first" }  Caption { _text: "second" } }
  object "Caption" { Caption { _text: "third", _color: (1, 0.5, 0, 1) } }
  object "Slots" { Spawner { _onSpawned: [ "Levels".OnSpawned(value) ] } }
}
)";

TEST_F(ContentTest, ReadsALayoutWithAllItsValues) {
  GameObject& levels = ReadObject("\xEF\xBB\xBF" + std::string(kLevels), "levels");
  auto& screen = *levels.Get<LevelScreen>();
  EXPECT_EQ(levels.Layer(), 5);
  EXPECT_EQ(screen._hero, -3);
  EXPECT_EQ(screen._speed, Speed::Fast);
  EXPECT_EQ(screen._indentation, 1e-3F);
  EXPECT_EQ(screen._offset, Vector3(1, -2.5F, 3));
  EXPECT_EQ(screen._format, "\"{0}\"\n\\");
  EXPECT_TRUE(screen._tags.empty());
  EXPECT_EQ(screen._clips.Clips.at(0).Events.at(0).Operation, "Close");
  EXPECT_EQ(screen._title->_text, "third");
  EXPECT_EQ(screen._customHint->_text, "second");
  EXPECT_EQ(screen._icons.at(1), levels.Transform().AsRectangle());
  EXPECT_FALSE(screen._scroller);
  EXPECT_FALSE(levels.FindChild("Caption")->IsActive());
  EXPECT_FALSE(levels.FindChild("Close")) << "the text binds it";

  screen._slots->_onSpawned(screen._slots.Get());
  EXPECT_EQ(screen._spawned, screen._slots.Get()) << "the listener was found by its name";
  screen._onClosed();
  EXPECT_EQ(levels.FindChild("Caption")->Get<Caption>()->_text, "Closed");
  EXPECT_EQ(screen._speed, Speed::Slow);
  EXPECT_TRUE(screen._isClosed);
  EXPECT_EQ(_logged, "");
}

TEST_F(ContentTest, BadLayoutsAreRefusedWithLineAndReason) {
  struct Case {
    std::string_view Text, Error;
  };
  std::string deep;
  for (int i = 0; i < 100'000; ++i)
    deep += "object \"a\" {";
  for (const Case& each : std::initializer_list<Case>{
           {"object \"A\" {\n  Captoin {}\n}", "file:2: there is no component class Captoin"},
           {"object \"A\" {\n Caption {\n _txt: \"\" } }", "file:3: Caption has no field _txt"},
           {"object \"A\" { Gauge {} }", "file:1: Gauge is an abstract class"},
           {"object \"A\" { LevelScreen { _hero: 40000 } }", "'40000' is not a whole number"},
           {"object \"A\" { LevelScreen { _speed: 7 } }", "'7' is not"},
           {"object \"A\" { LevelScreen { _offset: (1, nan, 0) } }", "is not three numbers"},
           {"object \"A\" { LevelScreen { _offset: (1, 2 } }", "missing ')' on this line"},
           {"object \"A\" { LevelScreen { _title: \"A/B\" } }", "Caption at \"A/B\""},
           {"object \"A\" { LevelScreen { _title: \"A\" } }", "Caption at \"A\""},
           {"object \"A\" { LevelScreen { _title: A } }", "a path in quotes or 'none'"},
           {"object \"A\" { LevelScreen { _tags: \"A\" } }", "a list in brackets"},
           {"object \"A\" { LevelScreen { _onClosed: [\"A\".Open()] } }", "the operation Open"},
           {"object \"A\" { LevelScreen { _onClosed: [\"A\".Close(1)] } }", "takes no argument"},
           {"object \"A\" { LevelScreen { _onClosed: [\"A\".SetSpeed()] } }", "needs an argument"},
           {"object \"A\" { LevelScreen { _onClosed: [\"A\".SetSpeed(High)] } }",
            "can't take 'High'"},
           {"object \"A\" { LevelScreen { _onClosed: [\"A\".SetSpeed(value)] } }",
            "the event's value doesn't fit"},
           {"object \"A\" { visible: true }", "'active: true' or 'false'"},
           {"object \"A\" { Caption { _text: \"open\n\" } }", "missing closing quote on this line"},
           {"object \"A\" {\n\n", "file:3: unexpected end of the text"},
           {"object \"A\" {} }", "expected 'object'"},
           {"", "exactly one object"},
           {"object \"A\" {} object \"B\" {}", "exactly one object"},
           {"object \"\xff\" {}", "not valid UTF-8"},
           {"object \"A\" { active: true\n active: false }", "file:2: active is set twice"},
           {"object \"A\" { Caption { _text: \"\" _text: \"\" } }", "_text is set twice"},
           {"object \"A\" { Transform {} RectTransform {} }", "only one transform"},
           {"object \"A\" { HorizontalLayoutGroup { _padding: { Left: 2000000000 } } }",
            "'2000000000' is not a whole number"},
           {deep, "nested too deeply"},
       }) {
    try {
      ReadObject(each.Text, "file");
      ADD_FAILURE() << each.Text;
    } catch (const ContentError& error) {
      EXPECT_THAT(error.what(), HasSubstr(each.Error));
    }
    EXPECT_TRUE(_runtime.ActiveScene().Roots().empty());
  }
}

struct Prize {
  std::string Name;
  std::vector<int> Amounts;

  void Describe(Fields& fields) { fields(FIELDS(Name, Amounts)); }
};

TEST_F(ContentTest, RecordsCanBeReadAlone) {
  Prize prize;
  ReadRecord("# A prize.\n{ Name: \"Gems\" Amounts: [1 20] }\n", "file", prize);
  EXPECT_EQ(prize.Name, "Gems");
  EXPECT_EQ(prize.Amounts, (std::vector{1, 20}));
  for (const std::string_view text : {"", "Name: \"Gems\"", "{ Value: 1 }", "{} {}"})
    EXPECT_THROW(ReadRecord(text, "file", prize), ContentError) << text;
}

// Checks that no visible object covers another one. Inactive templates and objects without any
// content don't count.
void ExpectNoneCovered(const GameObject& object) {
  std::vector<Rect> taken;
  for (const auto& child : object.Children()) {
    if (!child->GetInChildren<Graphic>()) continue;
    const Rect area = child->Transform().AsRectangle()->BoundsIn(object.Transform());
    const Rect inside{area.X + 1, area.Y + 1, area.Width - 2, area.Height - 2};
    EXPECT_TRUE(inside.Width > 0 && inside.Height > 0) << child->Path();
    for (const Rect& other : taken)
      EXPECT_FALSE(inside.Overlaps(other)) << child->Path();
    taken.push_back(area);
    ExpectNoneCovered(*child);
  }
}

TEST_F(ContentTest, AScreenWithoutALayoutIsComplete) {
  const auto made = Template::Load("UI/Panels/LevelScreen");
  LevelScreen::_awakenings = 0;
  GameObject& object = made->Instantiate();
  EXPECT_EQ(LevelScreen::_awakenings, 1);
  EXPECT_EQ(_runtime.FindAll<LevelScreen>(true).size(), 1U) << "objects of templates are not found";

  const auto& screen = *object.Get<LevelScreen>();
  EXPECT_EQ(screen._title->Object().Path(), "LevelScreen/Title");
  EXPECT_TRUE(dynamic_cast<BarGauge*>(screen._progress.Get())->_fill);
  EXPECT_EQ(screen._group, object.Get<CanvasGroup>());
  EXPECT_EQ(screen._icons.size(), 1U);
  EXPECT_TRUE(screen._icons[0]);
  EXPECT_EQ(screen._prizes.at(0).Name->Object().Path(), "LevelScreen/Name");
  EXPECT_EQ(screen._speedSwitch->_states.size(), 2U);
  EXPECT_FALSE(screen._customHint);
  EXPECT_EQ(screen._scroller->_content->Object().Parent(), &screen._scroller->_window->Object());

  const SpawnerConfig& spawner = screen._slots->_config;
  EXPECT_FALSE(spawner.Template->IsActive());
  const LevelSlot& slot = *spawner.Template->Get<LevelSlot>();
  EXPECT_EQ(slot._screen, &screen)
      << "the slot refers to the screen instead of creating another one";
  ASSERT_EQ(spawner.Rows.size(), 1U);
  EXPECT_TRUE(spawner.Rows[0]->Object().Get<ILayoutGroup>());
  ExpectNoneCovered(object);
  object.FindChild("Close")->Get<Button>()->Press();
  EXPECT_TRUE(screen._isClosed);
  screen._startButton->Press();
  EXPECT_TRUE(screen._isStarted);
  EXPECT_FALSE(object.FindChild("OnClickStart")) << "the operation already has a button";
  screen._slots->_onSpawned(screen._slots.Get());
  EXPECT_EQ(screen._spawned, screen._slots)
      << "events are also bound if the layout doesn't contain them";
  EXPECT_EQ(_logged, "");
}

TEST_F(ContentTest, ReferencesUseComponentsOfTheLayout) {
  GameObject& object = ReadObject(R"(object "Levels" {
    LevelScreen {}
    object "Slots" { Spawner {} object "Template" { LevelSlot {} } }
  })",
                                  "levels");
  EXPECT_EQ(object.GetInChildren<LevelSlot>()->_screen, object.Get<LevelScreen>());
  EXPECT_EQ(object.GetAllInChildren<LevelScreen>(true).size(), 1U);
  ExpectNoneCovered(object);
}

class Shelf;

struct ItemCard : UiComponent {
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_name, _price, _shelf));
  }
  Handle<Caption> _name, _price;
  Handle<Shelf> _shelf;
};

class Shelf : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_best, _others));
    fields.SpawnerOf<ItemCard>(FIELDS(_items));
  }
  Handle<ItemCard> _best;
  std::vector<Handle<ItemCard>> _others;
  Handle<Spawner> _items;
};

const Registered<ItemCard, Shelf> registeredShelf;

TEST_F(ContentTest, AllComponentsOfAClassUseItsPart) {
  Pack("templates/Parts/ItemCard.tree", R"(object "ItemCard" {
    RectTransform { _sizeDelta: (120, 160) }
    ItemCard { _name: "./Head/Name" }
    object "Head" { object "Name" { Caption { _text: "drawn" } } }
  })");
  GameObject& object = ReadObject(R"(object "Shelf" {
    Shelf {}
    object "Best" { RectTransform { _anchoredPosition: (50, 60), _sizeDelta: (300, 400) } }
    object "Others" {}
    object "Others" {}
  })",
                                  "shelf");
  const Shelf& shelf = *object.Get<Shelf>();
  ASSERT_EQ(shelf._others.size(), 2U);
  const SpawnerConfig& items = shelf._items->_config;
  for (const ItemCard* const card : {shelf._best.Get(), shelf._others[0].Get(),
                                     shelf._others[1].Get(), items.Template->Get<ItemCard>()}) {
    EXPECT_EQ(card->_name->_text, "drawn");
    EXPECT_EQ(card->_price->Object().Parent(), &card->Object())
        << "the part doesn't contain this component, so it was created";
    EXPECT_EQ(card->_shelf, &shelf);
    const bool isPlaced = card == shelf._best;
    EXPECT_EQ(card->Rectangle().Size(), isPlaced ? Vector2(300, 400) : Vector2(120, 160));
  }
  EXPECT_EQ(object.ChildCount(), 4U);
  EXPECT_EQ(items.Rows[0]->Object().Get<GridLayoutGroup>()->CellSize(), Vector2(120, 160));
  EXPECT_EQ(Template::Load("UI/ItemCard")->Object().Get<ItemCard>()->_name->_text, "drawn");
  std::filesystem::remove(Host::Current().Packed().Folder() / "templates/Parts/ItemCard.tree");
}

TEST_F(ContentTest, APartMustHaveTheComponentOfItsClass) {
  Pack("templates/Parts/ItemCard.tree", "object \"ItemCard\" {}");
  EXPECT_THROW(ReadObject("object \"Shelf\" { Shelf {} }", "shelf"), ContentError);
  std::filesystem::remove(Host::Current().Packed().Folder() / "templates/Parts/ItemCard.tree");
}

TEST_F(ContentTest, ObjectsCanChangeThePartThatTheyUse) {
  Pack("templates/Parts/Row.tree", R"(object "Row" {
    RectTransform { _anchoredPosition: (5, 6) _sizeDelta: (120, 160) }
    ItemCard { _name: "Row/Head/Name" _price: "./Price[1]" }
    object "Head" { object "Name" { Caption { _text: "Row" _color: (1, 0, 0, 1) } } }
    object "Price" { active: false Caption { _text: "old" } }
    object "Price" { Caption { _text: "new" } }
    object "Slot" { RectTransform { _sizeDelta: (30, 30) } }
  })");
  Pack("templates/Parts/BlueRow.tree", R"(object "BlueRow" {
    like: Row
    object "Head" { object "Name" { Caption { _color: (0, 0, 1, 1) } } }
  })");
  GameObject& list = ReadObject(R"(object "List" {
    object "Plain" { like: Row }
    object "Sword" {
      like: BlueRow
      RectTransform { _anchoredPosition: (7, 8) }
      ItemCard { _price: "List/Sword/Price" }
      Caption { _text: "added" }
      object "Price" { active: true }
      object "Price" { Caption { _text: "120" } }
      object "Head" { object "Name" { Caption { _text: "Sword" } } object "Added" {} }
      object "Slot" { like: BlueRow RectTransform { _anchoredPosition: (9, 9) } }
    }
  })",
                                "list");
  const auto& plain = *list.FindChild("Plain")->Get<ItemCard>();
  EXPECT_EQ(plain._name->_text, "Row");
  EXPECT_EQ(plain._price->_text, "new");
  EXPECT_EQ(plain.Rectangle().AnchoredPosition(), Vector2(5, 6));

  const GameObject& object = *list.FindChild("Sword");
  const auto& sword = *object.Get<ItemCard>();
  EXPECT_EQ(sword._name->_text, "Sword");
  EXPECT_EQ(sword._name->_color, Color(0, 0, 1, 1));
  EXPECT_EQ(sword._price->_text, "old");
  EXPECT_TRUE(sword._price->Object().IsActive());
  EXPECT_EQ(object.Children()[2]->Get<Caption>()->_text, "120")
      << "the change applies to the second child with this name";
  EXPECT_EQ(object.Get<Caption>()->_text, "added");
  EXPECT_EQ(object.ChildCount(), plain.Object().ChildCount());
  EXPECT_EQ(object.FindChild("Head")->ChildCount(), 2U);
  EXPECT_EQ(sword.Rectangle().AnchoredPosition(), Vector2(7, 8));
  EXPECT_EQ(sword.Rectangle().Size(), Vector2(120, 160));
  const auto& slot = *object.FindChild("Slot")->Get<ItemCard>();
  EXPECT_EQ(slot.Rectangle().Size(), Vector2(30, 30)) << "the layout sets the slot's own size";
  EXPECT_EQ(slot.Rectangle().AnchoredPosition(), Vector2(9, 9));

  Pack("templates/Parts/Wrong.tree", "object \"Wrong\" {\n Captoin {} }");
  Pack("templates/Parts/Endless.tree", "object \"A\" {\n object \"B\" { like: Round } }");
  Pack("templates/Parts/Round.tree", "object \"A\" {\n\n like: Endless }");
  for (const auto& [text, error] : std::initializer_list<std::pair<const char*, const char*>>{
           {"object \"A\" {\n like: Unknown }", "file:2: the part Unknown has no file"},
           {"object \"A\" { like: Wrong }", "templates/Parts/Wrong.tree:2: "},
           {"object \"A\" { like: Endless }",
            "templates/Parts/Round.tree:3: the part Endless uses itself"},
           {"object \"A\" { like: Row object \"Head\" {\n like: Row } }",
            "file:2: the part Row can only be used by an empty object"},
       }) {
    try {
      ReadObject(text, "file");
      ADD_FAILURE() << text;
    } catch (const ContentError& thrown) {
      EXPECT_THAT(thrown.what(), HasSubstr(error));
    }
  }
}

TEST(Content, AllClassesCanBeCreated) {
  EXPECT_EQ(FindMissingClasses(), "");
}

template <class Item>
struct Grid : Component {};
using CaptionGrid = Grid<Caption>;
const Registered<CaptionGrid> registeredGrid("CaptionGrid");

TEST_F(ContentTest, ClassesCanBeFoundByTheirAliases) {
  GameObject& object = ReadObject("object \"A\" { CaptionGrid {} }", "grid");
  EXPECT_TRUE(object.Get<CaptionGrid>());
}

// A component that needs four others of the next smaller size.
template <int Size>
struct Nest : Component {
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    if constexpr (Size > 0) fields(FIELDS(_first, _second, _third, _fourth));
  }

  Handle<Nest<Size - 1>> _first, _second, _third, _fourth;
};
template <>
struct Nest<-1>;

const Registered<Nest<0>, Nest<1>, Nest<2>, Nest<3>, Nest<4>, Nest<5>, Nest<6>, Nest<7>, Nest<8>>
    registeredNests;

TEST_F(ContentTest, TheNumberOfCreatedObjectsIsLimited) {
  const std::string name(ClassInfo::Of<Nest<8>>().Name());
  GameObject& object = ReadObject("object \"A\" { \"" + name + "\" {} }", "nest");
  EXPECT_TRUE(object.Get<Nest<8>>()->_fourth->_fourth->_fourth->_fourth);
  EXPECT_THAT(_logged, HasSubstr("More than 10000 objects would be needed"));
}

TEST_F(ContentTest, ScenesAndTemplatesAreFoundByName) {
  Pack("scenes/Main.tree", "object \"Camera\" { Transform {} } object \"Levels\" { Caption {} }");
  Pack("templates/UI/Title.tree", "object \"Title\" { Caption { _text: \"Hello\" } }");
  Pack("templates/UI/Broken.tree", "object \"Title\" {\nCaption");
  SceneLoader::Current().Load("Main");
  _runtime.Step(0);
  EXPECT_EQ(_runtime.ActiveScene().Name(), "Main");
  EXPECT_EQ(_runtime.ActiveScene().Roots().size(), 2U);
  EXPECT_EQ(_runtime.ActiveScene().Roots()[0]->Transform().AsRectangle(), nullptr);
  EXPECT_TRUE(_runtime.Find<Caption>());

  EXPECT_EQ(Template::Load("UI/Title")->Instantiate().Get<Caption>()->_text, "Hello");
  GameObject& shelf = GameObject::Create("Shelf");
  const GameObject& only = ReadTemplate("UI/Title", &shelf);
  EXPECT_EQ(only.Get<Caption>()->_text, "Hello");
  EXPECT_EQ(only.Parent(), &shelf);
  EXPECT_TRUE(only.IsActiveInHierarchy());
  auto title = Template::Load("UI/Title");
  const Handle<GameObject> object = &title->Object();
  Destroy(object.Get());
  title.reset();
  EXPECT_FALSE(object) << "templates go with their last user";
  _runtime.Step(0);

  Pack("templates/UI/Title.tree", "object \"Title\" { Caption { _text: \"Changed\" } }");
  const auto file = Host::Current().Packed().Folder() / "templates/UI/Title.tree";
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + 1s);
  EXPECT_EQ(ReadTemplate("UI/Title").Get<Caption>()->_text, "Changed") << "as long as it is new";

  for (const auto& [path, error] : std::initializer_list<std::pair<const char*, const char*>>{
           {"UI/Broken", "templates/UI/Broken.tree:2: "},
           {"UI/Unknown", "neither this file nor"},
           {"../../Unknown", "neither this file nor"}}) {
    try {
      Template::Load(path);
      ADD_FAILURE() << path;
    } catch (const ContentError& thrown) {
      EXPECT_THAT(thrown.what(), HasSubstr(error));
    }
  }
}

// A damaged layout is either read or refused. If it is refused, nothing of it is left.
TEST_F(ContentTest, DamagedLayoutsDoNoHarm) {
  Random random(1);
  int readCount = 0;
  for (int round = 0; round < 3000; ++round) {
    std::string text(kLevels);
    for (int i = random.Range(1, 4); i > 0; --i) {
      const size_t from = random.Range(0, static_cast<int>(text.size()));
      const size_t length = random.Range(0, 30);
      const size_t to = random.Range(0, static_cast<int>(text.size()));
      switch (random.Range(0, 4)) {
        case 0:
          text[from] = static_cast<char>(random.Range(0, 256));
          break;
        case 1:
          text.erase(from, length);
          break;
        case 2:
          text.insert(to, text.substr(from, length));
          break;
        default:
          if (random.Range(0, 5) == 0) text.resize(from + 1);
          text[to % text.size()] = text[from % text.size()];
      }
      if (text.empty()) text = " ";
    }
    Scene scene("");
    try {
      ReadScene(text, "damaged", scene);
      ++readCount;
    } catch (const ContentError& error) {
      ASSERT_TRUE(scene.Roots().empty()) << error.what();
    }
  }
  EXPECT_GT(readCount, 100);
}

}  // namespace
}  // namespace Platform
