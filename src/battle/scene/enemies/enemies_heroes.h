#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "data/tables/static/levels.h"
#include "platform/frame/finally.h"
#include "platform/math/vector.h"

namespace Brannick::BattleScene {

class VanticEnemyHero;

// Shows the enemies of the current wave, each above its columns of the grid. Back rows stand
// higher. When an enemy dies, the others don't move.
class VanticEnemiesHeroes : public SceneObject, public IBattlePart {
 public:
  // A value, such as the height of a row of enemies, that replaces the default in levels of one
  // type.
  struct CustomIntProperty {
    Tables::LevelType Type = Tables::LevelType::None;
    int Value = 0;
    void Describe(Platform::Fields& fields);
  };

  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  const std::vector<Platform::Handle<VanticEnemyHero>>& VanticEnemies() const {
    return _vanticEnemies;
  }
  VanticEnemyHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  bool IsAnyHeroPlayingDeathAnimation() const;
  bool IsBoss(Battle::IBattleHero& enemy) const;
  float SpotHeight() const;
  // The legend that shows which colour beats which. Figures must not cover it. Null if there is
  // none.
  const Platform::Handle<Platform::RectTransform>& Legend() const { return _legend; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void OnRectangleChanged() override { PlaceHeroes(); }

 private:
  bool OnWaveChange(const Battle::CommandChangeWave& command);
  Platform::Routine InitHeroes(std::vector<Battle::IBattleEnemyHero*> enemies, bool isShown,
                               Platform::Finally confirm);
  bool InitHero(Battle::IBattleEnemyHero& enemy);
  void PlaceHeroes() const;
  void Place(VanticEnemyHero& view) const;
  // Returns the width for the enemy's figure. It is the width of the enemy's columns, but only up
  // to the next enemy on the right.
  float StandWidthOf(const Battle::IBattleEnemyHero& enemy) const;
  // The left edge of a column of the grid.
  float ColumnEdge(int32_t column) const;

  int _defaultSpotHeight = 180;
  std::vector<CustomIntProperty> _customSpotHeights;
  float _delayBetweenSpawnHeroes = 0.5F;
  Platform::Handle<Platform::RectTransform> _legend;

  // Set at run time, not by layouts.
  BattleRoutines _routines;
  BattleScene::VanticGameController* _controller = nullptr;
  std::vector<Platform::Handle<VanticEnemyHero>> _vanticEnemies;
};

}  // namespace Brannick::BattleScene
