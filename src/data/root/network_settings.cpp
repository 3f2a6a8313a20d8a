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

// Where to try next: the server's address, its second one, or the built-in one.
struct AddressIndices {
  int StaticData = 0;
  int Assets = 0;
};

std::string Choose(int index, const std::optional<std::string>& first,
                   const std::optional<std::string>& second, const std::string& builtIn) {
  const std::string url = index == 0   ? first.value_or("")
                          : index == 1 ? second.value_or("")
                                       : builtIn;
  if (url.empty()) throw std::runtime_error("The server's address is not known");
  return url;
}

void Switch(int& index, std::string_view what) {
  index = (index + 1) % 3;
  GLog::Info(Base::Format("switching {0} url to number {1}", what, index));
}

}  // namespace

ServerAddresses ServerAddresses::Below(const std::string& address) {
  return {address, address, address, address + "unlogged/getstaticdata/:name/:crc/",
          address + "assets/:name"};
}

const std::string& NetworkSettings::GetUrl(ServerType serverType) const {
  switch (serverType) {
    case ServerType::Beta:
      return _addresses.Beta;
    case ServerType::Dev:
      return _addresses.Dev;
    default:
      return _addresses.Prod;
  }
}

std::string NetworkSettings::GetStaticDataUrl() const {
  const Tables::UrlConfig urls = _dataRoot.UrlConfig();
  return Choose(Ostrel::Kernel::ProcessState::Current().Slot<AddressIndices>().StaticData,
                urls.StaticUrl(), urls.StaticUrlBackup(), _addresses.StaticData);
}

std::string NetworkSettings::GetAssetsUrl() const {
  const Tables::UrlConfig urls = _dataRoot.UrlConfig();
  return Choose(Ostrel::Kernel::ProcessState::Current().Slot<AddressIndices>().Assets,
                urls.AssetsUrl(), urls.AssetsUrlBackup(), _addresses.Assets);
}

void NetworkSettings::SwitchStaticDataUrl() {
  Switch(Ostrel::Kernel::ProcessState::Current().Slot<AddressIndices>().StaticData, "static data");
}

void NetworkSettings::SwitchAssetsUrl() {
  Switch(Ostrel::Kernel::ProcessState::Current().Slot<AddressIndices>().Assets, "assets");
}

void NetworkSettings::ChangeServer(ServiceLocator& services, ServerType serverType) {
  LocalDataManager& settings = *services.LocalData();
  if (serverType == settings.ServerType().Get()) {
    return GLog::Info(Base::Format("same server {0}, no need to switch", serverType));
  }
  if (serverType != ServerType::Prod && !Ostrel::Core::CodeStatics::IsDevelopmentBuild) {
    return GLog::Info("cannot switch server for production builds");
  }
  GLog::Info(Base::Format("changing server to {0}", serverType));
  settings.ClearPlayerData();
  settings.ServerType().Set(serverType);
  _serverType = serverType;
  IGameMaster::Reload(services.ApplicationController(), "Changing server needs reload", true);
}

}  // namespace Brannick::Data
