#pragma once

#include <memory>
#include <vector>

#include "battle/engine/core/element_color.h"
#include "screens/modes/level_cards.h"

namespace Brannick::Core::Battle {
class FactoryGridItems;
}
namespace Brannick::Data {
class DataRoot;
}
namespace Brannick::Model {
class EnemyTemplate;
}
namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

class EnemyInstanceCard;
class SmallRewardEntryBehaviour;

using Enemies = std::vector<std::shared_ptr<Model::EnemyTemplate>>;
// At most three, and the boss comes last.
Enemies EnemiesOnCard(const Enemies& all);
// Heroes of these colours can't fight there, for the grid has no such tiles.
std::vector<Core::Battle::ElementColor> ForbiddenColors(
    const Model::Level& level, Data::DataRoot& data, const Core::Battle::FactoryGridItems& items);

// A floor of the tower.
class TowerLevelCardBehaviour : public LevelCardBehaviour {
 public:
  void Setup(const LevelCard& card) override;
  void Describe(Platform::Fields& fields) override;

 private:
  void SetupRewards() const;
  void SetupEnemies() const;
  void SetupRestrictions() const;

  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
  std::vector<Platform::Handle<EnemyInstanceCard>> _enemies;
  std::vector<Platform::Handle<Platform::GameObject>> _crowns;  // of the enemies
  // Of the colours; cards without them leave it empty.
  std::vector<Platform::Handle<MultiSwitch>> _restrictions;
};

}  // namespace Brannick::Ui
