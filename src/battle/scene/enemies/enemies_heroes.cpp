#include "battle/scene/enemies/enemies_heroes.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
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
#include "platform/animation/tween.h"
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
  fields.Optional(FIELDS(_customSpotHeights));
}

void VanticEnemiesHeroes::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &VanticEnemiesHeroes::OnWaveChange);
  const auto& heroes = controller.GameConfig().EnemiesWaves().CurrentWave().Heroes();
  _routines.Stop();
  _routines.Start(InitHeroes({heroes.begin(), heroes.end()},
                             controller.VanticBattleGameConfig().PlayShowAnimationOnInit,
                             Platform::Finally({})));
}

void VanticEnemiesHeroes::ReturnToPool() {
  _routines.Stop();
  for (const auto& view : std::exchange(_vanticEnemies, {}))
    if (view) view->ReturnToPool();
}

bool VanticEnemiesHeroes::OnWaveChange(const Battle::CommandChangeWave& command) {
  _routines.Stop();
  const auto& heroes = command.Wave->Heroes();
  Platform::Finally confirm(
      {this, [this] {
         _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandChangeWave>(
             {this, &VanticEnemiesHeroes::OnWaveChange});
       }});
  _routines.Start(InitHeroes({heroes.begin(), heroes.end()}, true, std::move(confirm)));
  return true;
}

