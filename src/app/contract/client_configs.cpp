#include "app/contract/client_configs.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick {
namespace {

const Platform::Registered<ClientConfigs, IAudioManager> registered;

}  // namespace

void ClientConfigs::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_coroutineRunner, _dispatcher, _gameplayTimer, _networkRequestQueueBlocker,
                _gameReloadPopup, _privacyPolicyAcceptPanel, _assetsConfig,
                _assetBundleUnloadHelper));
  fields.Optional(FIELDS(_audioManager));
  fields(FIELDS(_currenciesSettings, _itemsClientConfig, _battleSpeedConfig,
                _additionalBattleConfig, _defaultSkillIconAndSoundConfig,
                _defaultStatusIconAndDescriptionConfig));
  fields(FIELDS(_currencyUsedSoundsConfig, _preloadedLocalizationTags));
  fields(FIELDS(_memoryCleanFrequency, _unusedAssetsCleanFrequency, _errorLogCheckDelaySeconds,
                _keepOldLogFilesAmount, _geoLocalizationKey, _geoLocalizationExpirationDays,
                _appsFlyerConfig));
}

}  // namespace Brannick
