#include "ui/toolkit/lists/grid_collection.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/lists/filter_extension.h"
#include "ui/toolkit/lists/scale_items_behaviour.h"
#include "ui/toolkit/lists/selection.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;

// A slot for a list of words.
class WordCard : public SelectableGridCollectionSlot<std::string> {
 public:
  void Describe(Platform::Fields& fields) override {
    SelectableGridCollectionSlot::Describe(fields);
    fields(FIELDS(_word));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override { _word->SetText(*item); }

 private:
  Platform::Handle<Platform::Label> _word;
};
using WordGrid = CollectionOf<WordCard>;
using WordSelection = SelectableGridCollectionExtension<std::string>;

const Platform::Registered<WordCard> registeredCard;
const Platform::Registered<WordGrid> registeredGrid("WordGrid");
using ShortWordGrid = ShortCollectionOf<WordCard>;
const Platform::Registered<ShortWordGrid> registeredShortGrid("ShortWordGrid");

// A filter whose strategy the test chooses.
class WordFilter : public FilterGridCollectionExtension<std::string> {
 public:
  void Choose(StrategyPointer<std::string> strategy) {
    _choices.FilterEventEmitter.Invoke(
        Ostrel::Core::GenericEventArgs<StrategyPointer<std::string>>(std::move(strategy)));
  }

 protected:
  IFilterEventEmitter<std::string>* FilterEventEmitter() override { return &_choices; }
  IFilteringStrategyProvider<std::string>* InitialFilteringStrategyProvider() override {
    return nullptr;
  }

 private:
  IFilterEventEmitter<std::string> _choices;
};

// A screen with a list that no layout describes.
class WordScreen : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_words));
  }
  Platform::Handle<WordGrid> _words;
};
const Platform::Registered<WordScreen> registeredScreen;

WordGrid::Items Words(int count) {
  WordGrid::Items words;
  for (int i = 0; i < count; ++i)
    words.push_back(std::make_shared<std::string>("word " + std::to_string(i)));
  return words;
}

class GridCollectionTest : public testing::Test {
 protected:
  std::vector<std::string> Seen() const {
    std::vector<std::string> seen;
    for (Platform::GameObject* const element : _grid.Grid()->Elements())
      seen.push_back(*element->Get<WordCard>()->Item());
    return seen;
  }

  Platform::Runtime _runtime;
  Platform::TestDriver _driver{_runtime};
  WordGrid& _grid = *Platform::ReadObject(R"(
    object "Words" {
      RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
      WordGrid { _loopGrid: "./List" }
      ScaleItemsBehaviour { _loopGrid: "./List" }
      object "List" {
        RectTransform { _anchorMin: (0.5, 1) _anchorMax: (0.5, 1) _pivot: (0.5, 1) _anchoredPosition: (0, 0) _sizeDelta: (300, 300) }
        LoopGrid { _scroll: "./View" _grid: "./View/Content" _elementTemplate: "./Card" }
        object "Card" { WordCard {} }
        object "View" {
          RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
          InvisibleGraphic {}
          RectMask {}
          ScrollRectEx { _content: "./Content" _scrollsHorizontally: false }
          object "Content" {
            RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0, 1) _anchoredPosition: (0, 0) _sizeDelta: (0, 0) }
            VirtualGridLayoutGroup { _cellSize: (100, 100) }
          }
        }
      }
    })",
                                          "test", &Platform::Canvas::Create())
                         .Get<WordGrid>();
};

