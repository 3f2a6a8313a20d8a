// Tests screens without a layout. Their parts are below each other, and the theme draws them.
#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/effects/texture.h"
#include "platform/fields/fields.h"
#include "platform/picture/screen_lister.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/readable.h"
#include "platform/ui/toggle.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/test_driver.h"

namespace Platform::UndrawnScreens {
namespace {

class StateSwitch : public UiComponent, public IReadable {
 public:
  std::string Reading() const override { return State; }
  std::string State;
};

class GoodCard : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_icon, _count, _switch, _name));
  }
  Handle<Image> _icon;
  Handle<Label> _count;
  Handle<StateSwitch> _switch;
  Handle<Label> _name;
};

class ResourceCard : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_icon, _text, _progress));
  }
  Handle<Image> _icon;
  Handle<Label> _text;
  Handle<StateSwitch> _progress;
};

class HeroDetailsPanel : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields.SameObject(FIELDS(_canvas, _rayCaster, _backdrop));
    fields(FIELDS(_hero, _level, _power, _health, _attack, _story, _experience, _gold, _gems,
                  _skillOne, _skillTwo, _skillThree, _skillFour, _raritySwitch, _elementSwitch,
                  _autoUpgrade, _favourite));
    fields.Press("Close", &HeroDetailsPanel::Close);
    fields.Press("OnClickAscend", &HeroDetailsPanel::Close);
    fields.Press("OnClickUpgrade", &HeroDetailsPanel::Close);
    fields.Press("OnClickEquip", &HeroDetailsPanel::Close);
  }
  void Close() {}

  Handle<Canvas> _canvas;
  Handle<RayCaster> _rayCaster;
  Handle<InvisibleGraphic> _backdrop;
  Handle<GoodCard> _hero;
  Handle<Label> _level, _power, _health, _attack, _story;
  Handle<StateSwitch> _experience;
  Handle<ResourceCard> _gold, _gems;
  Handle<Image> _skillOne, _skillTwo, _skillThree, _skillFour;
  Handle<StateSwitch> _raritySwitch, _elementSwitch;
  Handle<Toggle> _autoUpgrade, _favourite;
};

class GoodsItem : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_icon, _count, _name));
    fields.Press("OnClickUse", &GoodsItem::Use);
  }
  void Use() {}
  Handle<Image> _icon;
  Handle<Label> _count;
  Handle<Label> _name;
};

// Makes copies of its template.
class GoodsSpawner : public Component {
 public:
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields.Template(FIELDS(_template));
    fields.Rows(FIELDS(_rows));
    fields.Items<GoodsItem>();
  }
  Handle<GameObject> _template;
  Handle<RectTransform> _rows;
};

class TabButton : public Selectable {
 public:
  void Describe(Fields& fields) override {
    Selectable::Describe(fields);
    fields(FIELDS(_newSwitch));
  }
  Handle<StateSwitch> _newSwitch;
};

class InventoryPanel : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields.SameObject(FIELDS(_canvas, _rayCaster, _backdrop));
    fields(FIELDS(_items, _generalButton, _battleButton, _emptySwitch));
    fields.Press("Close", &InventoryPanel::Close);
  }
  void Close() {}
  Handle<Canvas> _canvas;
  Handle<RayCaster> _rayCaster;
  Handle<InvisibleGraphic> _backdrop;
  Handle<GoodsSpawner> _items;
  Handle<TabButton> _generalButton, _battleButton;
  Handle<StateSwitch> _emptySwitch;
};

class MergePopup : public UiComponent {
 public:
  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields.SameObject(FIELDS(_canvas, _rayCaster, _backdrop));
    fields(FIELDS(_item, _name, _description, _required, _requiredColorSwitch, _mergeSwitch,
                  _mergeAllSwitch));
    fields.Press("OnClickMerge", &MergePopup::Close);
    fields.Press("OnClickMergeAll", &MergePopup::Close);
    fields.Press("Close", &MergePopup::Close);
  }
  void Close() {}
  Handle<Canvas> _canvas;
  Handle<RayCaster> _rayCaster;
  Handle<InvisibleGraphic> _backdrop;
  Handle<GoodCard> _item;
  Handle<Label> _name, _description, _required;
  Handle<StateSwitch> _requiredColorSwitch, _mergeSwitch, _mergeAllSwitch;
};

