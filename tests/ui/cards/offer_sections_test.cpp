/*
 * Builds sections of offer cards from text and checks which of the player's offers they list, in
 * what order, and when the list changes. The base fixture supplies static offers, some of them in
 * the chains 7 and 8; Make creates a section, and Offer gives the player an offer or updates it.
 * OfferChainTest adds a card template and an animation helper for chain 7, then follows the
 * animations through the log and counts their end callbacks.
 */
#include "ui/cards/offers/offer_sections.h"

#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/offers.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/framework/test_assets.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OfferSectionsTest : public ScreenTest {
 protected:
  OfferSectionsTest() {
    Services.SetAssetsLoader(&Assets.Loader);
    Receive<Tables::StaticOffers>(R"({Collection: [
        {Id: 1, Type: Gem, DisplayPrio: 1, Image: 1}, {Id: 2, Type: Gem, DisplayPrio: 5, Image: 1},
        {Id: 3, Type: Special, DisplayPrio: 9, Image: 1, BuyLimit: 1, VisibleAfterBuy: true},
        {Id: 11, Type: Limited, ChainId: 7, ChainOrder: 1, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 2, Image: 1},
        {Id: 12, Type: Limited, ChainId: 7, ChainOrder: 2, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 6, Image: 1},
        {Id: 13, Type: Limited, ChainId: 8, ChainOrder: 1, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 2},
        {Id: 14, Type: Limited, ChainId: 8, ChainOrder: 2, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 2},
        {Id: 15, Type: Limited, ChainId: 8, ChainOrder: 3, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 2},
        {Id: 16, Type: Limited, ChainId: 8, ChainOrder: 4, BuyLimit: 1, BuySeparately: true,
         VisibleAfterBuy: true, DisplayPrio: 6}]})");
    Receive<Tables::StaticOfferSections>("{Collection: [{ID: 1, ChainId: 7}]}");
  }
  // The fields are pasted between the braces of the component, so a caller may close them and open
  // another component, as OfferChainTest does.
  template <class Section>
  Section& Make(const std::string& fields) {
    auto& canvas = Platform::Canvas::Create();
    auto& object = Platform::ReadObject(
        Base::Format("object \"Section\" {{ {0} {{ {1} }} }}", Base::TypeName<Section>(), fields),
        "test", &canvas);
    return *object.template Get<Section>();
  }
  // The player's offer gets the same id as its static offer. The extra text must start with a
  // comma; a second call with the same id updates the offer.
  void Offer(int id, const std::string& more = "") {
    Receive<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {0}{1}}}", id, more));
  }
  int64_t Now() { return Services.ProjectedServerTime()->GetTimeSeconds(); }
  static std::vector<uint64_t> Ids(const OffersSectionBehaviour& section) {
    std::vector<uint64_t> ids;
    for (const auto& offer : section.CurrentOffers())
      ids.push_back(offer->Data().Id());
    return ids;
  }

  Ostrel::Vantic::Assets::TestAssets Assets;
};

TEST_F(OfferSectionsTest, FollowThePlayersOffers) {
  for (const int offer : {1, 2, 3, 11, 12})
    Offer(offer);
  auto& section = Make<TypeBasedOffersSectionBehaviour>(
      "_types: [Gem Special Limited] _chainHandlingMode: ShowAll");
  // Types come in the order listed, and within a type the higher DisplayPrio leads: 2 (5) before 1
  // (1), 12 (6) before 11 (2).
  EXPECT_THAT(Ids(section), ElementsAre(2, 1, 3, 12, 11));
  auto& first = Make<TypeBasedOffersSectionBehaviour>(
      "_types: [Gem Special Limited] _chainHandlingMode: ShowFirst _limit: 3");
  // Offer 11 stands for chain 7, although 12 has the higher priority. Of 3 (9), 2 (5), 11 (2) and
  // 1 (1) the limit keeps the first three.
  EXPECT_THAT(Ids(first), ElementsAre(3, 2, 11));
  auto& single = Make<TypeBasedOffersSectionBehaviour>("_types: [Limited]");
  EXPECT_THAT(Ids(single), IsEmpty());
  EXPECT_TRUE(single.IsSectionActive()) << "there are some, whatever it shows of them";
  // From here on this section keeps offer 1, though it is then bought and long expired. The other
  // one had not listed it anyway.
  section.SetAutoUpdate(false);
  Offer(1, ", Count: 1, ExpireTs: 1");
  EXPECT_THAT(Ids(first), ElementsAre(3, 2, 11));
  EXPECT_THAT(Ids(section), ElementsAre(2, 1, 3, 12, 11));
}

TEST_F(OfferSectionsTest, ACollapsedChainShowsItsImportantOffers) {
  for (const int offer : {13, 14, 15, 16})
    Offer(offer);
  auto& chain = Make<ExpandableChainedOffersSectionBehaviour>(
      "_chainId: 8 _autoInit: true _offerPriorityThreshold: 5");
  // Of this chain just 16, with priority 6, reaches the threshold of 5. Expanded, the chain
  // follows ChainOrder, so 16 comes last in spite of its priority.
  EXPECT_THAT(Ids(chain), ElementsAre(16));
  chain.ExpandOffers();
  EXPECT_THAT(Ids(chain), ElementsAre(13, 14, 15, 16));
}