TEST_F(GridCollectionTest, OnlyVisibleItemsHaveSlots) {
  _grid.Setup(Words(10'000));
  _driver.Step(2);
  EXPECT_THAT(Seen(), ElementsAre("word 0", "word 1", "word 2", "word 3", "word 4", "word 5",
                                  "word 6", "word 7", "word 8"));
  _driver.Picture("words.png");
  const auto third = _grid.Grid()->Elements()[3];
  _grid.Grid()->Scroll().SetContentAnchoredPosition({0, 110});
  _driver.Step(2);
  EXPECT_EQ(Seen().front(), "word 3");
  EXPECT_EQ(Seen().size(), 12U) << "three rows and a bit";
  EXPECT_EQ(_grid.Grid()->Elements()[0], third) << "what stays in view stays as it is";
  _grid.Grid()->Scroll().SetNormalizedPosition({0, 0});
  _driver.Step(2);
  EXPECT_EQ(Seen().back(), "word 9999");
  _grid.Setup(Words(2));
  _driver.Step(2);
  EXPECT_THAT(Seen(), ElementsAre("word 0", "word 1"));
}

TEST(UndrawnCollectionTest, IsLaidOutAutomatically) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  const auto& screen = *Platform::Template::Load("UI/WordScreen")
                            ->Instantiate(&Platform::Canvas::Create())
                            .Get<WordScreen>();
  screen._words->Get<WordSelection>();
  screen._words->Setup(Words(10'000));
  driver.Step();
  EXPECT_TRUE(driver.Tap("WordCard[1]"));
  EXPECT_EQ(*screen._words->Get<WordSelection>().SelectedItem(), "word 1");
  driver.Picture("undrawn_words.png");
  EXPECT_EQ(driver.ListOf("Words/Content").size(), 55U) << "as many as are seen";
  EXPECT_TRUE(driver.Drag("WordCard[8]", {0, -300}));
  ASSERT_TRUE(driver.RunUntilIdle());
  EXPECT_EQ(driver.ListOf("Words/Content").front(), "word 0");
  EXPECT_TRUE(driver.Drag("WordCard[16]", {0, 400}));
  ASSERT_TRUE(driver.RunUntilIdle());
  EXPECT_NE(driver.ListOf("Words/Content").front(), "word 0");
}

// This layout has two rows, and each row gets one card for each item of the list. So half of the
// cards have no item of their own.
TEST(ShortCollectionTest, SurplusCopiesShowTheLastItem) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  auto& list = Platform::ReadObject(R"(
    object "List" {
      ShortWordGrid { _itemsGrid: "List" }
      DynamicGridController {}
      TemplateSpawner {}
      TemplateSpawnerHelper { _config: { Template: "./Card" RowsTransforms: ["./Upper" "./Lower"] } }
      object "Card" { WordCard { _word: "./Word" } object "Word" { Label {} } }
      object "Upper" {}
      object "Lower" {}
    })",
                                    "test");
  driver.ExpectError("Using last items");
  list.Get<ShortWordGrid>()->Setup(Words(1));
  EXPECT_THAT(driver.ListOf("Upper"), ElementsAre("word 0"));
  EXPECT_THAT(driver.ListOf("Lower"), ElementsAre("word 0"));
}

TEST_F(GridCollectionTest, SeveralItemsCanBeSelected) {
  auto& selection = _grid.Get<WordSelection>();
  selection.SetMultipleSelection(true);
  _grid.Setup(Words(3));
  _driver.Step(2);
  const auto card = [&](int i) { return _grid.Grid()->Elements()[i]->Get<WordCard>(); };
  card(0)->OnClickToSelect();
  card(2)->OnClickToSelect();
  EXPECT_EQ(selection.SelectedItems().size(), 2U);
  EXPECT_EQ(card(1)->CurrentSelectedState(), SelectedState::NotSelected);
  card(0)->OnClickToSelect();
  EXPECT_EQ(*selection.SelectedItem(), "word 2");
  card(2)->OnClickToSelect();
  EXPECT_EQ(card(1)->CurrentSelectedState(), SelectedState::Neutral);
  selection.SetMultipleSelection(false);
  card(0)->OnClickToSelect();
  card(1)->OnClickToSelect();
  EXPECT_EQ(*selection.SelectedItem(), "word 1");
  _grid.Setup(Words(3));
  EXPECT_EQ(selection.SelectedItem(), nullptr) << "a new list begins without a choice";
}

TEST_F(GridCollectionTest, SlotsFollowSelectionChangesByListeners) {
  auto& selection = _grid.Get<WordSelection>();
  selection.SelectedSlotChangedEvent.Add(
      [&](const auto&, bool) { selection.SetSelectedItemNoRefresh(nullptr); });
  _grid.Setup(Words(2));
  auto& card = *_grid.Grid()->Elements()[0]->Get<WordCard>();
  card.OnClickToSelect();
  EXPECT_EQ(card.CurrentSelectedState(), SelectedState::Neutral);
}

TEST_F(GridCollectionTest, HiddenItemsGetTheirSizeBackAfterLeavingTheView) {
  auto& growth = *_grid.Object().Get<ScaleItemsBehaviour>();
  _grid.Setup(Words(5));
  growth.HideLoopGridItems();
  _grid.Setup(Words(2));
  growth.AnimateLoopGridItems();
  _driver.Advance(1);
  _grid.Setup(Words(5));
  for (const auto* const element : _grid.Grid()->Elements())
    EXPECT_EQ(element->Transform().LocalScale().X, 1);
}

TEST_F(GridCollectionTest, EachFilterStartsWithTheWholeList) {
  auto& filter = _grid.Get<WordFilter>();
  std::string order;
  _grid.BeforeSetupEvent.Add([&](const auto& words) { order += std::to_string(words.size()); });
  _grid.AfterApplyItemsFilterEvent.Add([&](const auto&) { order += "filtered"; });
  _grid.Setup(Words(5));
  _driver.Step(2);
  EXPECT_EQ(Seen().size(), 5U);
  for (const std::string wanted : {"word 3", "word 1"}) {
    filter.Choose(std::make_shared<FieldValueFilteringStrategy<std::string, std::string>>(
        [](const auto& word) { return *word; }, wanted));
    EXPECT_THAT(Seen(), ElementsAre(wanted));
  }
  EXPECT_EQ(order, "filtered5filtered1filtered1");
  EXPECT_EQ(_grid.OriginalItems()->size(), 5U);
}

// The list itself doesn't scroll, since it is as high as all its rows. The outer view shows 300
// points of it, and moves it.
TEST_F(GridCollectionTest, AListFollowsTheMovementOfAnOuterView) {
  Platform::GameObject& outer = Platform::ReadObject(R"(
    object "Outer" {
      RectTransform { _sizeDelta: (300, 300) }
      object "Moving" {
        RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0.5, 1) _sizeDelta: (0, 3400) }
        LoopGrid { _scroll: "./View" _grid: "./View/Content" _elementTemplate: "./Card" _customViewport: "Outer" }
        object "Card" { WordCard {} }
        object "View" {
          RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
          InvisibleGraphic {}
          ScrollRectEx { _content: "./Content" _scrollsHorizontally: false }
          object "Content" {
            RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0, 1) _anchoredPosition: (0, 0) _sizeDelta: (0, 0) }
            VirtualGridLayoutGroup { _cellSize: (100, 100) }
          }
        }
      }
    })",
                                                     "test", &Platform::Canvas::Create());
  Platform::GameObject& moving = *outer.FindChild("Moving");
  LoopGrid& list = *moving.Get<LoopGrid>();
  list.SpawnElements(100);
  _driver.Step(2);
  EXPECT_EQ(list.Elements().size(), 9U);
  moving.Get<Platform::RectTransform>()->SetAnchoredPosition({0, 150});
  _driver.Step(2);
  EXPECT_EQ(list.Elements().size(), 12U) << "three rows and two halves";
}

