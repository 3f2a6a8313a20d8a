/*
 * Backs the view of one combatant with his stats, data and child components, and takes it from
 * setup to its return to the pool. CustomAwake gathers the child components. For a fight,
 * SetupBattleHero stores the combatant, the pool and the starting stats, ShowBars ties the bars to
 * those stats, and InitBehaviours hands the finished view to its behaviours, so the calls belong
 * in this order. ReturnToPool cuts these links again, and the view then has no combatant until the
 * next setup.
 */
#include "battle/scene/heroes/vantic_battle_hero.h"

#include <limits>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/scene/heroes/attack_numbers.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/heroes/statuses.h"
#include "battle/scene/hud/battle_hud.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"
#include "ui/toolkit/pools/prefab_values_tracker.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattleHero> registered;

}  // namespace

// The controller must already have a BattleHud part, because the pool is looked up by the template
// which that part holds.
VanticBattleHero::Pool PoolOf(BattleScene::VanticGameController& controller,
                              std::string_view part) {
  return controller.PrefabPoolsManager().GetPool(
      &controller.FindPart<BattleHud>()->TemplateOf(part), 0);
}

VanticBattleHero::VanticBattleHero() = default;
VanticBattleHero::~VanticBattleHero() = default;

void VanticBattleHero::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_multiSwitchColor, _hpBarAnimator, _heroAvatarImage));
  // A layout may leave these two out, so ShowBars checks the mana bar and StarsView can return
  // null.
  fields.Optional(FIELDS(_manaBarAnimator, _heroStars));
}

void VanticBattleHero::CustomAwake() {
  SceneObject::CustomAwake();
  // InitBehaviours and ReturnToPool both walk this list, so a behaviour added to the view after
  // this point gets neither Init nor UnSubscribeToCommandsManager.
  _behaviourComponents = Object().GetAllInChildren<IVanticHeroBehaviour>(true);
  _attackNumbers = Object().GetInChildren<AttackNumbersAnimator>(true);
  _refreshStatusesBehaviour = Object().GetInChildren<RefreshStatusesBehaviour>(true);
  _prefabValuesTracker = Object().GetInChildren<Ui::PrefabValuesTracker>(true);
}

Ui::MultiSwitch& VanticBattleHero::ColorSwitch() const {
  return *_multiSwitchColor;
}
Ostrel::Vantic::OstrelImage& VanticBattleHero::Avatar() const {
  return *_heroAvatarImage;
}
Ui::HeroStars* VanticBattleHero::StarsView() const {
  return _heroStars.Get();
}

// A HeroId other than 0 wins. With HeroId 0 and EnemyId 57 the result is 57, and without data it
// is 0.
uint16_t VanticBattleHero::Id() const {
  if (!_data) return 0;
  return _data->HeroId != 0 ? _data->HeroId : _data->EnemyId;
}

std::string VanticBattleHero::Name() const {
  if (_data && !_data->Name.empty()) return _data->Name;
  // The check comes first because the pointer is null before setup and after ReturnToPool. A view
  // without a combatant is named as a player's hero.
  return HasBattleHero() && _battleHero->AsEnemy() ? "ENEMY HERO" : "PLAYER HERO";
}

void VanticBattleHero::Speak(void (Model::HeroSounds::*voice)(IAudioManager&) const) const {
  if (_data) (_data->Sounds.*voice)(*Services().AudioManager());
}

