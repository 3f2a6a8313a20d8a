#pragma once

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/ui/graphic.h"
#include "platform/ui/pointer_event.h"

namespace Platform {
class Label;
}

namespace Brannick::BattleScene {

// A combatant on the screen: who it is, its health and mana, and what it is about to do.
class VanticBattleHero : public Platform::Graphic, public Platform::IPointerClickHandler {
 public:
  void Init(Battle::IBattleHero& hero, BattleScene::VanticGameController& controller);

  Battle::IBattleHero& BattleHero() const { return *_hero; }
  // Where whoever aims at it flies to.
  Platform::Transform& MiddlePointTransform() const { return Transform(); }

  // Shows what the rules hold by now.
  void Refresh();
  void SetHealth(int64_t health);
  // Hits of one skill may land after those of the next one: only the newest record counts.
  void SetHealth(int64_t health, uint64_t commandId) {
    if (commandId < std::exchange(_newestHealth, std::max(_newestHealth, commandId))) return;
    SetHealth(health);
  }
  void SetMana(double mana) { _mana = mana; }
  // Mana flies to its hero and may arrive after what came later: only the newest record counts.
  void SetMana(double mana, uint64_t commandId) {
    if (commandId < std::exchange(_newestMana, std::max(_newestMana, commandId))) return;
    _mana = mana;
  }
  void SetCanUseSkill(bool canUse, uint64_t commandId) {
    if (commandId < std::exchange(_newestSkill, std::max(_newestSkill, commandId))) return;
    _canUseSkill = canUse;
  }
  void SetAttackRate(int64_t turns);
  void SetCanUseSkill(bool canUse) { _canUseSkill = canUse; }
  void SetDead(bool isDead);
  void Lunge();

  int64_t Health() const { return _health; }
  double Mana() const { return _mana; }
  bool IsDead() const { return _isDead; }

  void OnPointerClick(Platform::PointerEvent& event) override;
  void Draw(Platform::Drawing& drawing) const override;

 private:
  void DrawFace(Platform::Drawing& drawing, const Platform::Rect& area) const;
  Platform::Label& AddLabel(std::string name, const Platform::Rect& anchors, float size);

  // At run time.
  Battle::IBattleHero* _hero = nullptr;
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _turns;
  int64_t _health = 0;
  int64_t _fullHealth = 1;
  double _mana = 0;
  double _fullMana = 1;
  uint64_t _newestHealth = 0;
  uint64_t _newestMana = 0;
  uint64_t _newestSkill = 0;
  bool _canUseSkill = false;
  bool _isDead = false;
};

// The views of one side, next to each other.
class VanticHeroes : public SceneObject, public IBattlePart {
 public:
  void ReturnToPool() override;
  void Show(const std::vector<Battle::IBattleHero*>& heroes,
            BattleScene::VanticGameController& controller);
  VanticBattleHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  const std::vector<Platform::Handle<VanticBattleHero>>& Views() const { return _views; }

 private:
  void RemoveViews();

  // At run time.
  std::vector<Platform::Handle<VanticBattleHero>> _views;
};

// The player's team. It shows what happens to any hero.
class VanticPlayerHeroes : public VanticHeroes {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  // The team, if the player changed it; then it goes on.
  void SendSelectedTeamToServer(bool /*blockInput*/, const Base::Callback<void()>& then) { then(); }
  void HighlightHeroes(bool isHighlighted) const;

 private:
  bool OnHealth(const Battle::CommandChangeHealth& command);
  bool OnMana(const Battle::CommandChangeMana& command);
  bool OnAttackRate(const Battle::CommandChangeAttackRate& command);
  bool OnCanUseSkill(const Battle::CommandCanUseSkill& command);
  bool OnDie(const Battle::CommandHeroDie& command);
  bool OnResurrect(const Battle::CommandHeroResurrect& command);
  VanticBattleHero* Find(const Battle::IBattleHero* hero) const;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

// The enemies of the present wave.
class VanticEnemiesHeroes : public VanticHeroes {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnWave(const Battle::CommandChangeWave& command);
  bool OnAttack(const Battle::CommandEnemyAttack& command);
  void ShowWave(const Battle::IEnemiesWave& wave);
  Platform::Routine ChangeWave(const Battle::IEnemiesWave* wave);
  Platform::Routine PlayAttack(Battle::Ref<const Battle::CommandEnemyAttack> command);

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

}  // namespace Brannick::BattleScene