Platform::Routine VanticEnemiesHeroes::InitHeroes(std::vector<Battle::IBattleEnemyHero*> enemies,
                                                  bool isShown, Platform::Finally /*confirm*/) {
  co_await Platform::WaitWhile([this] {
    const auto* const background = _controller->FindPart<VanticBackground>();
    return IsAnyHeroPlayingDeathAnimation() || (background && background->IsPlayingAnimation());
  });
  for (const auto& view : std::exchange(_vanticEnemies, {}))
    if (view) view->ReturnToPool();
  _rows = 1;
  for (const Battle::IBattleEnemyHero* const enemy : enemies)
    _rows = std::max(_rows, StandOf(*enemy, enemies).Row + 1);
  for (Battle::IBattleEnemyHero* const enemy : enemies) {
    if (!InitHero(*enemy) || !isShown) continue;
    _vanticEnemies.back()->PlayShowAnimation();
    PlaySound(Sounds::EnemiesCome);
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
  const Platform::Rect place = PlaceOf(enemy);
  view->Init(enemy, *_controller, pool,
             {.Size = place.Size(),
              .NarrowestWidth = Widths().min,
              .IsBoss = IsBoss(enemy),
              .UseHeroTemplates =
                  _controller->VanticBattleGameConfig().LevelType == Tables::LevelType::PvP});
  view->Transform().SetLocalPosition({place.Center().X, place.Y, 0});
  _vanticEnemies.emplace_back(view);
  return true;
}

bool VanticEnemiesHeroes::IsBoss(Battle::IBattleHero& enemy) const {
  const auto* const data = _controller->VanticBattleGameConfig().BattleHeroesData.Find(&enemy);
  const auto row = data && data->EnemyId != 0
                       ? Services().DataRoot()->EnemiesTemplates().Find(data->EnemyId)
                       : nullptr;
  return row && row->Data().IsBoss();
}

float VanticEnemiesHeroes::ColumnEdge(int32_t column) const {
  const VanticGrid& grid = _controller->VanticGrid();
  const float first = Transform().ToLocal(grid.GetPosition({0, 0})).X;
  const float width = Transform().ToLocal(grid.GetPosition({1, 0})).X - first;
  return first + width * (static_cast<float>(column) - 0.5F);
}

auto VanticEnemiesHeroes::StandOf(const Battle::IBattleEnemyHero& enemy,
                                  std::span<Battle::IBattleEnemyHero* const> all) -> Stand {
  const auto columns = enemy.HitSlotXPositions();
  const auto isHidden = [&](int32_t column) {
    return std::ranges::any_of(all, [&](const Battle::IBattleEnemyHero* other) {
      return other->HitPriority() < enemy.HitPriority() &&
             std::ranges::count(other->HitSlotXPositions(), column) > 0;
    });
  };
  const auto first = std::ranges::find_if_not(columns, isHidden);
  if (first != columns.end()) return {*first, *(std::find_if(first, columns.end(), isHidden) - 1)};
  const auto* const front =
      *std::ranges::min_element(all, {}, &Battle::IBattleEnemyHero::HitPriority);
  return {columns.front(), columns.back(), enemy.HitPriority() - front->HitPriority()};
}

std::vector<Battle::IBattleEnemyHero*> VanticEnemiesHeroes::Standing() const {
  std::vector<Battle::IBattleEnemyHero*> all;
  for (auto* const enemy : _controller->GameConfig().EnemiesWaves().CurrentWave().Heroes()) {
    const auto* const view = GetVanticBattleHero(enemy);
    if (view ? !view->IsDead() : !enemy->IsDied()) all.push_back(enemy);
  }
  return all;
}

Platform::Rect VanticEnemiesHeroes::PlaceOf(const Battle::IBattleEnemyHero& enemy) const {
  const Platform::Rect area = Transform().AsRectangle()->Rect();
  const auto all = Standing();
  const Stand stand = StandOf(enemy, all);
  const float left = ColumnEdge(stand.First);
  const float raised = StepBack() + SpotHeight() * static_cast<float>(stand.Row);
  float height = Room() - raised;
  // Nobody hides those behind him, nor their bars.
  for (const Battle::IBattleEnemyHero* const other : all) {
    const Stand theirs = StandOf(*other, all);
    const int32_t rows = theirs.Row - stand.Row;
    if (rows > 0 && theirs.First <= stand.Last && stand.First <= theirs.Last) {
      height = std::min(height, SpotHeight() * static_cast<float>(rows));
    }
  }
  return {left, area.Y + raised, ColumnEdge(stand.Last + 1) - left, height};
}

std::ranges::minmax_result<float> VanticEnemiesHeroes::Widths() const {
  const auto all = Standing();
  std::vector<float> widths;
  for (const Battle::IBattleEnemyHero* const enemy : all) {
    const Stand stand = StandOf(*enemy, all);
    widths.push_back(ColumnEdge(stand.Last + 1) - ColumnEdge(stand.First));
  }
  if (widths.empty()) widths.push_back(Transform().AsRectangle()->Width());
  return std::ranges::minmax(widths);
}

void VanticEnemiesHeroes::PlaceHeroes() const {
  if (!_controller || !_controller->Config()) return;
  for (const auto& view : _vanticEnemies) {
    const Platform::Rect place = PlaceOf(*view->BattleHero().AsEnemy());
    Platform::Tween::KillAllOf(view->Transform());
    view->SetSize(place.Size(), Widths().min);
    view->Transform().SetLocalPosition({place.Center().X, place.Y, 0});
  }
}

void VanticEnemiesHeroes::CloseRanks() const {
  constexpr float kSeconds = 0.3F;
  for (const auto& view : _vanticEnemies) {
    if (!view || view->IsDead()) continue;
    const Platform::Rect place = PlaceOf(*view->BattleHero().AsEnemy());
    Platform::RectTransform& stand = *view->Transform().AsRectangle();
    Platform::Tween::KillAllOf(stand);
    Platform::Tween::Property(stand, &Platform::Transform::LocalPosition,
                              &Platform::Transform::SetLocalPosition,
                              {place.Center().X, place.Y, 0}, kSeconds);
    // It grows on its way, for at its old place there may be no room.
    Platform::Tween::Property(
        stand, &Platform::RectTransform::Size,
        [enemy = view.Get(), narrowest = Widths().min](
            Platform::RectTransform&, Platform::Vector2 size) { enemy->SetSize(size, narrowest); },
        place.Size(), kSeconds);
  }
}

// Several rows reach higher, up beside the signs at the edges. One leaves room for the numbers that
// float above its heads.
float VanticEnemiesHeroes::Room() const {
  constexpr float kBesideSigns = 70;
  return Transform().AsRectangle()->Height() + (_rows > 1 ? kBesideSigns : 0);
}

// A single row stands further back where the sky is high, on the land and not at its edge.
float VanticEnemiesHeroes::StepBack() const {
  if (_rows > 1) return 0;
  constexpr float kPart = 0.35F;  // of what the highest figure leaves free
  constexpr float kPlate = 40;
  return std::max(0.0F, Room() - kPlate - Widths().max) * kPart;
}

// Where the sky is high, all rows have more of it.
float VanticEnemiesHeroes::SpotHeight() const {
  constexpr float kShared = 0.9F;  // the last row needs more than its part
  const auto custom =
      std::ranges::find(_customSpotHeights, _controller->VanticBattleGameConfig().LevelType,
                        &CustomIntProperty::Type);
  const int32_t lowest = custom == _customSpotHeights.end() ? _defaultSpotHeight : custom->Value;
  return std::max(static_cast<float>(lowest), Room() * kShared / static_cast<float>(_rows));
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
