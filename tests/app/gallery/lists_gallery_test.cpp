// Tests all kinds of lists with the heroes of the sample game, on screens that have no layout file.
#include <gmock/gmock.h>

#include <set>

#include "data/tables/player/player.h"
#include "data/tables/static/enumerations.h"
#include "data/tables/static/heroes.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/lists/hero_filters.h"
#include "ui/toolkit/lists/tabs_extension.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

using Model::HeroInstance;

class GalleryHero : public SelectableGridCollectionSlot<HeroInstance> {
 public:
  void Describe(Platform::Fields& fields) override {
    SelectableGridCollectionSlot::Describe(fields);
    fields(FIELDS(_face, _name, _power));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override {
    _name->SetText(item->Template()->Name());
    _power->SetText(std::to_string(item->Power()));
  }

 private:
  Platform::Handle<Platform::Image> _face;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _power;
};
using GalleryHeroes = CollectionOf<GalleryHero>;
using GalleryHeroSelection = SelectableGridCollectionExtension<HeroInstance>;
using GalleryHeroPages = TabsGridCollectionExtension<HeroInstance>;

// A long list of heroes, with filters for their colour and class.
class HeroesGallery : public SceneObject {
 public:
  void Show(GalleryHeroes::Items heroes) {
    _all = std::move(heroes);
    _colors->Spawn();
    _classes->Spawn();
    _colors->SelectedFiltersChangedEvent.SubscribeOnceAsWeak({this, &HeroesGallery::Filter});
    _classes->SelectedFiltersChangedEvent.SubscribeOnceAsWeak({this, &HeroesGallery::Filter});
    _heroes->Get<GalleryHeroSelection>().SetMultipleSelection(true);
    Filter({});
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_colors, _classes, _heroes));
    fields.Press("Close", &HeroesGallery::Close);
  }
  void Close() { Destroy(&Object()); }

 private:
  void Filter(const Ostrel::Core::EventArgs&) {
    GalleryHeroes::Items shown = _all;
    _colors->ApplyFilters(shown);
    _classes->ApplyFilters(shown);
    _heroes->Setup(std::move(shown));
  }

  Platform::Handle<ColorFilter> _colors;
  Platform::Handle<HeroClassFilter> _classes;
  Platform::Handle<GalleryHeroes> _heroes;
  GalleryHeroes::Items _all;
};

// A tab that contains a list.
class HeroesOfColor : public TabInstanceWithEnum<Tables::HeroColor> {
 public:
  GalleryHeroes& Heroes() const { return *_heroes; }
  void Describe(Platform::Fields& fields) override {
    TabInstanceWithEnum::Describe(fields);
    fields(FIELDS(_heroes));
  }

 private:
  Platform::Handle<GalleryHeroes> _heroes;
};
class ColorButton : public TabButtonWithEnum<Tables::HeroColor> {};

class TabsGallery : public SceneObject {
 public:
  void Show(const GalleryHeroes::Items& heroes) {
    using enum Tables::HeroColor;
    for (const auto color : {Red, Green, Blue}) {
      GalleryHeroes::Items shown = heroes;
      std::erase_if(shown,
                    [&](const auto& hero) { return hero->Template()->Data().Color() != color; });
      auto& tab = dynamic_cast<HeroesOfColor&>(
          *_colors->FindTab<Tables::HeroColor>(static_cast<int>(color)));
      tab.Heroes().Setup(std::move(shown));
    }
    _colors->SwitchToTab(static_cast<int>(Red), true);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    using enum Tables::HeroColor;
    fields(FIELDS(_colors));
  }

 private:
  Platform::Handle<TabsViewConstantScrollable> _colors;
};

// A list with one hero on each page.
class PagesGallery : public SceneObject {
 public:
  void Show(GalleryHeroes::Items heroes) { _heroes->Setup(std::move(heroes)); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_heroes));
  }

 private:
  class Pages : public GalleryHeroes {
   public:
    void Describe(Platform::Fields& fields) override {
      GalleryHeroes::Describe(fields);
      fields.SameObject(FIELDS(_pages));
    }

   private:
    Platform::Handle<GalleryHeroPages> _pages;
  };
  Platform::Handle<Pages> _heroes;

 public:
  using PagedHeroes = Pages;
};

const Platform::Registered<GalleryHero, HeroesGallery, HeroesOfColor, ColorButton, TabsGallery,
                           PagesGallery, PagesGallery::PagedHeroes>
    registered;
const Platform::Registered<GalleryHeroes> registeredHeroes("GalleryHeroes");
const Platform::Registered<GalleryHeroPages> registeredPages("GalleryHeroPages");

