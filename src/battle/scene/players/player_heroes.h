#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/battle_part.h"

namespace Brannick::BattleScene {

class VanticBattlePlayerHero;
class VanticBattlePlayerHeroSlot;

// The row of the player's team.
class VanticPlayerHeroes : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  // The cards in the order of their places.
  const std::vector<Platform::Handle<VanticBattlePlayerHero>>& VanticBattlePlayerHeroes() const {
    return _vanticBattlePlayerHeroes;
  }
  VanticBattlePlayerHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  bool IsAnyHeroPlayingDeathAnimation() const;
  // Shows what the rules hold.
  void Refresh() const;
  // The team, if the player changed it; then it goes on.
  void SendSelectedTeamToServer(bool /*blockInput*/, const Base::Callback<void()>& then) { then(); }
  // Above what a tutorial blocks.
  void HighlightHeroes(bool isHighlighted) const;

  void Describe(Platform::Fields& fields) override;

 private:
  static constexpr int32_t kPlaces = 5;
  Platform::GameObject& PlaceOf(int32_t index);

  Platform::Handle<Platform::RectTransform> _spawnHeroesTransform;

  // At run time.
  std::vector<Platform::Handle<VanticBattlePlayerHero>> _vanticBattlePlayerHeroes;
};

}  // namespace Brannick::BattleScene
