#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
struct CurrentPlayerUpdatedEventArgs;
}
namespace Brannick::Ui {
class CollectBadge;
class MultiSwitch;
class PlayerAvatarBehaviour;
}  // namespace Brannick::Ui

namespace Brannick::App {

// The head of the main screen: who the player is and what he has.
class TopMenu : public SceneObject {
 public:
  void OnNameEditButtonPressed();
  void OnClickAddGems();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void OnPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs& args);

  Platform::Handle<Ui::PlayerAvatarBehaviour> _playerAvatar;
  Platform::Handle<Ui::CollectBadge> _settingsBadge;  // tells of new avatars
};

// Ways to other places on the home tab, marked where something waits for the player, and the offers
// beside them.
class FeatureButtons : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ShowOffers();

  Platform::Handle<Ui::CollectBadge> _questsBadge;
  Platform::Handle<Ui::CollectBadge> _inventoryBadge;
  Platform::Handle<Ui::CollectBadge> _mailBoxBadge;
  Platform::Handle<Ui::MultiSwitch> _offersSwitch;
};

}  // namespace Brannick::App
