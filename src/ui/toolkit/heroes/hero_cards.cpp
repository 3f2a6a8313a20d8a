#include "ui/toolkit/heroes/hero_cards.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_profile.h"
#include "data/tables/player/player.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// The layout of this class aligns the stars to the left, like the texts around them.
class HeroStarsFromLeft : public HeroStars {};

const Platform::Registered<EnemyInstanceCard, HeroStar, HeroStars, HeroStarsFromLeft, RarityDisplay,
                           PlayerAvatarBehaviour>
    registered;

}  // namespace

void EnemyInstanceCard::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  const auto refresh = [this](const Ostrel::Core::EventArgs&) { Refresh(); };
  services.DataRoot()->EnemiesTemplates().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh},
                                                                               true);
  services.LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak({this, refresh}, true);
}

void EnemyInstanceCard::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void EnemyInstanceCard::Setup(std::shared_ptr<Model::EnemyTemplate> enemyTemplate) {
  _enemyTemplate = std::move(enemyTemplate);
  _wasSetupCalled = true;
  Refresh();
}

void EnemyInstanceCard::Refresh() {
  if (!_wasSetupCalled) return;
  Data::DataRoot& data = *Services().DataRoot();
  if (!_enemyTemplate) {
    GLog::Error("Cannot set EnemyInstanceCard: Enemy template is null!");
    _enemyTemplate = Model::EnemyTemplate::CreateEmpty(data);
  }
  const Tables::StaticEnemyEntity& row = _enemyTemplate->Data();
  if (_nameLabel) {
    _nameLabel->SetText(Model::TranslatedText(data, row.TranslatedName(), row.Name()));
  }
  const bool hasPortrait = _portrait && row.AvatarFile() != 0;
  if (_portrait) _portrait->Object().SetActive(hasPortrait);
  if (hasPortrait) ShowFile(*_portrait, row.AvatarFile());
  if (_skeletonGraphicLoader) {
    _skeletonGraphicLoader->Object().SetActive(!hasPortrait);
    if (!hasPortrait) _skeletonGraphicLoader->LoadEnemy(row.Id(), _icon.Get());
  }
  if (_multiSwitchColor) _multiSwitchColor->SetState(row.Color());
}

void EnemyInstanceCard::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _nameLabel, _skeletonGraphicLoader, _multiSwitchColor));
  fields.Optional(FIELDS(_portrait));
}

void HeroStar::OnItemSpawned(const OnSpawnedMessageParams&) {
  SetState(HeroStarState::NotActive);
}

void HeroStar::SetState(HeroStarState state) const {
  _stateSwitch->SetState(state);
}

void HeroStar::Describe(Platform::Fields& fields) {
  TemplateSpawnerConfigurableItem::Describe(fields);
  fields(FIELDS(_stateSwitch));
}

void HeroStars::Setup(int stars) {
  _hero = nullptr;
  _setupWithoutHeroInstance = true;
  _starsToSpawnForHeroTemplate = stars;
  Refresh();
}

void HeroStars::Setup(HeroPointer hero) {
  _setupWithoutHeroInstance = false;
  _hero = std::move(hero);
  _isDuringAscension = false;
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }}, true);
  Refresh();
}

void HeroStars::SetIsDuringAscension(bool isDuringAscension) {
  if (std::exchange(_isDuringAscension, isDuringAscension) != isDuringAscension) Refresh();
}

void HeroStars::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

HeroStars::DisplayType HeroStars::TypeOf(int stars) const {
  if (_hero && _hero->Template()->Data().IsTrainer()) return DisplayType::Trainer;
  return stars < Model::HeroInstance::HIGHER_QUALITY_STARS ? DisplayType::Normal
                                                           : DisplayType::Quality;
}

void HeroStars::Refresh() {
  if (!_hero && !_setupWithoutHeroInstance) {
    _starsSpawner->Clear();
    return _displayTypeSwitch->SetState(DisplayType::None);
  }
  const int stars = _hero ? _hero->Stars() : _starsToSpawnForHeroTemplate;
  const DisplayType type = TypeOf(stars);
  _displayTypeSwitch->SetState(type);
  if (type == DisplayType::Normal) _starsSpawner->Spawn(stars);
  if (type == DisplayType::Quality) _starsCounter->SetText(std::to_string(stars));
}

void HeroStars::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SpawnerOf<HeroStar>(FIELDS(_starsSpawner));
  fields(FIELDS(_starsCounter, _displayTypeSwitch));
}

void RarityDisplay::SetRarity(int rarityLevel) const {
  for (size_t i = 0; i < _stars.size(); ++i) {
    if (_stars[i]) _stars[i]->SetActive(static_cast<int>(i) < rarityLevel);
  }
}

void RarityDisplay::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_stars));
}

void PlayerAvatarBehaviour::CustomStart() {
  SceneObject::CustomStart();
  if (_setupPlayerAvatarAtStart) Setup(Services().PlayerProfile()->DisplayName());
  if (_playerName) _playerName->SetRichText(false);
}

void PlayerAvatarBehaviour::Setup(const std::string& playerName) {
  Setup(playerName, Services().DataRoot()->CurrentPlayer().Get().AvatarFile());
}

// A player without a picture gets the default one. Otherwise the image would keep the picture of
// the player whom it showed before.
void PlayerAvatarBehaviour::Setup(const std::string& playerName, uint64_t avatarId) {
  if (!std::exchange(_wasSetup, true) && !_defaultAvatar) _defaultAvatar = _image->Sprite();
  if (_playerName) _playerName->SetText(playerName);
  if (avatarId != 0) {
    _image->LoadAssetAsync(*Services().AssetsLoader(), avatarId);
  } else {
    _image->SetSprite(_defaultAvatar);
  }
}

void PlayerAvatarBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_image, _playerName, _defaultAvatar, _setupPlayerAvatarAtStart));
}

}  // namespace Brannick::Ui
