#include "tests/support/data_root/data_services.h"

#include "data/root/local_data_manager.h"
#include "platform/device/host.h"
#include "services/log/glog.h"

using namespace Brannick;

struct DataServices::Owned {
  explicit Owned(DataServices& services)
      : Storage(services.Logger, "KP_", Platform::Host::Current().Settings(), nullptr),
        LocalData(services.Logger, Storage, *Platform::Host::Current().Settings()),
        ServerTime(services.DataRoot),
        Network(services.DataRoot, Data::ServerAddresses::Below("http://server/")) {}

  Ostrel::Vantic::PlayerPrefsLocalDataStorage Storage;
  Data::LocalDataManager LocalData;
  Data::ProjectedServerTime ServerTime;
  Data::NetworkSettings Network;
  std::unique_ptr<Data::PlayerLoginManager> Login;
};

DataServices::DataServices() : _owned((GLog::SetLogger(Logger), std::make_unique<Owned>(*this))) {
  const auto& folder = Platform::Host::Current().Device().PersistentDataFolder;
  Services.SetApplicationController(&Application);
  Services.SetFileStorage(std::make_shared<Ostrel::Vantic::FileStorage>(folder));
  Services.SetDeviceInfo(std::make_shared<Ostrel::Vantic::DeviceInfo>(Logger));
  Services.SetDataRoot(&DataRoot);
  Services.SetNetworkCommunicator(&Server);
  Services.SetLocalData(&_owned->LocalData);
  Services.SetProjectedServerTime(&_owned->ServerTime);
  Services.SetNetworkSettings(&_owned->Network);
  _owned->Login = std::make_unique<Data::PlayerLoginManager>(Services, Data::LoginHooks());
  Services.SetLoginManager(_owned->Login.get());
}

DataServices::~DataServices() = default;
