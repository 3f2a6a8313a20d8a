// Shows parts that all screens share, with the data of the sample game. The test saves pictures of
// them in the build folder: look at them when you change a part.
#include <gtest/gtest.h>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/heroes/enemies_templates.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas.h"
#include "tests/support/application/running_game.h"
#include "tests/support/platform/look_check.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/items/item_displays.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// A screen without a layout, so that its parts are created automatically.
class PartsGallery : public PanelBehaviour {
 public:
  PartsGallery() : PanelBehaviour(PanelType::Tests) {}

  // Moves the bar from the 0.25 that Setup gave it to 0.75, so that the test can see it animate.
  void Fill() { _health->SetupValue(0.75F, {.Duration = 0.5F}); }
  void Ask() {
    // The answer arrives later, through the callback: the right button switches `_answered` on,
    // and every other result switches it off.
    Open(ConfirmationPopup::Config{
        .ResultCallback = {this, [this](ConfirmationPopup::Result result) {
                             _answered->SetState(result ==
                                                 ConfirmationPopup::Result::RightButtonClicked);
                           }}});
  }
  // Makes the parts known by name, after those of the base class. The two names given to Press are
  // the ones that the test taps, so they have to change together.
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_gold, _gems, _endsIn, _health, _answered, _badge, _enemy, _stars, _manyStars,
                  _item, _milestones, _player));
    fields.Press("Fill", &PartsGallery::Fill);
    fields.Press("Ask", &PartsGallery::Ask);
  }

 protected:
  void Setup() override {
    const auto& services = *ServiceLocator();
    _gold->SetCurrencyType(Model::CurrencyType::Gold);
    _gems->SetCurrencyType(Model::CurrencyType::Gems);
    // Counted from the projected server time, not from the clock of the device.
    _endsIn->SetTimer(services.ProjectedServerTime()->Now() + 3661);
    _health->SetValue(0.25F);
    _answered->SetState(false);
    // A fixed count, so the badge doesn't depend on the state of the sample game.
    _badge->Setup(CollectBadge::Config{.CounterDelegate = [] { return 3; }});
    // Takes whichever enemy comes first. The table must not be empty.
    _enemy->Setup(services.DataRoot()->EnemiesTemplates().Data().begin()->second);
    _stars->Setup(4);
    _manyStars->Setup(7);
    _item->Setup(1);
    _milestones->Setup({Tables::MilestoneType::DailyQuest});
    // The tags are part of the name, so that the picture shows what becomes of markup in a
    // player's name.
    _player->Setup("Ada <b>the first</b>");
  }

 private:
  Platform::Handle<CurrencyBar> _gold;
  Platform::Handle<CurrencyBar> _gems;
  Platform::Handle<GenericTimerBehaviour> _endsIn;
  Platform::Handle<DynamicProgressBar> _health;
  Platform::Handle<MultiSwitch> _answered;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<EnemyInstanceCard> _enemy;
  Platform::Handle<HeroStars> _stars;
  Platform::Handle<HeroStars> _manyStars;
  Platform::Handle<ItemCounter> _item;
  Platform::Handle<MilestoneProgressBarSetter> _milestones;
  Platform::Handle<PlayerAvatarBehaviour> _player;
};
// Constructed during static initialization, so the class is registered before the test opens
// PanelType::Tests.
const Platform::Registered<PartsGallery> registered;

// Goes through the gallery in one run: at rest, with a toast, with a question on top and with
// blocked input. The order matters, since each picture shows what the steps before it left behind.
TEST(PartsGalleryTest, ShowsTheSampleGameAndReactsToTaps) {
  RunningGame game;
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  panels.Open(PanelType::Tests);
  ASSERT_TRUE(game.RunUntilShown(PanelType::Tests));
  ASSERT_TRUE(driver.RunUntilIdle());
  driver.Picture("parts_gallery.png");
  EXPECT_EQ(FindFlaws(), "");

  EXPECT_TRUE(driver.Tap("Fill"));
  panels.Toast("T_COMING_SOON");
  // Longer than the bar's animation of 0.5, so the picture shows the full 0.75 together with the
  // toast.
  driver.Advance(1);
  driver.Picture("parts_gallery_toast.png");
  EXPECT_TRUE(driver.Tap("Ask"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::ConfirmationPopup));
  ASSERT_TRUE(driver.RunUntilIdle());
  driver.Picture("parts_gallery_question.png");
  EXPECT_TRUE(driver.Tap("ConfirmationPopup/Window/Right"));
  driver.Advance(1);
  // The answer alone must close the popup; the test never hides it.
  EXPECT_FALSE(panels.IsVisible(PanelType::ConfirmationPopup));

  // Only an identity for the block: the same object is passed to Block and to Unblock, so it has
  // to live until the input is free again.
  const struct : Base::Living {
  } holder;
  panels.InputBlocker()->Block(InputBlockReason::GeneralLoading, holder);
  driver.Advance(2);
  driver.Picture("parts_gallery_blocked.png");
  // The same tap works before and after the block, so its failure here can only come from the
  // blocker.
  EXPECT_FALSE(driver.Tap("Fill"));
  panels.InputBlocker()->Unblock(holder);
  EXPECT_TRUE(driver.Tap("Fill"));
}

}  // namespace
}  // namespace Brannick::Ui
