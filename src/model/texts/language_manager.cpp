#include "model/texts/language_manager.h"

#include "base/format.h"
#include "data/root/follow_tables.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/tables/static/game_settings.h"
#include "platform/device/host.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

bool IsKnown(DeviceLanguage language) {
  return !Data::CodeOf(language).empty();
}

DeviceLanguage LanguageOfDevice() {
  return Data::LanguageOf(Platform::Host::Current().Device().LanguageCode);
}

}  // namespace

LanguageManager::LanguageManager(Data::LocalDataManager& localData, Data::DataRoot& dataRoot)
    : _localData(localData), _dataRoot(dataRoot) {
  Data::FollowTables<Tables::GameSettings>(dataRoot, *this, &LanguageManager::OnDataUpdated);
  if (Language() == DeviceLanguage::Unknown) Store(GetDefaultLanguage(true));
}

DeviceLanguage LanguageManager::Language() const {
  return _localData.Language().Get();
}

void LanguageManager::SetLanguage(DeviceLanguage language) {
  if (!IsKnown(language)) {
    GLog::Warning(Base::Format("Not supported language: {0}, switching to default", language));
    language = GetDefaultLanguage(false);
  }
  Store(language);
  LanguageChangedEvent.Invoke({});
}

// Returns the device's language if the game supports it and the game's settings allow a choice of
// language, and otherwise English. The first call ignores the settings, since they haven't arrived
// yet.
DeviceLanguage LanguageManager::GetDefaultLanguage(bool firstCall) const {
  const bool isChoiceEnabled = firstCall || _dataRoot.GameSettings().LanguageChoiceEnabled() != 0;
  const DeviceLanguage ofDevice = LanguageOfDevice();
  return isChoiceEnabled && IsKnown(ofDevice) ? ofDevice : DeviceLanguage::English;
}

void LanguageManager::OnDataUpdated() {
  if (_dataRoot.GameSettings().LanguageChoiceEnabled() == 0) Store(GetDefaultLanguage(false));
}

void LanguageManager::Store(DeviceLanguage language) {
  _localData.Language().Set(language);
}

}  // namespace Brannick::Model
