#pragma once

#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/root/local_data_types.h"
#include "framework/core/events/weak_event.h"

namespace Brannick::Data {
class LocalDataManager;
}

namespace Brannick::Model {

using Data::DeviceLanguage;

// The language of the game, which the device keeps for all its players.
class LanguageManager final : public Base::Living {
 public:
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  // The first start takes the device's language, if the game speaks it.
  LanguageManager(Data::LocalDataManager& localData, Data::DataRoot& dataRoot);

  DeviceLanguage Language() const;
  // One that the game doesn't speak becomes the default.
  void SetLanguage(DeviceLanguage language);

  // Raised also when the same language was chosen again.
  Event LanguageChangedEvent;

 private:
  DeviceLanguage GetDefaultLanguage(bool firstCall) const;
  void OnDataUpdated();
  void Store(DeviceLanguage language);

  Data::LocalDataManager& _localData;
  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