const Registered<StateSwitch, GoodCard, ResourceCard, HeroDetailsPanel, GoodsItem, GoodsSpawner,
                 TabButton, InventoryPanel, MergePopup>
    registered;

class UndrawnTest : public testing::Test {
 protected:
  UndrawnTest() : _canvas(GameObject::Create("Canvas")) {
    _canvas.Add<Canvas>();
    _canvas.Add<RayCaster>();
  }

  template <class T>
  T& Open(std::string_view path) {
    return *Template::Load(path)->Instantiate(&_canvas).Get<T>();
  }

  Runtime _runtime;
  TestDriver _driver{_runtime};
  GameObject& _canvas;
};

TEST_F(UndrawnTest, HeroDetails) {
  auto& hero = Open<HeroDetailsPanel>("UI/HeroDetailsPanel");
  hero._hero->_name->SetText("Aldric");
  hero._hero->_count->SetText("25");
  hero._hero->_switch->State = "1";
  hero._level->SetText("12");
  hero._power->SetText("4,310");
  hero._health->SetText("1,200");
  hero._attack->SetText("310");
  hero._story->SetText(
      "Aldric left the northern forts when he was nine, and he has never told anybody why.");
  hero._experience->State = "35%";
  hero._gold->_text->SetText("12,000");
  hero._gold->_progress->State = "80%";
  hero._gems->_text->SetText("25");
  hero._gems->_progress->State = "5%";
  hero._favourite->SetIsOn(false);
  _driver.Find("OnClickAscend")->Get<Button>()->SetInteractable(false);
  _driver.Step(30);
  _driver.Picture("hero.png");
  EXPECT_EQ(FindFlaws(), "");
}

TEST_F(UndrawnTest, Inventory) {
  auto& panel = Open<InventoryPanel>("UI/InventoryPanel");
  panel._generalButton->_newSwitch->State = "1";
  panel._battleButton->_newSwitch->State = "12";
  panel._emptySwitch->State = "0";
  const char* const names[] = {"Shards of Aldric", "Ruby", "Feather", "Healing Potion"};
  for (int i = 0; i < 30; ++i) {
    GameObject& copy = Copy(*panel._items->_template, &panel._items->_rows->Object());
    copy.SetActive(true);
    auto& card = *copy.Get<GoodsItem>();
    auto sprite = std::make_shared<Sprite>();
    sprite->SetName("Item " + std::to_string(i * 7 % 32));
    card._icon->SetSprite(sprite);
    card._count->SetText(std::to_string(i * 3 + 1));
    card._name->SetText(names[i % 4]);
  }
  _driver.Step(30);
  _driver.Picture("inventory.png");
  EXPECT_EQ(FindFlaws(), "");
}

TEST_F(UndrawnTest, Merge) {
  auto& popup = Open<MergePopup>("UI/MergePopup");
  popup._item->_name->SetText("Shards of Aldric");
  popup._item->_count->SetText("25");
  popup._item->_switch->State = "1";
  popup._name->SetText("Shards of Aldric");
  popup._description->SetText(
      "Ten shards of one hero make a hero. They are won in battles, events and the arena.");
  popup._required->SetText("25 <color=#FF5050>10</color>");
  popup._requiredColorSwitch->State = popup._mergeSwitch->State = "1";
  _driver.Step(30);
  _driver.Picture("popup.png");
  EXPECT_EQ(FindFlaws(), "");
}

TEST_F(UndrawnTest, TextsAreAlwaysReadable) {
  auto& popup = Open<MergePopup>("UI/MergePopup");
  popup._name->SetText("dark on dark");
  const Color dark{0.12F, 0.15F, 0.2F, 1};
  popup._name->SetColor(dark);
  popup._required->SetText("red");
  popup._required->SetColor({1, 0.3F, 0.3F, 1});
  _driver.Step();
  const DisplayList list = ScreenLister(540, 960).List();
  const auto count = [&](const Color& color) {
    return std::ranges::count(list.Letters, color, &DrawnLetter::Color);
  };
  EXPECT_EQ(count(dark), 0);
  EXPECT_EQ(count({1, 0.3F, 0.3F, 1}), 3) << "a colour that is readable stays";
}

}  // namespace
}  // namespace Platform::UndrawnScreens