TEST_F(GridCollectionTest, LaterChangesOfTheListAppearWhenItScrolls) {
  const auto words = std::make_shared<WordGrid::Items>(Words(100));
  _grid.Setup(words);
  _driver.Step(2);
  words->back() = std::make_shared<std::string>("new");
  _grid.Grid()->Scroll().SetNormalizedPosition({0, 0});
  _driver.Step();
  EXPECT_EQ(Seen().back(), "new");
  _grid.Clear();
  _driver.Step(2);
  EXPECT_THAT(Seen(), ElementsAre());
}

TEST_F(GridCollectionTest, RowsFollowTheSizeOfTheView) {
  _grid.Setup(Words(100));
  _driver.Step(2);
  _grid.Grid()->Object().Get<Platform::RectTransform>()->SetSize({200, 200});
  _driver.Step();
  EXPECT_THAT(Seen(), ElementsAre("word 0", "word 1", "word 2", "word 3"));
  EXPECT_EQ(_grid.Grid()->Scroll().Content()->Height(), 5000);
  _grid.Grid()->VirtualGrid().SetSpacing({0, 50});
  EXPECT_EQ(_grid.Grid()->Scroll().Content()->Height(), 7450);
}

TEST(FilteringStrategiesTest, SortAndFilter) {
  using Word = std::shared_ptr<std::string>;
  const auto length = [](const Word& word) {
    return word ? std::optional(word->size()) : std::nullopt;
  };
  const auto text = [](const Word& word) { return word ? std::optional(*word) : std::nullopt; };
  using Sorting = SortingStrategy<std::string>;
  const auto byText = std::make_shared<Sorting>(text, Sorting::Direction::Descending);
  Sorting byLength(length, Sorting::Direction::Ascending, byText);
  std::vector<Word> words = {nullptr, std::make_shared<std::string>("ccc"),
                             std::make_shared<std::string>("a"),
                             std::make_shared<std::string>("b")};
  byLength.Filter(words);
  EXPECT_EQ(*words[0] + *words[1] + *words[2], "baccc");
  EXPECT_EQ(words[3], nullptr);

  FilteringStrategyGroup<std::string> group;
  const auto ofLength = [&](size_t wanted) {
    return std::make_shared<FieldValueFilteringStrategy<std::string, size_t>>(
        [](const Word& word) { return word->size(); }, wanted);
  };
  group.ActivateFilter(ofLength(3));
  group.Filter(words);
  EXPECT_EQ(words.size(), 2U);

  // Places that may hold a word. Empty places are sorted last.
  using Place = std::shared_ptr<Word>;
  const auto place = [](const char* text) {
    return std::make_shared<Word>(text ? std::make_shared<std::string>(text) : nullptr);
  };
  std::vector<Place> places = {place(nullptr), place("b"), place("a"), place("\u00e4"), place("C")};
  FilteringStrategyAdapter<Word, std::string>(
      [](const Place& each) { return *each; },
      std::make_shared<Sorting>(text, Sorting::Direction::Ascending))
      .Filter(places);
  std::string order;
  for (const Place& each : places)
    order += *each ? **each : "-";
  EXPECT_EQ(order, "a\u00e4bC-") << "as people sort names";
}

}  // namespace
}  // namespace Brannick::Ui
