/*
 * Links the table of drafts in the static data with the draft names kept in local data. Updates of
 * the table reach DataUpdated, which rebuilds the list of names, and Subscribe accepts only names
 * from that list. Until the first update, Subscribe therefore returns false for every name.
 */
#include "development/static_data_drafts.h"

#include <algorithm>

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/follow_tables.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/server_state.h"
#include "net/requests/start_requests.h"

namespace Brannick::Development {

StaticDataDrafts::StaticDataDrafts(ServiceLocator& services) : _services(services) {
  Data::FollowTables<Tables::VersionedDrafts>(*services.DataRoot(), *this,
                                              &StaticDataDrafts::DataUpdated);
}

void StaticDataDrafts::Download(Base::Callback<void()> completed) {
  Send<Net::GetDraftsRequest>(_services, this).Finally(std::move(completed));
}

void StaticDataDrafts::DataUpdated() {
  // Replaces the old list, so drafts that are gone disappear. It also marks the list as known,
  // even if no draft follows.
  _names.emplace();
  for (const auto name : _services.DataRoot()->VersionedDrafts().Drafts())
    _names->emplace_back(name);
}

std::set<std::string> StaticDataDrafts::Subscribed() const {
  return _services.LocalData()->DataDrafts().Get();
}

bool StaticDataDrafts::Subscribe(const std::string& name) {
  if (!_names || std::ranges::find(*_names, name) == _names->end()) return false;
  auto drafts = Subscribed();
  // Subscribing again to the same draft succeeds and leaves a single entry in the set.
  drafts.insert(name);
  _services.LocalData()->DataDrafts().Set(drafts);
  return true;
}

bool StaticDataDrafts::Unsubscribe(const std::string& name) {
  auto drafts = Subscribed();
  // The list of names isn't checked, so a subscription can be removed even after its draft has
  // left the table.
  if (drafts.erase(name) == 0) return false;
  _services.LocalData()->DataDrafts().Set(drafts);
  return true;
}

}  // namespace Brannick::Development
