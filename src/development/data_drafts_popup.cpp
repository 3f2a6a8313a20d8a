#include "development/data_drafts_popup.h"

#include <algorithm>

#include "app/contract/game_master.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "development/developer_tools.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/toggle.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Development {
namespace {

const Platform::Registered<DataDraftSlot, DataDraftsPopup> registered;
const Platform::Registered<DataDraftSlots> slots("DataDraftSlots");
const PlacedOn<DataDraftsPopup> placed("Developers", 1);

}  // namespace

void DataDraftSlot::CustomAwake() {
  SceneObject::CustomAwake();
  _subscribed->OnValueChanged().Add({this, [this](bool isOn) {
                                       auto* const popup = DataDraftsPopup::Current();
                                       if (popup) popup->Choose(_name->Text(), isOn);
                                     }});
}

void DataDraftSlot::Setup(const Draft& draft) {
  _name->SetText(draft.Name);
  _subscribed->SetIsOnSilently(draft.IsSubscribed);
  _isOnServer->SetState(draft.IsOnServer);
}

void DataDraftSlot::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_name, _subscribed, _isOnServer));
}

void DataDraftsPopup::CustomAwake() {
  SceneObject::CustomAwake();
  _current = this;
}

void DataDraftsPopup::Show() {
  const StaticDataDrafts* const drafts = DeveloperTools::Drafts();
  if (!drafts) return;
  _initialSubscribedDrafts = drafts->Subscribed();
  _window->SetActive(true);
  Refresh();
}

void DataDraftsPopup::Hide() {
  if (!_window->IsActive()) return;
  _window->SetActive(false);
  const StaticDataDrafts* const drafts = DeveloperTools::Drafts();
  if (!drafts || drafts->Subscribed() == _initialSubscribedDrafts) return;
  IGameMaster::Reload(Services().ApplicationController(), "Drafts changed, game reload is required",
                      true);
}

// Includes subscribed drafts that the server no longer has, so that they can be unsubscribed.
void DataDraftsPopup::Refresh() {
  const StaticDataDrafts* const drafts = DeveloperTools::Drafts();
  if (!drafts || !drafts->Names()) return;
  const auto subscribed = drafts->Subscribed();
  std::vector<DataDraftSlot::Draft> rows;
  for (const std::string& name : *drafts->Names())
    rows.push_back({name, subscribed.contains(name), true});
  for (const std::string& name : subscribed) {
    if (std::ranges::count(*drafts->Names(), name) == 0) rows.push_back({name, true, false});
  }
  _slots->Show(rows,
               [](DataDraftSlot& row, const DataDraftSlot::Draft& draft) { row.Setup(draft); });
}

void DataDraftsPopup::Choose(const std::string& name, bool isSubscribed) {
  StaticDataDrafts* const drafts = DeveloperTools::Drafts();
  if (!drafts) return;
  if (!isSubscribed) {
    drafts->Unsubscribe(name);
  } else {
    if (_allowOnlyOne) {
      for (const std::string& other : drafts->Subscribed())
        drafts->Unsubscribe(other);
    }
    drafts->Subscribe(name);
  }
  Refresh();
}

void DataDraftsPopup::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_window, _slots, _allowOnlyOne));
  fields.Press("Hide", &DataDraftsPopup::Hide);
}

}  // namespace Brannick::Development
