#include "development/player_accounts_popup.h"

#include <algorithm>

#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/player_profile.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Development {
namespace {

const Platform::Registered<PlayerAccountGridSlot, PlayerAccountsPopup> registered;
const Platform::Registered<PlayerAccountSlots> slots("PlayerAccountSlots");
const PlacedOn<PlayerAccountsPopup> placed("Developers", 2);

}  // namespace

void PlayerAccountGridSlot::Setup(const PlayerAccountData& account) {
  _account = account;
  _name->SetText(account.Name);
  _facts->SetText(
      Base::Format("{0}   level {1}   {2}", account.ID, account.NoCampaign, account.ServerType));
  _lastActive->SetText(Services().StringFormatter()->TimeTillNow(
      static_cast<double>(ParseTime(account.LastActive))));
  const auto played = Services().LocalData()->AccountsPlayedLocally().Get();
  _playedLocally->SetState(std::ranges::count(played, account.ID) > 0);
  _isCurrent->SetState(account.ID == Services().PlayerProfile()->PlayerID());
}

void PlayerAccountGridSlot::Login() {
  Services().LoginManager()->ChangeLogin(_account.Token, _account.ServerType);
}

void PlayerAccountGridSlot::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_name, _facts, _lastActive, _playedLocally, _isCurrent));
  fields.Press("Login", &PlayerAccountGridSlot::Login);
}

void PlayerAccountsPopup::CustomAwake() {
  SceneObject::CustomAwake();
  _current = this;
}

void PlayerAccountsPopup::Show() {
  _window->SetActive(true);
  ShowAccounts();
  _accounts.Download(Services(), [this] { ShowAccounts(); });
}

void PlayerAccountsPopup::Hide() {
  _window->SetActive(false);
}

void PlayerAccountsPopup::ShowAccounts() {
  if (!_window->IsActive()) return;
  _slots->Show(
      _accounts.Sorted(Services().LocalData()->AccountsPlayedLocally().Get()),
      [](PlayerAccountGridSlot& row, const PlayerAccountData& account) { row.Setup(account); });
}

void PlayerAccountsPopup::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_window, _slots));
  fields.Press("Hide", &PlayerAccountsPopup::Hide);
}

}  // namespace Brannick::Development
