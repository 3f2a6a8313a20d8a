#include <gmock/gmock.h>

#include "platform/effects/texture.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/image.h"
#include "platform/ui/input.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"
#include "tests/support/platform/set_field.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr Rect kPlace{-100, -20, 200, 40};

class ControlsTest : public UiFixture {
 protected:
  template <class T>
  T& MakeControl(std::string name, const Rect& place = kPlace) {
    GameObject& object = Make(std::move(name), place);
    object.Add<Graphic>();
    return object.Add<T>();
  }
  Label& AddLabel(Component& control, std::string_view field) {
    Label& label = Make<Label>("text", kPlace, &control.Object());
    SetField(control, field, label);
    return label;
  }
};

TEST_F(ControlsTest, GraphicFadesItsTintAndKeepsItsColour) {
  Graphic& graphic = Make<Graphic>("graphic", kPlace);
  _canvas.Add<CanvasGroup>().SetAlpha(0.5F);
  graphic.SetColor({1, 0.5F, 1, 0.5F});
  _runtime.SetTimeScale(0);
  graphic.CrossFadeColor({0, 1, 1, 0}, 1, true, true);
  _driver.Advance(0.5);
  EXPECT_NEAR(graphic.Tint().R, 0.5F, 1e-5F);
  EXPECT_NEAR(graphic.ShownColor().A, 0.125F, 1e-5F);
  graphic.CrossFadeColor({1, 0, 1, 1}, 0, true, false);
  _driver.Advance(1);
  EXPECT_EQ(graphic.Tint().G, 0) << "the new fade replaces the earlier one";
  EXPECT_NEAR(graphic.Tint().A, 0.5F, 1e-5F) << "the fade left the alpha unchanged";
  EXPECT_EQ(graphic.Color(), (Color{1, 0.5F, 1, 0.5F}));
}

TEST_F(ControlsTest, ImagesTakeTheSizeOfTheirPicture) {
  const auto texture = std::make_shared<Texture>(Bitmap{4, 2, std::vector<uint8_t>(32)});
  Image& image = Make<Image>("image", kPlace);
  image.SetNativeSize();
  EXPECT_EQ(image.Rectangle().Size(), kPlace.Size()) << "without a sprite, the size doesn't change";
  image.SetSprite(std::make_shared<Sprite>(texture, Rect{0, 0, 3, 2}, Vector2{0, 0}, 50.0F));
  image.SetNativeSize();
  EXPECT_EQ(image.Rectangle().Size(), (Vector2{6, 4}));
  RawImage& raw = Make<RawImage>("raw", kPlace);
  raw.SetTexture(texture);
  raw.SetPart({0, 0, 0.5F, 1});
  raw.SetNativeSize();
  EXPECT_EQ(raw.Rectangle().Size(), (Vector2{2, 2}));
}

// A button that records the states that it shows.
class Lamp : public Button {
 public:
  void DoStateTransition(SelectionState state, bool isInstant) override {
    Shown += std::string(Base::EnumText(state)) + (isInstant ? "! " : " ");
    Button::DoStateTransition(state, isInstant);
  }
  std::string TakeShown() { return std::exchange(Shown, {}); }
  std::string Shown;
};

TEST_F(ControlsTest, ButtonShowsItsStateAndOnlyClicksWhileInteractable) {
  Lamp& lamp = MakeControl<Lamp>("lamp");
  CanvasGroup& group = _canvas.Add<CanvasGroup>();
  int clicks = 0;
  const SceneEvent<>::Listener listener = [&] { ++clicks; };
  lamp.OnClick().Add(listener);
  EXPECT_TRUE(_driver.Tap("lamp"));
  EXPECT_EQ(lamp.TakeShown(), "Normal! Pressed Normal ");
  EXPECT_EQ(clicks, 1);

  group.SetInteractable(false);
  EXPECT_FALSE(lamp.IsInteractable());
  EXPECT_EQ(lamp.TakeShown(), "Disabled ");
  _driver.Advance(0.2);
  EXPECT_EQ(lamp.TargetGraphic()->Tint(), lamp.Colors().Disabled);
  _driver.TapAt({500, 500});
  group.SetAlpha(0);
  group.SetInteractable(true);
  EXPECT_EQ(lamp.TargetGraphic()->Tint(), lamp.Colors().Normal)
      << "an invisible button changes its colour at once";
  lamp.SetInteractable(false);
  _driver.TapAt({500, 500});
  lamp.Press();
  EXPECT_EQ(clicks, 1);

  lamp.SetInteractable(true);
  lamp.OnClick().Remove(listener);
  EXPECT_TRUE(_driver.Tap("lamp"));
  EXPECT_EQ(clicks, 1);
  lamp.Object().SetActive(false);
  lamp.TakeShown();
  lamp.SetInteractable(false);
  lamp.Object().SetActive(true);
  EXPECT_EQ(lamp.TakeShown(), "Disabled! ");
}

