#pragma once

#include "app/contract/scene_object.h"
#include "development/player_accounts.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class MultiSwitch;
template <class RowClass>
class ListOf;
}  // namespace Brannick::Ui

namespace Brannick::Development {

class PlayerAccountGridSlot : public SceneObject {
 public:
  void Setup(const PlayerAccountData& account);
  // Logs in as this player.
  void Login();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _facts;
  Platform::Handle<Platform::Label> _lastActive;
  Platform::Handle<Ui::MultiSwitch> _playedLocally;
  Platform::Handle<Ui::MultiSwitch> _isCurrent;

  // Set at run time, not by layouts.
  PlayerAccountData _account;
};
using PlayerAccountSlots = Ui::ListOf<PlayerAccountGridSlot>;

// Lists the test players. The developer can log in as one of them.
class PlayerAccountsPopup : public SceneObject {
 public:
  // Null while there are no screens.
  static PlayerAccountsPopup* Current() { return _current.Get(); }

  void Show();
  void Hide();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ShowAccounts();

  static inline Platform::Handle<PlayerAccountsPopup> _current;

  Platform::Handle<Platform::GameObject> _window;
  Platform::Handle<PlayerAccountSlots> _slots;

  // Set at run time, not by layouts.
  PlayerAccounts _accounts;
};

}  // namespace Brannick::Development
