#include "tests/robot/board.h"

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/scene/game_object.h"
#include "tests/support/battle/grid_faults.h"

namespace Robot {
namespace {

using namespace Brannick;
namespace Rules = Core::Battle;
using Differences = std::vector<std::string>;

// An item that isn't moving must be in the middle of its slot.
void CompareItem(const BattleScene::VanticGrid& shown, const Rules::ItemBase& item,
                 Rules::Point2Int position, Differences& differences) {
  const auto* const view = shown.GetVanticItem(&item);
  const std::string name = item.ToString() + " at " + position.ToString();
  if (!view) return differences.push_back(name + " isn't shown");
  const Platform::Vector3 at = view->Object().Transform().LocalPosition();
  const Platform::Vector2 place = shown.PlaceOf(position);
  const bool isThere = (Platform::Vector2{at.X, at.Y} - place).Length() < 1;
  if (view->Position() != position || (item.Slots().size() == 1 && !isThere))
    differences.push_back(
        Base::Format("{0} is shown at {1}, {2} for {3}, {4}", name, at.X, at.Y, place.X, place.Y));
}

void CompareBoard(const BattleScene::VanticGrid& shown, Differences& differences) {
  std::vector<const Rules::ItemBase*> items;
  for (const Rules::Slot* const slot : shown.Grid().GetAllSlots()) {
    for (const Rules::ItemBase* const item : slot->GetItems({&Rules::ItemsGenerator::kClass})) {
      if (item->Slots().front() != slot) continue;
      items.push_back(item);
      CompareItem(shown, *item, slot->Position(), differences);
    }
  }
  for (const auto* const view : shown.CachedItems()) {
    const auto item = std::ranges::find(items, view->Item());
    if (item != items.end()) {
      items.erase(item);
      continue;
    }
    differences.push_back(Base::Format("{0} is shown at {1}, but not there", view->Object().Name(),
                                       view->Position().ToString()));
  }
}

// Heroes who have left the battle aren't shown any more.
void CompareHero(const BattleScene::VanticGameController& battle, Rules::IBattleHero& hero,
                 Differences& differences) {
  auto* const view = battle.GetVanticBattleHero(&hero);
  if (!view) return;
  const auto health = hero.Health().CurrentValue();
  if (view->Health().Current() != health)
    differences.push_back(Base::Format("{0} shows a health of {1} for {2}", view->Object().Path(),
                                       view->Health().Current(), health));
  const auto mana = hero.Mana().CurrentValue();
  if (!hero.IsDied() && view->Mana().Current() != mana)
    differences.push_back(Base::Format("{0} is charged to {1} for {2}", view->Object().Path(),
                                       view->Mana().Current(), mana));
}

}  // namespace

Differences FindWrongBattle(const ServiceLocator& services) {
  if (!services.PanelsManager()) return {};  // the game is restarting
  const auto top = services.PanelsManager()->GetTopMostPanel();
  if (!top || top->Type() != PanelType::Battle || !top->PanelBehaviour()) return {};
  const auto* const battle =
      top->PanelBehaviour()->Object().GetInChildren<BattleScene::VanticGameController>();
  if (!battle || !battle->BattleLoaded() || battle->IsInPreBattle() || battle->IsGameEnded() ||
      battle->VanticCommandsManager().IsPlayingCommands())
    return {};
  Differences differences;
  const Rules::IGameConfig& rules = battle->GameConfig();
  const std::string fault = Rules::FindFault(battle->VanticGrid().Grid(),
                                             rules.GridController().Gravity().GravityDirection());
  if (!fault.empty()) differences.push_back("the board has " + fault);
  CompareBoard(battle->VanticGrid(), differences);
  for (Rules::IBattleHero* const hero : rules.BattlePlayerHeroes().Heroes())
    CompareHero(*battle, *hero, differences);
  for (Rules::IBattleHero* const enemy : rules.EnemiesWaves().CurrentWave().Heroes())
    CompareHero(*battle, *enemy, differences);
  return differences;
}

std::string FindHint() {
  for (const auto* const item :
       Platform::Runtime::Current().FindAll<BattleScene::VanticItemBase>()) {
    if (item->IsActiveAndEnabled() && item->Picture().IsHighlighted())
      return Base::Format("Slot ({0};{1})", item->Position().X, item->Position().Y);
  }
  return "";
}

}  // namespace Robot
