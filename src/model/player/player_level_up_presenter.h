#pragma once

#include <cstdint>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// Tells the player that he has reached a new level, after the battle if need be.
class PlayerLevelUpPresenter final : public Base::Living {
 public:
  explicit PlayerLevelUpPresenter(ServiceLocator& services);

  bool CanDisplayPopup() const { return _canDisplayPopup; }
  // What was held back is shown at once.
  void SetCanDisplayPopup(bool canDisplay);
  // Tutorials hold it back, too.
  void OnTutorialEnded();
  // Forgets what was held back.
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
