// A whole screen with its test, for whoever writes one: docs/components.md tells more.
#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "tests/support/platform/test_driver.h"

namespace Platform {
namespace {

// A card with something to buy.
class Offer : public UiComponent {
 public:
  void Show(const std::string& name, int price) {
    _name->SetText(name);
    _price->SetText(std::to_string(price));
  }
  void Buy() { _onChosen(this); }

  const std::string& Name() const { return _name->Text(); }
  SceneEvent<Offer*>& OnChosen() { return _onChosen; }

  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_name, _price, _onChosen));
    fields.Press("Buy", &Offer::Buy);
  }

 private:
  Handle<Label> _name;
  Handle<Label> _price;
  SceneEvent<Offer*> _onChosen;
};

// A popup that asks before anything is paid.
class Question : public UiComponent {
 public:
  void Ask(const std::string& text) {
    _text->SetText(text);
    Object().SetActive(true);
  }
  void Agree() {
    Object().SetActive(false);
    _onAgreed();
  }

  SceneEvent<>& OnAgreed() { return _onAgreed; }

  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_text, _onAgreed));
    fields.Press("Agree", &Question::Agree);
  }

 private:
  Handle<Label> _text;
  SceneEvent<> _onAgreed;
};

class Shop : public UiComponent {
 public:
  void OnAwake() override {
    UiComponent::OnAwake();
    _question->Object().SetActive(false);
    _question->OnAgreed().Add({this, &Shop::Pay});
    AddOffer("Sword", 120);
    AddOffer("Shield", 80);
  }
  void Close() { Destroy(&Object()); }

  void Describe(Fields& fields) override {
    UiComponent::Describe(fields);
    fields(FIELDS(_bought, _question));
    fields.Template(FIELDS(_offer));
    fields.Rows(FIELDS(_offers));
    fields.Press("Close", &Shop::Close);
  }

 private:
  void AddOffer(const std::string& name, int price) {
    Offer& offer = Copy(*_offer, &_offers->Object());
    offer.Object().SetActive(true);
    offer.Show(name, price);
    offer.OnChosen().Add({this, &Shop::Choose});
  }
  void Choose(Offer* offer) {
    _chosen = offer;
    _question->Ask("Buy the " + offer->Name() + "?");
  }
  void Pay() { _bought->SetText(_chosen->Name()); }

  Handle<Label> _bought;
  Handle<Question> _question;
  Handle<Offer> _offer;           // is copied
  Handle<RectTransform> _offers;  // has the copies

  // At run time: neither layouts nor copies know of it.
  Handle<Offer> _chosen;
};

const Registered<Offer, Question, Shop> registered;  // makes them known by name

TEST(ShopTest, SellsWhatIsChosen) {
  Runtime runtime;
  TestDriver driver(runtime);
  Template::Load("UI/Shop")->Instantiate(&Canvas::Create());
  driver.Step();
  EXPECT_THAT(driver.ListOf("Offers"), testing::ElementsAre("Sword 120", "Shield 80"));
  EXPECT_TRUE(driver.Tap("Offer[1]/Buy"));
  EXPECT_EQ(driver.TextOf("Question"), "Buy the Shield?");
  EXPECT_TRUE(driver.Tap("Question/Agree"));
  EXPECT_EQ(driver.TextOf("Bought"), "Shield");
  EXPECT_FALSE(driver.IsSeen("Question"));
  EXPECT_TRUE(driver.Tap("Shop/Close"));
  EXPECT_FALSE(driver.IsSeen("Shop"));
}

}  // namespace
}  // namespace Platform