TEST_F(ControlsTest, ToggleReportsChangesAndShowsItsMark) {
  Toggle& toggle = MakeControl<Toggle>("toggle");
  Graphic& mark = Make<Graphic>("mark", kPlace, &toggle.Object());
  SetField(toggle, "_mark", mark);
  std::string changes;
  toggle.OnValueChanged().Add([&](bool isOn) { changes += isOn ? '+' : '-'; });
  EXPECT_TRUE(_driver.Tap("toggle"));
  EXPECT_FALSE(toggle.IsOn());
  _driver.Advance(0.2);
  EXPECT_EQ(mark.Tint().A, 0);
  toggle.SetIsOnSilently(true);
  toggle.SetIsOn(true);
  toggle.SetIsOn(false);
  EXPECT_EQ(changes, "--");
}

TEST_F(ControlsTest, SliderStaysInItsRangeAndReportsChanges) {
  Slider& slider = MakeControl<Slider>("slider");
  std::vector<float> values;
  slider.OnValueChanged().Add([&](float value) { values.push_back(value); });
  RectTransform& fill = *Make("fill", kPlace, &slider.Object()).Transform().AsRectangle();
  SetField(slider, "_fill", fill);
  SetField(slider, "_hasWholeNumbers", "true");
  slider.SetMaxValue(10);
  _driver.ExpectError("Slider._value must be a finite number");
  for (const float value : {12.0F, 11.0F, 2.6F, -1.0F, NAN})
    slider.SetValue(value);
  EXPECT_THAT(values, ElementsAre(10, 3, 0));

  ASSERT_TRUE(_driver.Press("slider"));
  EXPECT_EQ(slider.Value(), 5);
  EXPECT_EQ(fill.AnchorMax().X, 0.5F);
  _driver.MoveBy({40, 0});
  EXPECT_EQ(slider.Value(), 7);
  _driver.MoveBy({400, 0});
  _driver.Release();
  EXPECT_EQ(slider.Value(), 10);
  slider.SetMaxValue(1);
  EXPECT_EQ(slider.Value(), 1);
}

TEST_F(ControlsTest, TextFieldOnlyReportsTypedText) {
  TextField& field = MakeControl<TextField>("name");
  Label& label = AddLabel(field, "_label");
  std::vector<std::string> told;
  const auto record = [&](std::string what) {
    return [&told, what](const std::string& text) { told.push_back(what + ' ' + text); };
  };
  field.OnSelected().Add(record("selected"));
  field.OnValueChanged().Add(record("changed"));
  field.OnEndEdit().Add(record("ended"));
  SetField(field, "_characterLimit", "5");
  field.SetText("Type here");
  EXPECT_FALSE(_driver.Type("lost")) << "the field doesn't have the focus";
  EXPECT_THAT(told, IsEmpty());
  EXPECT_EQ(label.Text(), "Type ");

  EXPECT_TRUE(_driver.Tap("name"));
  field.SetText("");
  EXPECT_TRUE(_driver.Type("Zoë\n"));
  EXPECT_TRUE(_driver.Type("<b>!"));
  EXPECT_EQ(label.ShownText(), "Zoë<b");
  EXPECT_TRUE(_driver.Type("more")) << "the field is full, so it reports no change";
  Input::Current().ReportErase();
  _driver.TapAt({1, 1});
  EXPECT_THAT(told, ElementsAre("selected Type ", "changed Zoë", "changed Zoë<b", "changed Zoë<",
                                "ended Zoë<"));
  EXPECT_FALSE(field.IsFocused());

  field.Focus();
  Input::Current().ReportComposition("かな");
  _driver.Step();
  EXPECT_EQ(label.Text(), "Zoë<かな")
      << "the label also shows the unfinished text of an input method";
  EXPECT_EQ(field.Text(), "Zoë<");
  field.Object().SetActive(false);
  EXPECT_EQ(label.Text(), "Zoë<");
  EXPECT_EQ(Input::Current().Focus(), nullptr);
}

TEST_F(ControlsTest, DropDownOffersItsOptionsUntilOneIsChosen) {
  DropDown& menu = MakeControl<DropDown>("menu");
  AddLabel(menu, "_caption");
  std::vector<int> values;
  menu.OnValueChanged().Add([&](int value) { values.push_back(value); });
  menu.SetOptions({"Low", "Middle", "High"});
  EXPECT_EQ(_driver.TextOf("menu"), "Low");
  MakeButton("neighbour", {-100, -80, 200, 40});

  EXPECT_TRUE(_driver.Tap("menu"));
  EXPECT_THAT(_driver.ListOf("Options/Content"), ElementsAre("Low", "Middle", "High"));
  EXPECT_FALSE(_driver.Tap("neighbour")) << "the list covers the neighbour";
  EXPECT_TRUE(_driver.Tap("Options/Item 2"));
  EXPECT_FALSE(menu.IsOpen());
  EXPECT_EQ(_driver.TextOf("menu"), "High");

  EXPECT_TRUE(_driver.Tap("menu"));
  _driver.TapAt({10, 10});
  EXPECT_FALSE(menu.IsOpen());
  menu.SetValue(7);
  menu.SetValue(-1);
  EXPECT_THAT(values, ElementsAre(2, 0));
}

}  // namespace
}  // namespace Platform
