#include "screens/modes/tower_card.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/setup/grids/level_grids.h"
#include "battle/setup/records/conversions.h"
#include "data/root/data_root.h"
#include "model/heroes/enemies_templates.h"
#include "model/levels/level.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Core::Battle::ElementColor;

const Platform::Registered<TowerLevelCardBehaviour, TowerLevelColorRestriction,
                           TowerLevelColorRestrictionGridCollectionSlot>
    registered;
const Platform::Registered<TowerLevelRestrictionGridCollection> restrictions(
    "TowerLevelRestrictionGridCollection");

constexpr size_t kMaxEnemies = 3;

bool IsBoss(const Enemies::value_type& enemy) {
  return enemy->Data().IsBoss();
}

}  // namespace

Enemies EnemiesOnCard(const Enemies& all) {
  Enemies shown;
  for (const auto& enemy : all) {
    if (!IsBoss(enemy) && shown.size() + 1 < kMaxEnemies) shown.push_back(enemy);
  }
  const auto boss = std::ranges::find_if(all, IsBoss);
  if (boss != all.end()) shown.push_back(*boss);
  // If there are few enemies, repeats the first one to suggest a crowd. Only a boss can be alone.
  const bool isAlone = boss != all.end() && shown.size() == 1;
  if (!shown.empty() && !isAlone) {
    shown.insert(shown.begin(), kMaxEnemies - shown.size(), Enemies::value_type(shown.front()));
  }
  return shown;
}

std::vector<ElementColor> ForbiddenColors(const Model::Level& level, Data::DataRoot& data,
                                          const Core::Battle::FactoryGridItems& items) {
  const auto grid = data.LevelsGridCache().GetGrid(level.Data().LevelGridId());
  if (!grid) return {};
  const auto possible = grid->GetPossibleColors(items);
  if (possible.empty()) return {};
  std::vector<ElementColor> forbidden;
  for (const ElementColor color : Core::Battle::ElementColorExtensions::AllColors) {
    if (std::ranges::find(possible, color) == possible.end()) forbidden.push_back(color);
  }
  return forbidden;
}

void TowerLevelColorRestriction::Setup(ElementColor color) const {
  _colorSwitch->SetState(Setup::ColorConverter::ConvertToHeroColor(color));
}

void TowerLevelColorRestriction::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_colorSwitch));
}

void TowerLevelColorRestrictionGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                             const ItemPointer& item) {
  if (item) _colorRestriction->Setup(item->Color);
}

void TowerLevelColorRestrictionGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_colorRestriction));
}

void TowerLevelCardBehaviour::Setup(const LevelCard& card) {
  LevelCardBehaviour::Setup(card);
  SetupRewards();
  SetupEnemies();
  SetupRestrictions();
}

void TowerLevelCardBehaviour::SetupRewards() {
  std::vector<Model::RewardEntrySlot> rewards;
  for (const auto& item :
       Data().Level ? Data().Level->GetTowerRewards() : Model::Level::ItemPairs())
    rewards.push_back(Model::RewardEntrySlot::From(item));
  ShowAllOnCards(rewards, _rewards);
}

void TowerLevelCardBehaviour::SetupEnemies() const {
  const Enemies enemies = Data().Level ? EnemiesOnCard(Data().Level->GetEnemies()) : Enemies();
  for (size_t i = 0; i < _enemies.size(); ++i) {
    const bool isShown = i < enemies.size();
    _enemies[i]->Object().SetActive(isShown);
    if (isShown) _enemies[i]->Setup(enemies[i]);
    if (i < _crowns.size()) _crowns[i]->SetActive(isShown && IsBoss(enemies[i]));
  }
}

// Only shows the restrictions of the current floor, because they matter for the next battle.
void TowerLevelCardBehaviour::SetupRestrictions() const {
  if (!_restrictionsGrid) return;
  std::vector<std::shared_ptr<TowerLevelRestriction>> restrictions;
  if (Is(LevelCard::Status::Current)) {
    for (const ElementColor color :
         ForbiddenColors(*Data().Level, *Services().DataRoot(), *Services().FactoryGridItems())) {
      restrictions.push_back(std::make_shared<TowerLevelRestriction>(color));
    }
  }
  _restrictionsActiveSwitch->SetState(!restrictions.empty());
  _restrictionsGrid->Setup(std::move(restrictions));
}

void TowerLevelCardBehaviour::Describe(Platform::Fields& fields) {
  LevelCardBehaviour::Describe(fields);
  fields(FIELDS(_rewards, _enemies));
  fields.Optional(FIELDS(_crowns, _restrictionsActiveSwitch, _restrictionsGrid));
}

}  // namespace Brannick::Ui
