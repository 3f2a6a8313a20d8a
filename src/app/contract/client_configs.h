#pragma once

#include <cstdint>
#include <string>

#include "app/contract/audio.h"
#include "app/contract/extended_behaviour.h"
#include "framework/services/analytics/apps_flyer_config.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class GameplayTimer;
namespace Assets {
class AssetBundleUnloadHelper;
class AssetsConfig;
}  // namespace Assets
namespace Wrappers {
class DefaultCoroutineRunner;
}
}  // namespace Ostrel::Vantic

namespace Brannick {

namespace Model {
class CurrencyUsedSoundsConfig;
class PreloadedLocalizationTags;
}  // namespace Model
namespace Ui {
class AdditionalBattleConfig;
class BattleSpeedConfig;
class CurrenciesSettings;
class DefaultSkillIconAndSoundConfig;
class DefaultStatusIconAndDescriptionConfig;
class ItemsClientConfig;
}  // namespace Ui
namespace App {
class Dispatcher;
class GameReloadPopup;
class NetworkRequestQueueBlocker;
class PrivacyPolicyAcceptPanel;
}  // namespace App

// A component of the loading scene that lives for the whole run. It holds settings that are made in
// the scene, not sent by the server, and gives access to other components of the loading scene.
class ClientConfigs : public ExtendedBehaviour {
 public:
#define CONFIG(Type, Name, _field)             \
 public:                                       \
  const Platform::Handle<Type>& Name() const { \
    return _field;                             \
  }                                            \
                                               \
 private:                                      \
  Platform::Handle<Type> _field

  CONFIG(Ostrel::Vantic::Wrappers::DefaultCoroutineRunner, CoroutineRunner, _coroutineRunner);
  CONFIG(App::Dispatcher, Dispatcher, _dispatcher);
  CONFIG(IAudioManager, AudioManager, _audioManager);
  CONFIG(Ostrel::Vantic::GameplayTimer, GameplayTimer, _gameplayTimer);
  CONFIG(App::NetworkRequestQueueBlocker, NetworkRequestQueueBlocker, _networkRequestQueueBlocker);
  CONFIG(App::GameReloadPopup, GameReloadPopup, _gameReloadPopup);
  CONFIG(App::PrivacyPolicyAcceptPanel, PrivacyPolicyAcceptPanel, _privacyPolicyAcceptPanel);
  CONFIG(Ui::CurrenciesSettings, CurrenciesSettings, _currenciesSettings);
  CONFIG(Ui::ItemsClientConfig, ItemsClientConfig, _itemsClientConfig);
  CONFIG(Ui::BattleSpeedConfig, BattleSpeedConfig, _battleSpeedConfig);
  CONFIG(Ui::AdditionalBattleConfig, AdditionalBattleConfig, _additionalBattleConfig);
  CONFIG(Ui::DefaultSkillIconAndSoundConfig, DefaultSkillIconAndSoundConfig,
         _defaultSkillIconAndSoundConfig);
  CONFIG(Ui::DefaultStatusIconAndDescriptionConfig, DefaultStatusIconAndDescriptionConfig,
         _defaultStatusIconAndDescriptionConfig);
  CONFIG(Model::CurrencyUsedSoundsConfig, CurrencyUsedSoundsConfig, _currencyUsedSoundsConfig);
  CONFIG(Model::PreloadedLocalizationTags, PreloadedLocalizationTags, _preloadedLocalizationTags);
  CONFIG(Ostrel::Vantic::Assets::AssetsConfig, AssetsConfig, _assetsConfig);
  CONFIG(Ostrel::Vantic::Assets::AssetBundleUnloadHelper, AssetBundleUnloadHelper,
         _assetBundleUnloadHelper);
#undef CONFIG

 public:
  // The number of opened full screens after which memory is cleaned on a device with 1 GB of
  // memory. With 4 GB, it is four times as many.
  uint32_t MemoryCleanFrequency() const {
    return _memoryCleanFrequency;
  }
  // The number of memory cleans after which unused assets are unloaded on a device with 1 GB of
  // memory. With 4 GB, it is four times as many. A forced clean always unloads these assets.
  uint32_t UnusedAssetsCleanFrequency() const {
    return _unusedAssetsCleanFrequency;
  }
  int32_t ErrorLogCheckDelaySeconds() const {
    return _errorLogCheckDelaySeconds;
  }
  int32_t KeepOldLogFilesAmount() const {
    return _keepOldLogFilesAmount;
  }
  // Without a key the player's country isn't looked up.
  const std::string& GeoLocalizationKey() const {
    return _geoLocalizationKey;
  }
  int32_t GeoLocalizationExpirationDays() const {
    return _geoLocalizationExpirationDays;
  }
  const Ostrel::Analytics::AppsFlyerConfig& AppsFlyerConfig() const {
    return _appsFlyerConfig;
  }

  void Describe(Platform::Fields& fields) override;

 private:
  uint32_t _memoryCleanFrequency = 2;
  uint32_t _unusedAssetsCleanFrequency = 2;
  int32_t _errorLogCheckDelaySeconds = 60;
  int32_t _keepOldLogFilesAmount = 3;
  std::string _geoLocalizationKey;
  int32_t _geoLocalizationExpirationDays = 1;
  Ostrel::Analytics::AppsFlyerConfig _appsFlyerConfig;
};

}  // namespace Brannick
