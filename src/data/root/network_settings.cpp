/*
 * Resolves where the client finds the game server, the static data and the assets. For the two
 * kinds of files, an index selects between the addresses in UrlConfig and the built-in one. The
 * getters look at the index and the table on each call, so a switch takes effect with the next
 * call. Changing the game server stores the choice in the local settings and then reloads the
 * game.
 */
#include "data/root/network_settings.h"

#include <stdexcept>

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/server_state.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

// Which address to use: 0 is the server's first one, 1 its second one, and 2 the built-in one.
struct AddressIndices {
  int StaticData = 0;
  int Assets = 0;
};

// A missing server address comes back as an empty string, not as the built-in one. Each index
// other than 0 and 1 selects the built-in address.
std::string Choose(int index, const std::optional<std::string>& first,
                   const std::optional<std::string>& second, const std::string& builtIn) {
  if (index == 0) return first.value_or("");
  return index == 1 ? second.value_or("") : builtIn;
}

std::string Known(std::string url) {
  if (url.empty()) throw std::runtime_error("The server's address is not known");
  return url;
}

// The indices are kept in the state of the process, not in a NetworkSettings object, so objects in
// the same process share them.
AddressIndices& Indices() {
  return Ostrel::Kernel::ProcessState::Current().Slot<AddressIndices>();
}

// Goes round in a circle: 0, 1, 2, then 0 again, so the server's first address gets another try
// after the built-in one.
void Switch(int& index) {
  index = (index + 1) % 3;
}

}  // namespace

ServerAddresses ServerAddresses::Below(const std::string& address) {
  return {address,
          address,
          address,
          address + "unlogged/getstaticdata/:name/:crc/",
          address + "assets/:name",
          address + "available"};
}

const std::string& NetworkSettings::GetUrl(ServerType serverType) const {
  const std::string& url = serverType == ServerType::Beta  ? _addresses.Beta
                           : serverType == ServerType::Dev ? _addresses.Dev
                                                           : _addresses.Prod;
  GLog::Info(Base::Format("network url for {0}: {1}", serverType, url));
  return url;
}

std::string NetworkSettings::GetStaticDataUrl() const {
  return Known(StaticDataUrl());
}

std::string NetworkSettings::GetAssetsUrl() const {
  return Known(AssetsUrl());
}

std::string NetworkSettings::StaticDataUrl() const {
  const Tables::UrlConfig urls = _dataRoot.UrlConfig();
  return Choose(Indices().StaticData, urls.StaticUrl(), urls.StaticUrlBackup(),
                _addresses.StaticData);
}

std::string NetworkSettings::AssetsUrl() const {
  const Tables::UrlConfig urls = _dataRoot.UrlConfig();
  // If the server sends no second address, or an empty one, index 1 already leads to the built-in
  // address.
  const bool hasSecond = !urls.AssetsUrlBackup().value_or("").empty();
  return Choose(Indices().Assets, urls.AssetsUrl(),
                hasSecond ? urls.AssetsUrlBackup() : _addresses.Assets, _addresses.Assets);
}

ServerType NetworkSettings::DefaultServer() {
  return Ostrel::Core::CodeStatics::IsDevelopmentBuild() ? ServerType::Dev : ServerType::Prod;
}

void NetworkSettings::SwitchStaticDataUrl() {
  Switch(Indices().StaticData);
  // Uses the private function because GetStaticDataUrl() would raise an exception here if the
  // address is empty.
  GLog::Info("switching static data url to: " + StaticDataUrl());
}

void NetworkSettings::SwitchAssetsUrl(int index) {
  // Stores the index in any case, but logs only if it differs from the previous one.
  if (std::exchange(Indices().Assets, index) == index) return;
  GLog::Info("switching assets url to: " + AssetsUrl());
}

void NetworkSettings::ChangeServer(ServiceLocator& services, ServerType serverType) {
  LocalDataManager& settings = *services.LocalData();
  if (serverType == settings.ServerType().Get()) {
    return GLog::Info(Base::Format("same server {0}, on need to switch", serverType));
  }
  if (serverType != ServerType::Prod && !Ostrel::Core::CodeStatics::IsDevelopmentBuild()) {
    return GLog::Info("cannot switch server for production builds");
  }
  GLog::Info(Base::Format("changing server to {0}", serverType));
  // The new type is written after the clearing, so that the clearing can't affect it.
  settings.ClearPlayerData();
  settings.ServerType().Set(serverType);
  _serverType = serverType;
  IGameMaster::Reload(services.ApplicationController(), "Changing server needs reload", true);
}

}  // namespace Brannick::Data
