// A complete screen with its test, as an example. docs/components.md explains it.
#include <gmock/gmock.h>

#include "app/contract/scene_object.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick {
namespace {

// A card with something to buy.
class Offer : public SceneObject {
 public:
  void Show(const std::string& name, int price) {
    _name->SetText(name);
    _price->SetText(std::to_string(price));
  }
  void Buy() { _onChosen(this); }

  const std::string& Name() const { return _name->Text(); }
  Platform::SceneEvent<Offer*>& OnChosen() { return _onChosen; }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_name, _price, _onChosen));
    fields.Press("Buy", &Offer::Buy);
  }

 private:
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _price;
  Platform::SceneEvent<Offer*> _onChosen;
};

// A popup that asks before anything is paid.
class Question : public SceneObject {
 public:
  void Ask(const std::string& text) {
    _text->SetText(text);
    Object().SetActive(true);
  }
  void Agree() {
    Object().SetActive(false);
    _onAgreed();
  }

  Platform::SceneEvent<>& OnAgreed() { return _onAgreed; }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_text, _onAgreed));
    fields.Press("Agree", &Question::Agree);
  }

 private:
  Platform::Handle<Platform::Label> _text;
  Platform::SceneEvent<> _onAgreed;
};

class Shop : public SceneObject {
 public:
  void Close() { Destroy(&Object()); }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_bought, _question));
    fields.Template(FIELDS(_offer));
    fields.Rows(FIELDS(_offers));
    fields.Press("Close", &Shop::Close);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    _question->Object().SetActive(false);
    _question->OnAgreed().Add({this, &Shop::Pay});
    AddOffer("Sword", 120);
    AddOffer("Shield", 80);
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

  Platform::Handle<Platform::Label> _bought;
  Platform::Handle<Question> _question;
  Platform::Handle<Offer> _offer;                     // the template for the cards
  Platform::Handle<Platform::RectTransform> _offers;  // the parent of the cards

  // Set at run time, not by layouts. Copies of a shop don't get it.
  Platform::Handle<Offer> _chosen;
};

const Platform::Registered<Offer, Question, Shop> registered;  // makes them known by name

TEST(ShopTest, SellsWhatIsChosen) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  Platform::Template::Load("UI/Shop")->Instantiate(&Platform::Canvas::Create());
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
}  // namespace Brannick
