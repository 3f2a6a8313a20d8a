#include "battle/scene/players/player_heroes.h"

#include <algorithm>

#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/players/player_hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticPlayerHeroes> registered;

}  // namespace

void VanticPlayerHeroes::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_spawnHeroesTransform));
}

void VanticPlayerHeroes::Init(BattleScene::VanticGameController& controller) {
  ReturnToPool();
  const auto pool = PoolOf(controller, "VanticBattlePlayerHero");
  for (Battle::IBattleHero* const hero : controller.GameConfig().BattlePlayerHeroes().Heroes()) {
    const int32_t place = std::clamp(hero->PositionForSkills().X - 1, 0, kPlaces - 1);
    Platform::GameObject* const object = pool ? pool->GetOrCreate(&PlaceOf(place)) : nullptr;
    auto* const card = object ? object->Get<VanticBattlePlayerHero>() : nullptr;
    if (!card) {
      GLog::Error("Can't make the card of a hero");
      continue;
    }
    object->SetActive(true);
    card->Transform().AsRectangle()->SetAnchoredPosition({});
    card->Init(*hero, controller, pool);
    _vanticBattlePlayerHeroes.emplace_back(card);
  }
}

Platform::GameObject& VanticPlayerHeroes::PlaceOf(int32_t index) {
  Platform::GameObject& row = _spawnHeroesTransform->Object();
  while (static_cast<int32_t>(row.ChildCount()) <= index) {
    const auto place = static_cast<float>(row.ChildCount());
    Platform::RectTransform& rectangle =
        *Platform::GameObject::Create(Base::Format("Hero {0}", row.ChildCount() + 1), &row)
             .Transform()
             .AsRectangle();
    rectangle.SetAnchors({place / kPlaces, 0}, {(place + 1) / kPlaces, 1});
    rectangle.SetSizeDelta({});
    rectangle.SetAnchoredPosition({});
  }
  return row.Child(static_cast<size_t>(index));
}

void VanticPlayerHeroes::ReturnToPool() {
  for (const auto& card : std::exchange(_vanticBattlePlayerHeroes, {}))
    if (card) card->ReturnToPool();
}

VanticBattlePlayerHero* VanticPlayerHeroes::GetVanticBattleHero(
    const Battle::IBattleHero* hero) const {
  for (const auto& card : _vanticBattlePlayerHeroes) {
    if (card && card->HasBattleHero() && &card->BattleHero() == hero) return card.Get();
  }
  return nullptr;
}

bool VanticPlayerHeroes::IsAnyHeroPlayingDeathAnimation() const {
  return std::ranges::any_of(_vanticBattlePlayerHeroes, [](const auto& card) {
    return card && card->IsPlayingDeathAnimation();
  });
}

void VanticPlayerHeroes::HighlightHeroes(bool isHighlighted) const {
  for (const auto& card : _vanticBattlePlayerHeroes)
    if (card) card->TutorialTagChangeActive(isHighlighted);
}

void VanticPlayerHeroes::Refresh() const {
  for (const auto& card : _vanticBattlePlayerHeroes)
    if (card) card->Refresh();
}

}  // namespace Brannick::BattleScene
