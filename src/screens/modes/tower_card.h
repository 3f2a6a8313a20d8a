#pragma once

#include <memory>
#include <vector>

#include "battle/engine/core/element_color.h"
#include "screens/modes/level_cards.h"
#include "ui/toolkit/lists/grid_collection.h"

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
// Returns at most three enemies. The boss comes last.
Enemies EnemiesOnCard(const Enemies& all);
// Returns the colours of heroes who can't fight on this level, because the grid has no tiles of
// these colours.
std::vector<Core::Battle::ElementColor> ForbiddenColors(
    const Model::Level& level, Data::DataRoot& data, const Core::Battle::FactoryGridItems& items);

struct TowerLevelRestriction {
  Core::Battle::ElementColor Color;
};

class TowerLevelColorRestriction : public ExtendedBehaviour {
 public:
  void Setup(Core::Battle::ElementColor color) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _colorSwitch;
};

class TowerLevelColorRestrictionGridCollectionSlot
    : public BasicGridCollectionSlot<TowerLevelRestriction> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<TowerLevelColorRestriction> _colorRestriction;
};
using TowerLevelRestrictionGridCollection =
    ShortCollectionOf<TowerLevelColorRestrictionGridCollectionSlot>;

// A floor of the tower.
class TowerLevelCardBehaviour : public LevelCardBehaviour {
 public:
  void Setup(const LevelCard& card) override;
  void Describe(Platform::Fields& fields) override;

 private:
  void SetupRewards();
  void SetupEnemies() const;
  void SetupRestrictions() const;

  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
  std::vector<Platform::Handle<EnemyInstanceCard>> _enemies;
  // One for each enemy, only visible above a boss.
  std::vector<Platform::Handle<Platform::GameObject>> _crowns;
  // This field and the next one are null except on the card of the current floor.
  Platform::Handle<MultiSwitch> _restrictionsActiveSwitch;
  Platform::Handle<TowerLevelRestrictionGridCollection> _restrictionsGrid;
};

}  // namespace Brannick::Ui
