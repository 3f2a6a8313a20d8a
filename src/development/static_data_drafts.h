#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"

namespace Brannick::Data {
class DataUpdatedEventArgs;
}

namespace Brannick::Development {

// Drafts are versions of the static data that only their subscribers play with. Every request
// contains the names of the subscribed drafts. To get their data, the game has to restart.
class StaticDataDrafts final : public Base::Living {
 public:
  explicit StaticDataDrafts(ServiceLocator& services);

  void Download(Base::Callback<void()> completed);
  // The drafts that the server has. Empty until it has answered.
  const std::optional<std::vector<std::string>>& Names() const { return _names; }
  std::set<std::string> Subscribed() const;
  // Returns false if the server doesn't have this draft.
  bool Subscribe(const std::string& name);
  // Returns false if there was no subscription.
  bool Unsubscribe(const std::string& name);

 private:
  void DataUpdated();

  ServiceLocator& _services;
  std::optional<std::vector<std::string>> _names;
};

}  // namespace Brannick::Development
