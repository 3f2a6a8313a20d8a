/*
 * Takes the player to the battle of the campaign level that the player's data gives as next, or
 * shows a toast if there is no such level.
 */
#include "app/screens/next_level_button.h"

#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::App {
namespace {

const Platform::Registered<NextLevelButton> registered;

}  // namespace

void NextLevelButton::OnClick() {
  const auto* const services = ServiceLocator();
  if (!services) return;
  constexpr auto type = Tables::LevelType::Campaign;
  const uint16_t next = services->DataRoot()->CurrentPlayer().GetLevelNo(type);
  // The number may run past the last level. If the campaign ends at 40 and the player's number is
  // 41, the lookup fails and no battle is opened.
  if (!services->DataRoot()->Levels().TryGetLevel(type, next)) {
    Toast("T_NO_LVL_AVAILABLE");
    return;
  }
  services->BattleDataFactory()->GoToBattlePanel(type, next);
}

void NextLevelButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Press("OnClick", &NextLevelButton::OnClick);
}

}  // namespace Brannick::App
