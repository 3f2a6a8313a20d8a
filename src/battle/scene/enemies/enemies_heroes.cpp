/*
 * Builds the row of enemy views for a wave and keeps each one above its grid columns. Init and the
 * wave change command both end in the InitHeroes routine, which waits for running animations,
 * swaps the old views for new pooled ones and may reveal them one by one. Place derives position
 * and size from the grid, and runs again whenever the rectangle changes. The list of views is
 * shared by the routine, the layout and the lookups, so the routine is stopped before anything
 * else replaces or empties the list.
 */
#include "battle/scene/enemies/enemies_heroes.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "base/sort.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/hud/background.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/data_root.h"
#include "framework/core/engine/prefab_pool.h"
#include "model/heroes/enemies_templates.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticEnemiesHeroes> registered;

}  // namespace

void VanticEnemiesHeroes::CustomIntProperty::Describe(Platform::Fields& fields) {
  fields(FIELDS(Type, Value));
}

void VanticEnemiesHeroes::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_defaultSpotHeight, _delayBetweenSpawnHeroes));
  fields.Optional(FIELDS(_customSpotHeights, _legend));
}

void VanticEnemiesHeroes::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &VanticEnemiesHeroes::OnWaveChange);
  const auto& heroes = controller.GameConfig().EnemiesWaves().CurrentWave().Heroes();
  // A routine that is still waiting would later add its own views to the same list, so it has to
  // end before the next one starts.
  _routines.Stop();
  // The wave's list is copied because the routine goes on after this call returns. The enemies
  // themselves are only pointed to and must outlive its waits. Nothing waits for the first wave,
  // so its confirmation is empty.
  _routines.Start(InitHeroes({heroes.begin(), heroes.end()},
                             controller.VanticBattleGameConfig().PlayShowAnimationOnInit,
                             Platform::Finally({})));
}

void VanticEnemiesHeroes::ReturnToPool() {
  // Stopping comes first. Otherwise a suspended InitHeroes could add views after the list has been
  // emptied.
  _routines.Stop();
  for (const auto& view : std::exchange(_vanticEnemies, {}))
    if (view) view->ReturnToPool();
}

bool VanticEnemiesHeroes::OnWaveChange(const Battle::CommandChangeWave& command) {
  _routines.Stop();
  const auto& heroes = command.Wave->Heroes();
  // The command is confirmed through this object and not at the end of this method, because the
  // new enemies appear over several frames. InitHeroes takes it over and holds it.
  Platform::Finally confirm(
      {this, [this] {
         _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandChangeWave>(
             {this, &VanticEnemiesHeroes::OnWaveChange});
       }});
  _routines.Start(InitHeroes({heroes.begin(), heroes.end()}, true, std::move(confirm)));
  return true;
}

// The last parameter is never read. It lives in the coroutine's frame, so it is released when the
// routine finishes or is destroyed, and the wave change stays unconfirmed until then.
Platform::Routine VanticEnemiesHeroes::InitHeroes(std::vector<Battle::IBattleEnemyHero*> enemies,
                                                  bool isShown, Platform::Finally /*confirm*/) {
  co_await Platform::WaitWhile([this] {
    const auto* const background = _controller->FindPart<VanticBackground>();
    return IsAnyHeroPlayingDeathAnimation() || (background && background->IsPlayingAnimation());
  });
  // The old views stay in the list during the wait above, because that wait asks them about their
  // death animations.
  for (const auto& view : std::exchange(_vanticEnemies, {}))
    if (view) view->ReturnToPool();
  // Sorts the enemies from back to front, and then from left to right.
  Base::StableSort(enemies, [](Battle::IBattleEnemyHero* a, Battle::IBattleEnemyHero* b) {
    // For example, enemies with priority and first column (0, 3), (1, 2) and (0, 0) end up as (1,
    // 2), (0, 0), (0, 3). Each enemy needs at least one column, since front() is read.
    if (a->HitPriority() != b->HitPriority()) return a->HitPriority() > b->HitPriority();
    return a->HitSlotXPositions().front() < b->HitSlotXPositions().front();
  });
  for (Battle::IBattleEnemyHero* const enemy : enemies) {
    // An enemy without a view costs no delay. If the wave isn't shown with an animation, all views
    // are set up in one go.
    if (!InitHero(*enemy) || !isShown) continue;
    _vanticEnemies.back()->PlayShowAnimation();
    PlaySound(Sounds::EnemiesCome);
    // The wait also follows the last enemy. With the default of 0.5 seconds, three enemies appear
    // at 0, 0.5 and 1 second, and the routine ends at 1.5.
    co_await Platform::WaitSeconds(_delayBetweenSpawnHeroes);
  }
}