TEST_F(OfferSectionsTest, UpdateWhenTheyAreEnabledAgain) {
  auto& section = Make<TypeBasedOffersSectionBehaviour>("_types: [Gem]");
  EXPECT_FALSE(section.IsSectionActive());
  section.Object().SetActive(false);
  Offer(1);
  // IsSectionActive already knows of the new offer, while the list waits until the object is
  // enabled.
  EXPECT_TRUE(section.IsSectionActive());
  EXPECT_THAT(Ids(section), IsEmpty());
  section.Object().SetActive(true);
  EXPECT_THAT(Ids(section), ElementsAre(1));
}

TEST_F(OfferSectionsTest, RemoveExpiredOffers) {
  Offer(2);
  Offer(1, Base::Format(", ExpireTs: {0}", Now() + 2));
  auto& section = Make<TypeBasedOffersSectionBehaviour>("_types: [Gem]");
  EXPECT_THAT(Ids(section), ElementsAre(2, 1));
  // Passes the expiry, which is two seconds after the start; offer 2 has none and stays.
  Driver.Advance(4);
  EXPECT_THAT(Ids(section), ElementsAre(2));
  // The server is only asked once, although it has not answered yet.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getoffers"));
}

class OfferChainTest : public OfferSectionsTest {
 protected:
  // The template's key 1 is the Image of offers 11 and 12.
  OfferChainTest() {
    Assets.Set(1, Platform::Template::Read(R"(object "Card" {
        OfferBehaviour {} OfferBehaviourAnimationHelper {} Animator {} AnimatorCallbackHelper {} })",
                                           "card"));
    Offer(11);
    Offer(12);
    // The string closes the section's braces and opens the helper, whose brace Make closes. All
    // three components thus sit on the object "Section", which _animationHelper names.
    _section = &Make<ChainedOffersSectionBehaviour>(
        "_chainId: 7 _autoInit: true _animationHelper: \"Section\"} Animator {} "
        "OffersSectionAnimationHelper {");
  }
  // Returns the animations that were started, as found in the log.
  std::vector<std::string> Plays() {
    // Taking the lines empties the log, so a call reports what started since the last one. The
    // prefix "all" marks animations of the section itself, as opposed to those of single cards.
    std::vector<std::string> plays;
    for (const std::string& line : Logger->TakeLines()) {
      const std::string started = "Animation started: ";
      if (const auto at = line.find(started); at != std::string::npos) {
        plays.push_back((line.find("Section:") == std::string::npos ? "" : "all ") +
                        line.substr(at + started.size()));
      }
    }
    return plays;
  }
  bool IsBlocked() { return Screens().InputBlocker()->IsBlocking(); }
  OffersSectionAnimationHelper::Action Count() {
    return [this] { ++_ended; };
  }

  Platform::Handle<ChainedOffersSectionBehaviour> _section;
  int _ended = 0;
};

TEST_F(OfferChainTest, AnimatesEachPurchase) {
  OffersSectionAnimationHelper& story = *_section->AnimationHelper();
  story.PlayOpenAnimation(Count());
  EXPECT_TRUE(IsBlocked());
  EXPECT_TRUE(Driver.RunUntil([this] { return _ended == 1; }));
  EXPECT_THAT(Plays(), ElementsAre("all Open", "Open", "Open"));

  // The section still shows the offers as they were before the purchase.
  OffersSectionBehaviour::Offers before;
  for (const char* const offer : {"{Id: 11, Offer: 11}", "{Id: 12, Offer: 12}"}) {
    before.push_back(std::make_shared<Model::OfferInstance>());
    before.back()->UpdateData(DataRoot, Written<Tables::PlayerOfferRef>(offer));
  }
  // Waits until both offers are in the list, so that each is given the whole pair.
  for (const auto& offer : before)
    offer->SetCustomSet(before);
  // Must come before the call of Offer, or the update would put the bought offer in place of these
  // copies.
  _section->SetAutoUpdate(false);
  _section->Setup(before);
  Offer(11, ", Count: 1");
  story.PlayBuyAnimation(Count());
  EXPECT_TRUE(Driver.RunUntil([this] { return _ended == 2; }));
  story.PlayUnlockAnimation(Count());
  EXPECT_FALSE(IsBlocked());
  EXPECT_TRUE(Driver.RunUntil([this] { return _ended == 3; }));
  EXPECT_THAT(Plays(), ElementsAre("Buy", "Unlock"));

  // With both offers bought nothing is left to unlock, and the same call combines the cards
  // instead, then the whole section.
  Offer(12, ", Count: 1");
  story.PlayUnlockAnimation(Count());
  EXPECT_TRUE(Driver.RunUntil([this] { return _ended == 4; }));
  EXPECT_THAT(Plays(), ElementsAre("Combine", "Combine", "all Combine"));
}

TEST_F(OfferChainTest, AnimationsEndEvenIfTheCardsAreRemoved) {
  OffersSectionAnimationHelper& story = *_section->AnimationHelper();
  // The cards vanish in mid-animation, yet the callback must still come, here within a limit of 1.
  story.PlayReopenOffersAnimation(Count());
  _section->Cleanup();
  EXPECT_TRUE(Driver.RunUntil([this] { return _ended == 1; }, 1));

  _section->Setup();
  story.PlayOpenAnimation(Count());
  _section->Object().SetActive(false);
  // No step is run in between: disabling the object must end the animation, call back and lift the
  // block at once. Closing while it is disabled calls back at once too.
  EXPECT_EQ(_ended, 2);
  EXPECT_FALSE(IsBlocked());
  story.PlayCloseAnimation(Count());
  EXPECT_EQ(_ended, 3);
}

}  // namespace
}  // namespace Brannick::Ui
