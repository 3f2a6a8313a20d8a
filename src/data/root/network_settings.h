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

// The built-in addresses. If the program is started with the address of a game server, that server
// replaces all of them.
struct ServerAddresses {
  std::string Beta;
  std::string Dev;
  std::string Prod;
  std::string StaticData;  // contains the placeholders :name and :crc
  std::string Assets;      // contains the placeholder :name
  // A small page that shows whether the client has a connection at all. It should not be on one of
  // the game's servers.
  std::string Available = {};

  // Returns addresses that all begin with `address`, which must end with a slash.
  static ServerAddresses Below(const std::string& address);
};

// Provides the addresses of the servers. The game server sends two addresses for its files. If both
// fail, the built-in one is used.
class NetworkSettings {
 public:
  NetworkSettings(DataRoot& dataRoot, ServerAddresses addresses)
      : _dataRoot(dataRoot), _addresses(std::move(addresses)) {}

  static ServerType DefaultServer();
  ServerType Type() const { return _serverType; }
  void Initialize(ServerType serverType) { _serverType = serverType; }

  // The address of the game server.
  const std::string& GetUrl() const { return GetUrl(_serverType); }
  const std::string& GetUrl(ServerType serverType) const;
  // This function and the next raise an exception if the game server hasn't sent the address.
  std::string GetStaticDataUrl() const;
  std::string GetAssetsUrl() const;

  // Switches to the next address after a failure, for the rest of the process.
  void SwitchStaticDataUrl();
  // Selects the address for the next download of an asset: 0 or 1 for the server's addresses, 2 for
  // the built-in one.
  void SwitchAssetsUrl(int index);

  // Restarts the game with another server. Only development builds can leave the production server.
  void ChangeServer(ServiceLocator& services, ServerType serverType);

 private:
  // Empty if there is no address.
  std::string StaticDataUrl() const;
  std::string AssetsUrl() const;

  DataRoot& _dataRoot;
  const ServerAddresses _addresses;
  ServerType _serverType = DefaultServer();
};

}  // namespace Brannick::Data
