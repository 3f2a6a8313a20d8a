#include "development/player_accounts.h"

#include <algorithm>
#include <ctime>
#include <iomanip>
#include <locale>
#include <sstream>
#include <utility>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/json.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/device/device_info.h"
#include "platform/network/http_client.h"
#include "services/log/glog.h"

namespace Brannick::Development {
namespace {

using Accounts = std::vector<PlayerAccountData>;

Accounts DownloadFrom(const std::string& address, Data::ServerType server,
                      const std::string& deviceId) {
  try {
    const auto answer =
        Platform::SendHttp({.Url = address + "?device_id=" + Platform::EscapeForUrl(deviceId)});
    if (answer.StatusCode != 200) throw std::runtime_error(answer.Reason);
    auto accounts = Base::FromJson<Accounts>(
        std::string_view(reinterpret_cast<const char*>(answer.Body.data()), answer.Body.size()));
    for (PlayerAccountData& account : accounts)
      account.ServerType = server;
    GLog::Info(Base::Format("downloaded player accounts: {0}", accounts.size()));
    return accounts;
  } catch (const std::exception& error) {
    GLog::Error("error downloading player account from " + address, {error.what()});
    return {};
  }
}

}  // namespace

// Asks each address only once. If the client was started for one server, all server types have the
// address of that server.
void PlayerAccounts::Download(const ServiceLocator& services, Base::Callback<void()> completed) {
  _accounts.clear();
  std::vector<std::pair<std::string, Data::ServerType>> servers;
  for (const auto type : {Data::ServerType::Dev, Data::ServerType::Beta}) {
    const std::string& url = services.NetworkSettings()->GetUrl(type);
    if (!url.empty() && (servers.empty() || servers.front().first != url)) {
      servers.emplace_back(url, type);
    }
  }
  const Base::Callback<void(const Accounts&)> receive(
      this, [this, completed = std::move(completed)](const Accounts& all) {
        _accounts = all;
        completed();
      });
  const auto job = [servers, receive, deviceId = services.DeviceInfo()->DeviceId()](
                       const auto& dispatcher, const auto& /*run*/) {
    Accounts all;
    for (const auto& [url, type] : servers)
      std::ranges::move(DownloadFrom(url + "dev/accounts/", type, deviceId),
                        std::back_inserter(all));
    dispatcher->TryExecuteOnMainThreadAsync([receive, all = std::move(all)] { receive(all); });
  };
  services.BackgroundWorker()->TryExecuteOnBackgroundThread(job, "Player accounts");
}

// All times have the same format, so the later one is the greater string.
Accounts PlayerAccounts::Sorted(std::span<const uint64_t> playedLocally) const {
  Accounts sorted = _accounts;
  std::ranges::stable_sort(sorted, std::greater(), [&](const PlayerAccountData& account) {
    return std::pair(std::ranges::count(playedLocally, account.ID) > 0, account.LastActive);
  });
  return sorted;
}

int64_t ParseTime(const std::string& text) {
  std::istringstream stream(text);
  stream.imbue(std::locale::classic());
  std::tm time = {};
  stream >> std::get_time(&time, "%Y-%m-%dT%H:%M:%S");
  return stream ? timegm(&time) : 0;
}

}  // namespace Brannick::Development
