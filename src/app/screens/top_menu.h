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

// The upper part of the main screen: who the player is, and ways to other places, marked where
// something waits for him.
class TopMenu : public SceneObject {
 public:
  void OnNameEditButtonPressed();
  void OnClickAddGems();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void SetupBadges() const;
  void OnPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs& args);

  Platform::Handle<Ui::PlayerAvatarBehaviour> _playerAvatar;
  Platform::Handle<Ui::CollectBadge> _questsBadge;
  Platform::Handle<Ui::CollectBadge> _inventoryBadge;
  Platform::Handle<Ui::CollectBadge> _mailBoxBadge;
  Platform::Handle<Ui::CollectBadge> _settingsBadge;
  Platform::Handle<Ui::MultiSwitch> _offersSwitch;
};

}  // namespace Brannick::App