class ListsGallery : public ScreenTest {
 protected:
  ListsGallery() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticSettingsClassNames>();
    uint64_t id = 0;
    for (const auto& hero : Sample<Tables::StaticHeroes>().Collection()) {
      Store<Tables::PlayerHeroRef>("{Id: " + std::to_string(++id) + ", HeroTpl: " +
                                   std::to_string(hero.Id()) + ", Level: 3, Stars: 4}");
    }
    Notify();
    for (uint64_t each = 1; each <= id; ++each)
      Heroes.push_back(DataRoot.HeroesInventory().Find(each));
  }
  template <class Screen>
  Screen& Show(std::string_view name) {
    Driver.Find("PanelsManager")->SetActive(false);  // it would cover the gallery
    Platform::GameObject& canvas = Platform::Canvas::Create("Gallery");
    return *Platform::Template::Load("UI/" + std::string(name))
                ->Instantiate(&canvas)
                .template Get<Screen>();
  }

  GalleryHeroes::Items Heroes;
};

TEST_F(ListsGallery, LongListsScrollAndCanBeFiltered) {
  GalleryHeroes::Items many;
  while (many.size() < 10'000)
    many.push_back(Heroes[many.size() % Heroes.size()]);
  Show<HeroesGallery>("HeroesGallery").Show(many);
  Driver.Step();
  const std::vector<std::string> first = Driver.ListOf("Heroes/Content");
  EXPECT_EQ(first.front(), "Odrun 152");
  EXPECT_TRUE(Driver.Tap("GalleryHero[1]"));
  EXPECT_TRUE(Driver.Tap("GalleryHero[2]"));
  Driver.Picture("gallery/heroes.png");
  EXPECT_TRUE(Driver.Drag("GalleryHero[5]", {0, 400}));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_NE(Driver.ListOf("Heroes/Content"), first);
  Driver.Picture("gallery/heroes_scrolled.png");

  EXPECT_TRUE(Driver.Tap("ColorFilterSlotSelectableGridCollectionSlot[2]"));
  Driver.Step();
  std::set<Tables::HeroColor> colors;
  for (const std::string& shown : Driver.ListOf("Heroes/Content")) {
    for (const auto& hero : Heroes)
      if (shown.starts_with(hero->Template()->Name() + " "))
        colors.insert(hero->Template()->Data().Color());
  }
  EXPECT_EQ(colors.size(), 1);
  Driver.Picture("gallery/heroes_narrowed.png");
}

TEST_F(ListsGallery, TabsWithListsCanBeSwiped) {
  Driver.Find("PanelsManager")->SetActive(false);  // it would cover the gallery
  Platform::ReadObject(R"(object "TabsGallery" {
    TabsGallery {}
    object "Colors" {
      TabsViewConstantScrollable {}
      TabsViewGenericTabSet { _tabs: ["./Red" "./Green" "./Blue"] }
      TabViewGenericButtonSet { _buttons: ["./RedButton" "./GreenButton" "./BlueButton"] }
      object "Red" { HeroesOfColor { _type: Red } }
      object "Green" { HeroesOfColor { _type: Green } }
      object "Blue" { HeroesOfColor { _type: Blue } }
      object "RedButton" { ColorButton { _type: Red } }
      object "GreenButton" { ColorButton { _type: Green } }
      object "BlueButton" { ColorButton { _type: Blue } }
    }
  })",
                       "tabs", &Platform::Canvas::Create("Gallery"))
      .Get<TabsGallery>()
      ->Show(Heroes);
  Driver.Step(2);
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("RedButton (selected)"));
  Driver.Picture("gallery/tabs.png");
  EXPECT_TRUE(Driver.Drag("GalleryHero[0]", {-100, 5}));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("GreenButton (selected)"));
  EXPECT_TRUE(Driver.IsSeen("Green/GalleryHero"));
  EXPECT_FALSE(Driver.IsSeen("Red/GalleryHero[0]"));
  EXPECT_TRUE(Driver.Tap("BlueButton"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("Blue/GalleryHero"));
}

TEST_F(ListsGallery, ButtonsSwitchPages) {
  Show<PagesGallery>("PagesGallery").Show(Heroes);
  Driver.Step(2);
  const auto page = [&] {
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(Driver.ListOf("Heroes/Content").size(), 1U);
    return Driver.TextOf("Heroes/Content");
  };
  EXPECT_EQ(page(), "Odrun 152");
  EXPECT_TRUE(Driver.Tap("Next"));
  EXPECT_EQ(page(), "Vessa 146");
  Driver.Picture("gallery/pages.png");
  EXPECT_TRUE(Driver.Tap("TabButtonSlotGridCollectionSlot[3]"));
  EXPECT_EQ(page(), "Lira 150");
  EXPECT_TRUE(Driver.Drag("GalleryHero", {200, 0}));
  EXPECT_EQ(page(), "Torvel 177");
}

}  // namespace
}  // namespace Brannick::Ui
