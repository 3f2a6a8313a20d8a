#include "screens/home/campaign_button.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "model/heroes/enemies_templates.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ButtonCampaign> registered;

constexpr auto kCampaign = Tables::LevelType::Campaign;

}  // namespace

void ButtonCampaign::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  services->DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Setup(); }}, true);
}

void ButtonCampaign::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (ServiceLocator()) Setup();
}

void ButtonCampaign::Setup() {
  Data::DataRoot& data = *Services().DataRoot();
  const uint16_t next = data.CurrentPlayer().Get().NoCampaign();
  const auto level = data.Levels().TryGetLevel(kCampaign, next);
  _currentLevelText->SetText({next, level ? level->EnergyCost() : 0});
  ShowEnemies(level ? level->GetEnemies() : std::vector<std::shared_ptr<Model::EnemyTemplate>>());
}

void ButtonCampaign::ShowEnemies(std::vector<std::shared_ptr<Model::EnemyTemplate>> enemies) {
  std::erase(enemies, nullptr);
  std::ranges::stable_partition(enemies, [](const auto& enemy) { return enemy->Data().IsBoss(); });
  for (size_t i = 0; i < _enemies.size(); ++i) {
    _enemies[i]->Object().SetActive(i < enemies.size());
    if (i < enemies.size()) _enemies[i]->Setup(enemies[i]);
  }
}

void ButtonCampaign::OnClick() {
  const auto& services = Services();
  const uint16_t next = services.DataRoot()->CurrentPlayer().Get().NoCampaign();
  if (!services.DataRoot()->Levels().TryGetLevel(kCampaign, next)) {
    return Toast("T_NO_LVL_AVAILABLE");
  }
  services.BattleDataFactory()->GoToBattlePanel(kCampaign, next);
}

void ButtonCampaign::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_currentLevelText, _enemies));
  fields.Press("OnClick", &ButtonCampaign::OnClick);
}

}  // namespace Brannick::Ui
