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

// The language of the game. The device stores it for all its players.
class LanguageManager final : public Base::Living {
 public:
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  // At the first start, selects the device's language if the game supports it.
  LanguageManager(Data::LocalDataManager& localData, Data::DataRoot& dataRoot);

  DeviceLanguage Language() const;
  // If the game doesn't support the language, sets the default one.
  void SetLanguage(DeviceLanguage language);

  // Also raised if the player has chosen the same language again.
  Event LanguageChangedEvent;

 private:
  DeviceLanguage GetDefaultLanguage(bool firstCall) const;
  void OnDataUpdated();
  void Store(DeviceLanguage language);

  Data::LocalDataManager& _localData;
  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
