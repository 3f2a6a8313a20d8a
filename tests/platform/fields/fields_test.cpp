#include "platform/fields/fields.h"

#include <gtest/gtest.h>

#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_event.h"

namespace Platform {
namespace {

enum class Side : uint8_t { None, Left, Right };
constexpr auto EnumNames(Side) {
  using enum Side;
  return std::to_array<Base::EnumEntry>({{None, "NULL"}, {Left, "Left"}, {Right, "Right"}});
}

struct Sound {
  int Length = 0;
};
bool ParseField(std::string_view text, Sound& to) {
  to.Length = static_cast<int>(text.size());
  return !text.empty();
}

class IBadge {
 public:
  virtual ~IBadge() = default;
  virtual int Points() const = 0;
};

class Card;

struct Slot {
  Handle<Card> Owner;
  int Count = 1;
  std::function<int()> AtRunTime;

  void Describe(Fields& fields) { fields(FIELDS(Owner, Count)); }
};

class Card : public Component, public IBadge {
 public:
  int Points() const override { return _power; }
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_power, _title, _side, _sound, _partner, _badge, _slot, _slots, _onClick));
    fields.Above(FIELDS(_root));
    fields.Animated("_tint", _tint);
    fields.Animated<&Card::Alpha, &Card::SetAlpha>("alpha");
    fields.Call("Raise", &Card::Raise);
    fields.Call("Turn", &Card::Turn);
    fields.Call("Rename", &Card::Rename);
    fields.Call("Meet", &Card::Meet);
    fields.Call("Fail", &Card::Fail);
  }

  float Alpha() const { return _tint.A; }
  void SetAlpha(float alpha) { _tint.A = alpha; }
  void Raise() { ++_power; }
  void Turn(Side side) { _side = side; }
  void Rename(const std::string& title) { _title = title; }
  void Meet(Card* other) { _partner = other; }
  void Fail() { _slots.at(1).Owner->Raise(); }

  int _power = 3;
  std::string _title = "Card";
  Side _side = Side::Left;
  Sound _sound;
  Handle<Card> _partner;
  Handle<IBadge> _badge;
  Handle<GameObject> _root;
  Slot _slot;
  std::vector<Slot> _slots;
  SceneEvent<std::string> _onClick;
  Color _tint;
  int _clicks = 0;  // at run time
};

struct Numbered {
  virtual ~Numbered() = default;
  int _number = 1;
};
struct NumberedCard : Numbered, Card {
  void Describe(Fields& fields) override {
    Card::Describe(fields);
    fields(FIELDS(_number));
  }
};

class Forgetful : public Card {
 public:
  void Describe(Fields& fields) override { fields(FIELDS(_power)); }
};

const Registered<Card, IBadge, Forgetful> registered;

class FieldsTest : public testing::Test {
 protected:
  Runtime _runtime;
  GameObject& _object = GameObject::Create("card");
  Card& _card = _object.Add<Card>();
  std::string _logged;
  Subscription _log =
      Log::Listen([this](auto message, auto, LogType) { _logged += std::string(message) + "\n"; });
};

TEST_F(FieldsTest, ValuesConvertToAndFromText) {
  struct Case {
    std::string_view Field, Text, Wrong;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"_enabled", "false", "0"},
           {"_power", " -12 ", "12x"},
           {"_power", "2147483647", "2147483648"},
           {"_title", " any text ", ""},
           {"_side", "NULL", "right"},
           {"_side", "7", "256"},
           {"_sound", "abc", ""},
       }) {
    const Field* const field = _card.Description().FindField(each.Field);
    ASSERT_TRUE(field) << each.Field;
    EXPECT_TRUE(ParseValue(*field->Type, each.Text, field->In(&_card))) << each.Text;
    if (!each.Wrong.empty()) {
      EXPECT_FALSE(ParseValue(*field->Type, each.Wrong, field->In(&_card))) << each.Wrong;
    }
  }
  Vector3 position;
  EXPECT_TRUE(ParseValue(kFieldType<Vector3>, "1, -2.5 ,3e2", &position));
  EXPECT_EQ(position, (Vector3{1, -2.5F, 300}));
  EXPECT_FALSE(ParseValue(kFieldType<Vector3>, "1, 2", &position));
  EXPECT_FALSE(ParseValue(kFieldType<Vector2>, "1, 2, 3", &position));
}

TEST_F(FieldsTest, AnimatedFieldsAreNumbers) {
  const Description& description = _card.Description();
  description.FindAnimated("_tint.G")->Set(_card, 0.25f);
  description.FindAnimated("alpha")->Set(_card, 0.5f);
  EXPECT_EQ(_card._tint, (Color{1, 0.25f, 1, 0.5f}));
  EXPECT_EQ(description.FindAnimated("_tint.A")->Get(_card), 0.5f);
  EXPECT_EQ(description.FindAnimated("_power"), nullptr);
}

