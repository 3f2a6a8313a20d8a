/*
 * Lets development builds start the player's next level of a chosen type, and shows that type and
 * level number on the button. Setup writes the text on each enable and, once CustomStart has
 * subscribed, after each change of the player's state.
 */
#include "app/screens/test_levels_button.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "framework/core/kernel/code_statics.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"

namespace Brannick::App {
namespace {

using Ostrel::Core::CodeStatics;

const Platform::Registered<TestLevelsButton> registered;

}  // namespace

void TestLevelsButton::CustomStart() {
  SceneObject::CustomStart();
  if (!CodeStatics::IsDevelopmentBuild()) {
    // Other builds switch the object off and return before subscribing, so no state change updates
    // a hidden button.
    Object().SetActive(false);
    return;
  }
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Setup(); }});
}

void TestLevelsButton::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Setup();
}

void TestLevelsButton::Setup() {
  // The label is optional: without it the button has no text to update but still works.
  if (!_text) return;
  const uint16_t level = Services().DataRoot()->CurrentPlayer().GetLevelNo(_type);
  _text->SetText(Base::Format("{0} LVL {1}", _type, level));
}

void TestLevelsButton::OnClick() {
  const auto& services = Services();
  // The build is checked here too, so a click never starts a level outside development builds,
  // whether or not the object is hidden.
  if (!CodeStatics::IsDevelopmentBuild()) {
    if (_showAlert) services.PanelsManager()->Toast("T_COMING_SOON");
    return;
  }
  Model::LevelsCache& levels = services.DataRoot()->Levels();
  if (!levels.GetLevelsByType(_type)) {
    services.PanelsManager()->Toast("T_NO_LVL_AVAILABLE");
    return;
  }
  const uint16_t next = services.DataRoot()->CurrentPlayer().GetLevelNo(_type);
  // Past the last level, the button starts again from level 1: with levels 1 to 20 and a next
  // number of 21, it opens level 1.
  services.BattleDataFactory()->GoToBattlePanel(_type, levels.TryGetLevel(_type, next) ? next : 1);
}

void TestLevelsButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_text, _type, _showAlert));
  fields.Press("OnClick", &TestLevelsButton::OnClick);
}

}  // namespace Brannick::App
