#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "app/contract/forward.h"
#include "base/enum_names.h"

namespace Brannick::Data {

enum class ServerType : int32_t { Beta, Dev, Prod };
constexpr auto EnumNames(ServerType) {
  using enum ServerType;
  return std::to_array<Base::EnumEntry>({{Beta, "Beta"}, {Dev, "Dev"}, {Prod, "Prod"}});
}

// The addresses that come with the build; an address of the game server given at the start of the
// program takes the place of all of them.
struct ServerAddresses {
  std::string Beta;
  std::string Dev;
  std::string Prod;
  std::string StaticData;  // with :name and :crc
  std::string Assets;      // with :name
  // A small page by which the client sees whether it reaches anything at all; best not one of the
  // game's servers.
  std::string Available = {};

  // Below one address, which ends with a slash.
  static ServerAddresses Below(const std::string& address);
};

// Knows where the servers are. The game server tells where its files lie, twice; when both places
// fail, there is the built-in one.
class NetworkSettings {
 public:
  NetworkSettings(DataRoot& dataRoot, ServerAddresses addresses)
      : _dataRoot(dataRoot), _addresses(std::move(addresses)) {}

  static ServerType DefaultServer();
  ServerType Type() const { return _serverType; }
  void Initialize(ServerType serverType) { _serverType = serverType; }

  // Of the game server.
  const std::string& GetUrl() const { return GetUrl(_serverType); }
  const std::string& GetUrl(ServerType serverType) const;
  // These raise an exception as long as the game server hasn't told them.
  std::string GetStaticDataUrl() const;
  std::string GetAssetsUrl() const;

  // The next place, after one has failed. It holds for the whole process.
  void SwitchStaticDataUrl();
  // One of the three places. Each download knows where its file may be.
  void SwitchAssetsUrl(int index);

  // Starts the game anew with another server, in development builds.
  void ChangeServer(ServiceLocator& services, ServerType serverType);

 private:
  // Empty when there is none.
  std::string StaticDataUrl() const;
  std::string AssetsUrl() const;

  DataRoot& _dataRoot;
  const ServerAddresses _addresses;
  ServerType _serverType = DefaultServer();
};

}  // namespace Brannick::Data
