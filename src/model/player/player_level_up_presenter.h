#pragma once

#include <cstdint>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// Opens the popup for a new player level, if necessary only after the battle.
class PlayerLevelUpPresenter final : public Base::Living {
 public:
  explicit PlayerLevelUpPresenter(ServiceLocator& services);

  bool CanDisplayPopup() const { return _canDisplayPopup; }
  // Opens a delayed popup at once, if it is now allowed.
  void SetCanDisplayPopup(bool canDisplay);
  // Opens a delayed popup, since tutorials delay it, too.
  void OnTutorialEnded();
  // Drops a delayed popup.
  void Clear();

 private:
  void OnDataUpdated();
  void ShowPending();
  void ShowPopup();

  ServiceLocator& _services;
  int32_t _shownLevel = 0;  // 0 until the player is known
  int32_t _currentLevel = 0;
  bool _isPending = false;
  bool _canDisplayPopup = true;
};

}  // namespace Brannick::Model