void VanticBattleHero::SetupBattleHero(Battle::IBattleHero& hero,
                                       BattleScene::VanticGameController& controller, Pool pool) {
  constexpr int64_t most = std::numeric_limits<int64_t>::max();
  _battleHero = &hero;
  _controller = &controller;
  _prefabPool = std::move(pool);
  const auto& config = controller.VanticBattleGameConfig();
  // Null if the config has no data for this combatant. Id, Name, Stars and Speak each have a
  // fallback for that.
  _data = config.BattleHeroesData.Find(&hero);
  // Holds a reference to this hero's own manager, so each setup needs a new one, and the hero must
  // live as long as it is used.
  _statusesManager = std::make_unique<VanticStatusesManager>(hero.StatusesManager(), config);
  const int64_t health = hero.Health().OriginalValue();
  const int64_t attack = hero.AttackPower().GetOriginalRawAttackPower();
  const int64_t defence = hero.DefensePower().GetOriginalRawDefense();
  const double mana = hero.Mana().MaxValue();
  _health.Setup({.Original = health, .Current = health, .Min = 0, .Max = health});
  // Attack and defence have no practical upper limit, whereas the Max of health and mana is the
  // original value.
  _attackPower.Setup({.Original = attack, .Current = attack, .Min = 0, .Max = most});
  _defensePower.Setup({.Original = defence, .Current = defence, .Min = 0, .Max = most});
  // Mana is the one stat that starts at 0 instead of its original value.
  _mana.Setup({.Original = mana, .Current = 0, .Min = 0, .Max = mana});
}

void VanticBattleHero::ShowBars() {
  _hpBarAnimator->Init(static_cast<double>(_health.Original()),
                       static_cast<double>(_health.Current()));
  // The lambda is there to convert the whole numbers of health to the bar's doubles. Mana is a
  // double already, so its bar can take SetBar directly.
  _health.OnChange().Add({_hpBarAnimator.Get(), [this](int64_t full, int64_t current) {
                            _hpBarAnimator->SetBar(static_cast<double>(full),
                                                   static_cast<double>(current));
                          }});
  if (!_manaBarAnimator) return;
  // Hides the bar of a combatant whose maximum mana is 0.
  _manaBarAnimator->Object().SetActive(_mana.Original() > 0);
  _manaBarAnimator->Init(_mana.Original(), _mana.Current());
  _mana.OnChange().Add({_manaBarAnimator.Get(), &HeroBarAnimator::SetBar});
}

void VanticBattleHero::InitBehaviours() {
  // The numbers get their pool before any behaviour is initialised. PoolOf needs _controller, so
  // SetupBattleHero must have run.
  if (_attackNumbers) _attackNumbers->SetPool(PoolOf(*_controller, "AttackNumbersVisualizer"));
  for (IVanticHeroBehaviour* const behaviour : _behaviourComponents)
    behaviour->Init(*this);
  if (_refreshStatusesBehaviour) {
    _refreshStatusesBehaviour->SetPool(PoolOf(*_controller, "VanticBattleStatusIcon"));
  }
}

// Needs a combatant, so call it between SetupBattleHero and ReturnToPool.
void VanticBattleHero::UpdateElementColor() {
  _multiSwitchColor->SetState(_battleHero->HeroColor());
}

void VanticBattleHero::ReturnToPool() {
  _battleHero = nullptr;
  _data = nullptr;
  // A view that no pool owns is destroyed, so there is no point in resetting it for another use.
  if (!_prefabPool) {
    GLog::Warning(
        Base::Format("Can't find prefab pool. Destroying GameObjectType: {0} GameObjectName: {1} "
                     "with Destroy method",
                     Class().Name(), Object().Name()));
    Destroy(&Object());
    return;
  }
  Object().SetActive(false);
  for (IVanticHeroBehaviour* const behaviour : _behaviourComponents)
    behaviour->UnSubscribeToCommandsManager();
  if (_attackNumbers) _attackNumbers->ReturnToPool();
  _multiSwitchColor->SetState(-1);
  if (_prefabValuesTracker) _prefabValuesTracker->ResetPrefab();
  // Empties the member before the object goes back, while the local copy keeps the pool alive
  // during the call. The next user of the view must supply a pool again.
  const Pool pool = std::exchange(_prefabPool, nullptr);
  pool->Return(&Object());
}

}  // namespace Brannick::BattleScene
