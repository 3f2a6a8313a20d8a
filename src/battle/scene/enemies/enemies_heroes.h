#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "data/tables/static/enumerations.h"
#include "platform/frame/finally.h"
#include "platform/math/vector.h"

namespace Brannick::BattleScene {

class VanticEnemyHero;

// The enemies of the present wave, each above its columns of the grid. Rows behind stand higher.
class VanticEnemiesHeroes : public SceneObject, public IBattlePart {
 public:
  // For battles with more or less room.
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
  // In front of the columns from which it is reached; behind the others if they hide it wholly.
  struct Stand {
    int32_t First = 0;  // column
    int32_t Last = 0;
    int32_t Row = 0;
  };
  static Stand StandOf(const Battle::IBattleEnemyHero& enemy,
                       std::span<Battle::IBattleEnemyHero* const> all);
  bool IsAnyHeroPlayingDeathAnimation() const;
  bool IsBoss(Battle::IBattleHero& enemy) const;
  // Somebody has fallen, and whoever stood beside him takes his room; or he is back and needs it.
  void CloseRanks() const;
  float Room() const;
  float StepBack() const;
  float SpotHeight() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void OnRectangleChanged() override { PlaceHeroes(); }

 private:
  bool OnWaveChange(const Battle::CommandChangeWave& command);
  Platform::Routine InitHeroes(std::vector<Battle::IBattleEnemyHero*> enemies, bool isShown,
                               Platform::Finally confirm);
  bool InitHero(Battle::IBattleEnemyHero& enemy);
  void PlaceHeroes() const;
  // Who hasn't fallen yet, as the screen shows it.
  std::vector<Battle::IBattleEnemyHero*> Standing() const;
  Platform::Rect PlaceOf(const Battle::IBattleEnemyHero& enemy) const;
  std::ranges::minmax_result<float> Widths() const;  // of the narrowest place and the widest
  // The left edge of a column of the grid.
  float ColumnEdge(int32_t column) const;

  int _defaultSpotHeight = 180;
  std::vector<CustomIntProperty> _customSpotHeights;
  float _delayBetweenSpawnHeroes = 0.5F;

  // At run time.
  BattleRoutines _routines;
  BattleScene::VanticGameController* _controller = nullptr;
  std::vector<Platform::Handle<VanticEnemyHero>> _vanticEnemies;
  int32_t _rows = 1;
};

}  // namespace Brannick::BattleScene