bool VanticEnemiesHeroes::InitHero(Battle::IBattleEnemyHero& enemy) {
  const auto pool = PoolOf(*_controller, "VanticEnemyHero");
  Platform::GameObject* const object = pool ? pool->GetOrCreate(&Object()) : nullptr;
  auto* const view = object ? object->Get<VanticEnemyHero>() : nullptr;
  if (!view) {
    GLog::Error(Base::Format(
        "Returned GameObject from pool: {0} doesn't have component with class type: {1}",
        pool ? pool->Name() : "", "VanticEnemyHero"));
    return false;
  }
  object->SetActive(true);
  view->Init(enemy, *_controller, pool,
             {.IsBoss = IsBoss(enemy),
              .UseHeroTemplates =
                  _controller->VanticBattleGameConfig().LevelType == Tables::LevelType::PvP});
  // Place reads the enemy from the view, so it must follow Init. The view joins the list last,
  // where InitHeroes picks it up with back().
  Place(*view);
  _vanticEnemies.emplace_back(view);
  return true;
}

bool VanticEnemiesHeroes::IsBoss(Battle::IBattleHero& enemy) const {
  const auto* const data = _controller->VanticBattleGameConfig().BattleHeroesData.Find(&enemy);
  // An EnemyId of 0 means that there is no template to look up. Such a hero is never a boss.
  const auto row = data && data->EnemyId != 0
                       ? Services().DataRoot()->EnemiesTemplates().Find(data->EnemyId)
                       : nullptr;
  return row && row->Data().IsBoss();
}

// Grid positions count as the centres of cells, hence the half column. With centres at 50 and 150,
// column 0 starts at 0 and column 3 at 300. A column past the last one is valid too, and gives the
// right edge of its neighbour.
float VanticEnemiesHeroes::ColumnEdge(int32_t column) const {
  const VanticGrid& grid = _controller->VanticGrid();
  const float first = Transform().ToLocal(grid.GetPosition({0, 0})).X;
  const float width = Transform().ToLocal(grid.GetPosition({1, 0})).X - first;
  return first + width * (static_cast<float>(column) - 0.5F);
}

// Moves an enemy to its first column and to the height of its row. Then sets the size of its
// figure, which depends on this position.
void VanticEnemiesHeroes::Place(VanticEnemyHero& view) const {
  const Battle::IBattleEnemyHero& enemy = *view.BattleHero().AsEnemy();
  const auto columns = enemy.HitSlotXPositions();
  const Platform::Rect area = Transform().AsRectangle()->Rect();
  const float left = ColumnEdge(columns.front());
  // Priority 0 stands on the lower edge of the area. With the default height of 180, priority 1
  // stands 180 above it.
  view.Transform().SetLocalPosition(
      {left, area.Y + static_cast<float>(enemy.HitPriority()) * SpotHeight(), 0});
  view.SetSize({ColumnEdge(columns.back() + 1) - left, area.Height}, StandWidthOf(enemy));
}

float VanticEnemiesHeroes::StandWidthOf(const Battle::IBattleEnemyHero& enemy) const {
  const auto columns = enemy.HitSlotXPositions();
  int32_t end = columns.back() + 1;
  // Reads the wave and not the views, because views are created one at a time and a neighbour that
  // is still to come must already count. If an enemy covers columns 1 to 4 and another starts at
  // 3, the figure gets columns 1 and 2. Enemies that start at the same column or further left,
  // including this one, don't limit it.
  for (const auto* const other : _controller->GameConfig().EnemiesWaves().CurrentWave().Heroes()) {
    const int32_t first = other->HitSlotXPositions().front();
    if (first > columns.front()) end = std::min(end, first);
  }
  return ColumnEdge(end) - ColumnEdge(columns.front());
}

void VanticEnemiesHeroes::PlaceHeroes() const {
  // The rectangle can change before Init has set the controller. There is nothing to place then.
  if (!_controller || !_controller->Config()) return;
  for (const auto& view : _vanticEnemies)
    Place(*view);
}

float VanticEnemiesHeroes::SpotHeight() const {
  // The first entry for the level type wins if there are several.
  const auto custom =
      std::ranges::find(_customSpotHeights, _controller->VanticBattleGameConfig().LevelType,
                        &CustomIntProperty::Type);
  return static_cast<float>(custom == _customSpotHeights.end() ? _defaultSpotHeight
                                                               : custom->Value);
}

VanticEnemyHero* VanticEnemiesHeroes::GetVanticBattleHero(const Battle::IBattleHero* hero) const {
  for (const auto& view : _vanticEnemies) {
    if (view && view->HasBattleHero() && &view->BattleHero() == hero) return view.Get();
  }
  return nullptr;
}

bool VanticEnemiesHeroes::IsAnyHeroPlayingDeathAnimation() const {
  return std::ranges::any_of(
      _vanticEnemies, [](const auto& view) { return view && view->IsPlayingDeathAnimation(); });
}

}  // namespace Brannick::BattleScene
