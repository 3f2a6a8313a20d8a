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

// Closes when the player touches anything else.
class VolatilePopup : public ExtendedBehaviour, public IOverlay {
 public:
  // `action` is called in place of deactivating the object.
  void SetOnDisableAction(Base::Callback<void()> action) { _onDisableAction = std::move(action); }
  // Touches of this object and its children don't close the popup.
  void IgnoreObject(Platform::GameObject* object);
  // For the button that opens and closes the popup. Returns false if the current touch has already
  // closed it.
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

  // Set at run time, not by layouts.
  Objects _additionalIgnoringItems;
  Base::Callback<void()> _onDisableAction;
  bool _activated = false;  // the touch that opened the popup is over
  int _closingPress = -1;
};

}  // namespace Brannick::Ui
