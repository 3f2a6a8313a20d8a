#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "app/contract/overlay.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
class RayCaster;
}  // namespace Platform

namespace Brannick::Ui {

// Goes as soon as the player touches anything else.
class VolatilePopup : public ExtendedBehaviour, public IOverlay {
 public:
  // Instead of being switched off.
  void SetOnDisableAction(Base::Callback<void()> action) { _onDisableAction = std::move(action); }
  // May be touched, with all that is below it.
  void IgnoreObject(Platform::GameObject* object);
  // For the button that opens and closes it: the touch at hand hasn't closed it already.
  bool CanBeToggled() const;
  bool CloseOverlay() override;

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Close();
  using Objects = std::vector<Platform::Handle<Platform::GameObject>>;
  bool IsIgnored(const Platform::GameObject& touched) const;

  Platform::Handle<Platform::RayCaster> _graphicRaycaster;
  Objects _objectsToIgnore;

  // At run time.
  Objects _additionalIgnoringItems;
  Base::Callback<void()> _onDisableAction;
  bool _activated = false;  // the touch that opened it is over
  int _closingPress = -1;
};

}  // namespace Brannick::Ui