TEST_F(FieldsTest, EventsCallOperationsByName) {
  Card& other = _object.Add<Card>();
  using enum EventBinding::Passing;
  _card._onClick.Bindings = {
      {&other, "Fail", None, "", {}},       {&other, "Rename", Value, "", {}},
      {&other, "Turn", Fixed, "Right", {}}, {&other, "Meet", Fixed, "", &_card},
      {&other, "Raise", Value, "", {}},     {&other, "Turn", Value, "", {}},
      {&other, "Vanish", None, "", {}},     {&other, "Meet", Fixed, "", &_object},
  };
  other._slots.resize(2);
  std::string heard;
  _card._onClick.Add([&](const std::string&) { throw std::runtime_error("deaf"); });
  const SceneEvent<std::string>::Listener listener = [&](const std::string& text) {
    heard += text;
  };
  _card._onClick.Add(listener);
  _card._onClick("Hero");
  EXPECT_EQ(other._title, "Hero");
  EXPECT_EQ(other._side, Side::Right);
  EXPECT_EQ(other._partner, &_card);
  EXPECT_EQ(other._power, 4);
  EXPECT_EQ(heard, "Hero");
  EXPECT_EQ(
      _logged,
      "MissingReference: The Platform::{anonymous}::Card doesn't exist: "
      "Card._slots[1].Owner of card, in Card.Fail of card, called by Card._onClick of card\n"
      "invalid_argument: Platform::{anonymous}::Card::Turn got an argument of the wrong type, "
      "in Card.Turn of card, called by Card._onClick of card\n"
      "invalid_argument: Platform::{anonymous}::Card has no operation Vanish, "
      "in Card.Vanish of card, called by Card._onClick of card\n"
      "invalid_argument: Platform::{anonymous}::Card::Meet got an argument of the wrong type, "
      "in Card.Meet of card, called by Card._onClick of card\n"
      "runtime_error: deaf, in a listener, called by Card._onClick of card\n");
  _card._onClick.Remove(listener);
  _card._onClick.Bindings.clear();
  _card._onClick("again");
  EXPECT_EQ(heard, "Hero");
}

TEST_F(FieldsTest, CopiesKeepFieldsAndReferToTheirOwnTree) {
  GameObject& child = GameObject::Create("child", &_object);
  Card& inner = child.Add<Card>();
  Card& outside = GameObject::Create("outside").Add<Card>();
  _card._power = 7;
  _card._clicks = 5;
  _card._partner = &inner;
  _card._badge = &outside;
  _card._root = &_object;
  _card._slot = {&inner, 2, [] { return 1; }};
  _card._slots = {{&_card, 3, [] { return 1; }}, {&outside, 4, {}}};
  _card._onClick.Bindings = {{&inner, "Raise", EventBinding::Passing::None, "", &_object}};
  _card._onClick.Add([](const std::string&) { FAIL(); });

  Card& copy = Copy(_card);
  Card& innerCopy = *copy.Object().Child(0).Get<Card>();
  EXPECT_EQ(copy._power, 7);
  EXPECT_EQ(copy._clicks, 0);
  EXPECT_EQ(copy._partner, &innerCopy);
  EXPECT_EQ(copy._badge.Get(), &outside);
  EXPECT_EQ(copy._root, &copy.Object());
  EXPECT_EQ(copy._slot.Owner, &innerCopy);
  EXPECT_EQ(copy._slot.Count, 2);
  EXPECT_FALSE(copy._slot.AtRunTime);
  ASSERT_EQ(copy._slots.size(), 2u);
  EXPECT_EQ(copy._slots[0].Owner, &copy);
  EXPECT_FALSE(copy._slots[0].AtRunTime);
  EXPECT_EQ(copy._slots[1].Owner, &outside);
  copy._onClick("");
  EXPECT_EQ(innerCopy._power, 4);
  EXPECT_EQ(inner._power, 3);
}

TEST_F(FieldsTest, BaseClassesBeforeTheComponentMayHaveFields) {
  NumberedCard& card = _object.Add<NumberedCard>();
  card._number = 5;
  card._power = 6;
  const NumberedCard& copy = Copy(card);
  EXPECT_EQ(copy._number, 5);
  EXPECT_EQ(copy._power, 6);
}

TEST_F(FieldsTest, ClassesAreKnownByName) {
  const ClassInfo* const card = ClassInfo::Find("Card");
  ASSERT_TRUE(card);
  EXPECT_EQ(card, ClassInfo::Find("Platform::{anonymous}::Card"));
  EXPECT_EQ(ClassInfo::Find("Cart"), nullptr);
  const ClassInfo* const badge =
      ClassInfo::Find(_card.Description().FindField("_badge")->Type->Name);
  ASSERT_TRUE(badge);
  EXPECT_TRUE(badge->IsAbstract());
  EXPECT_EQ(badge->Cast(_card), static_cast<IBadge*>(&_card));
  EXPECT_EQ(badge->Cast(_card.Transform()), nullptr);
  EXPECT_EQ(_object.Get<IBadge>()->Points(), 3);
}

TEST_F(FieldsTest, ReportsADescribeWithoutItsBaseClass) {
  _object.Add<Forgetful>().Description();
  EXPECT_NE(_logged.find("Forgetful::Describe doesn't begin with that of its base class"),
            std::string::npos);
}

}  // namespace
}  // namespace Platform
