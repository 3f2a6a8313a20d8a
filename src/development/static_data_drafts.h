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

// Versions of the static data that nobody but their subscribers plays with. The names of those that
// the developer has subscribed to go with every request; the game has to restart to get their data.
class StaticDataDrafts final : public Base::Living {
 public:
  explicit StaticDataDrafts(ServiceLocator& services);

  void Download(Base::Callback<void()> completed);
  // Those of the server; nothing before it has told them.
  const std::optional<std::vector<std::string>>& Names() const { return _names; }
  std::set<std::string> Subscribed() const;
  // False for one that the server doesn't have.
  bool Subscribe(const std::string& name);
  // False when it wasn't subscribed to.
  bool Unsubscribe(const std::string& name);

 private:
  void DataUpdated();

  ServiceLocator& _services;
  std::optional<std::vector<std::string>> _names;
};

}  // namespace Brannick::Development
