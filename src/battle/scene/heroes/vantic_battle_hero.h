#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/combat/heroes/hero.h"
#include "battle/scene/forward.h"
#include "battle/scene/heroes/hero_stat.h"
#include "battle/setup/records/combatant_data.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class IPrefabPool;
class OstrelImage;
}  // namespace Ostrel::Vantic
namespace Brannick::Ui {
class HeroStars;
class MultiSwitch;
class PrefabValuesTracker;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class AttackNumbersAnimator;
class HeroBarAnimator;
class RefreshStatusesBehaviour;
class VanticStatusesManager;

// A component of a combatant's view that shows one kind of event, such as a change of his mana.
class IVanticHeroBehaviour {
 public:
  virtual ~IVanticHeroBehaviour() = default;
  virtual void Init(VanticBattleHero& view) = 0;
  virtual void UnSubscribeToCommandsManager() = 0;
};

// The view of a combatant, which is a hero or an enemy. It shows his state at the point that the
// playback of the battle has reached. The rules engine may already be further ahead.
class VanticBattleHero : public SceneObject {
 public:
  using Pool = std::shared_ptr<Ostrel::Vantic::IPrefabPool>;

  VanticBattleHero();
  ~VanticBattleHero() override;

  // False before the fight, when the cards show the player's heroes without combatants.
  bool HasBattleHero() const { return _battleHero; }
  Battle::IBattleHero& BattleHero() const { return *_battleHero; }
  BattleScene::VanticGameController& VanticGameController() const { return *_controller; }
  // The point at which shots at the combatant aim.
  virtual Platform::Transform& MiddlePointTransform() const = 0;
  virtual float HitAnimationSpeed() const { return 1; }
  virtual bool IsPlayingDeathAnimation() const = 0;

  VanticHeroStat<int64_t>& Health() { return _health; }
  VanticHeroStat<int64_t>& AttackPower() { return _attackPower; }
  VanticHeroStat<int64_t>& DefensePower() { return _defensePower; }
  VanticHeroStat<double>& Mana() { return _mana; }
  bool IsDead() const { return _health.Current() <= 0; }

  const Setup::VanticBattleHeroData* Data() const { return _data; }
  uint16_t Id() const;
  std::string Name() const;
  int Stars() const { return _data ? _data->Stars : 1; }
  const VanticStatusesManager& StatusesManager() const { return *_statusesManager; }
  // Plays one of the combatant's voices, if he has any:
  //
  //   View().Speak(&Model::HeroSounds::PlayAttackVoiceOver);
  void Speak(void (Model::HeroSounds::*voice)(IAudioManager&) const) const;

  virtual void UpdateElementColor();
  virtual void ReturnToPool();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void SetupBattleHero(Battle::IBattleHero& hero, BattleScene::VanticGameController& controller,
                       Pool pool);
  void SetPool(Pool pool) { _prefabPool = std::move(pool); }
  void ShowBars();
  // Must be called after the rest of the view has been set up.
  void InitBehaviours();
  Ui::MultiSwitch& ColorSwitch() const;
  Ostrel::Vantic::OstrelImage& Avatar() const;
  Ui::HeroStars* StarsView() const;  // may be null

 private:
  Platform::Handle<Ui::MultiSwitch> _multiSwitchColor;
  Platform::Handle<HeroBarAnimator> _hpBarAnimator;
  Platform::Handle<HeroBarAnimator> _manaBarAnimator;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroAvatarImage;
  Platform::Handle<Ui::HeroStars> _heroStars;

  // Set at run time, not by layouts.
  Battle::IBattleHero* _battleHero = nullptr;
  BattleScene::VanticGameController* _controller = nullptr;
  const Setup::VanticBattleHeroData* _data = nullptr;
  std::unique_ptr<VanticStatusesManager> _statusesManager;
  VanticHeroStat<int64_t> _health;
  VanticHeroStat<int64_t> _attackPower;
  VanticHeroStat<int64_t> _defensePower;
  VanticHeroStat<double> _mana;
  std::vector<IVanticHeroBehaviour*> _behaviourComponents;
  Platform::Handle<AttackNumbersAnimator> _attackNumbers;
  Platform::Handle<RefreshStatusesBehaviour> _refreshStatusesBehaviour;
  Platform::Handle<Ui::PrefabValuesTracker> _prefabValuesTracker;
  Pool _prefabPool;
};

// Returns the pool with copies of a template. `part` is the template's name in the content folder
// "Parts".
VanticBattleHero::Pool PoolOf(BattleScene::VanticGameController& controller, std::string_view part);

}  // namespace Brannick::BattleScene
