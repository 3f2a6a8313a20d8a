/*
 * Fills the typed settings once from the keys and formats of earlier versions. The constructor
 * compares the stored version with LOCAL_DATA_VERSION and, if it is lower, lets Convert read each
 * old value through LocalDataManagerOld and write it to its new setting. The old store is only
 * read, never changed.
 */
#include "data/root/local_data_manager.h"

#include "base/json.h"
#include "base/number_text.h"
#include "platform/device/settings_store.h"

namespace Brannick::Data {
namespace {

// Reads the settings of earlier versions of the game, which had other keys and a format for each
// type.
class LocalDataManagerOld {
 public:
  explicit LocalDataManagerOld(const Platform::SettingsStore& settings) : _settings(settings) {}

  std::string Text(std::string_view key) const { return _settings.GetText(Key("string", key)); }
  // Booleans were stored like integers, and the keys of both contained "bool".
  int32_t Integer(std::string_view key, int32_t otherwise) const {
    return _settings.GetInteger(Key("bool", key), otherwise);
  }
  bool Flag(std::string_view key, bool otherwise = false) const {
    // Only 1 counts as true. Any other stored number is false, even if `otherwise` is true.
    return Integer(key, otherwise ? 1 : 0) == 1;
  }
  int64_t Long(std::string_view key) const {
    // These numbers were stored as text. A missing or unreadable one becomes 0.
    return Base::ParseWhole<int64_t>(_settings.GetText(Key("long", key))).value_or(0);
  }
  // Returns an empty value if the text can't be read.
  template <class T>
  T Json(std::string_view key, std::string_view kind) const {
    // The old key ended with the kind of value: "dialogues" and "_list" are read from
    // "QZxx__string_dialogues_list".
    const std::string text = Text(std::string(key).append(kind));
    try {
      return text.empty() ? T() : Base::FromJson<T>(text);
    } catch (const Base::JsonError&) {
      // One damaged value is given up so that the others can still be converted. If the error left
      // the constructor, the version wouldn't be written and the next start would fail in the same
      // way.
      return {};
    }
  }

 private:
  static std::string Key(std::string_view kind, std::string_view key) {
    return std::string("QZxx__").append(kind).append("_").append(key);
  }

  const Platform::SettingsStore& _settings;
};

}  // namespace

LocalDataManager::LocalDataManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                                   Ostrel::Vantic::PlayerPrefsLocalDataStorage& storage,
                                   const Platform::SettingsStore& oldSettings)
    : _logger(std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(std::move(logger), "LOCAL_DATA")),
      _player(_logger, "player", storage),
      _shared(_logger, "shared", storage),
      _dev(_logger, "dev", storage) {
  if (_version.Get() >= LOCAL_DATA_VERSION) return;
  Convert(oldSettings);
  // Written last, so that a conversion that was interrupted runs again at the next start.
  _version.Set(LOCAL_DATA_VERSION);
}

void LocalDataManager::Convert(const Platform::SettingsStore& oldSettings) {
  _logger->Info("converting old local data");
  const LocalDataManagerOld old(oldSettings);
  _token.Set(old.Text("token"));
  _autoBattleState.Set(old.Integer("auto-battle-state", -1));
  // Old and new keys can differ: this value moves from "asked_for_notif_token" to
  // "asked_for_notification_token". Compare both sides before changing either.
  _askedForNotifications.Set(old.Flag("asked_for_notif_token"));
  _scheduledNotifications.Set(old.Json<Notifications>("scheduled_local_notifications", "_list"));
  _audioEnabled.Set(old.Flag("audio-enabled", true));
  _soundEffectsEnabled.Set(old.Flag("sfx_enabled", true));
  _musicEnabled.Set(old.Flag("music_enabled", true));
  // The server was stored by name. A name that can't be parsed, or none, selects the default
  // server.
  _serverType.Set(Base::ParseEnum<Data::ServerType>(old.Text("server_type"))
                      .value_or(NetworkSettings::DefaultServer()));
  _seenBadges.Set(old.Json<SeenBadgesData>("seen_badges_v2", "_object"));
  _purchasedSubIds.Set(old.Json<SubIds>("purchased_sub_ids", "_list"));
  _mainMusicSelected.Set(old.Integer("main_music_selected_index", 0));
  _visitedPanels.Set(old.Json<Visits>("visited_panels", "_list"));
  _geoLocalizationCountryCode.Set(old.Text("geoloc_country_code"));
  _geoLocalizationRawData.Set(old.Text("geoloc_raw_data"));
  _geoLocalizationTimestamp.Set(old.Long("geoloc_timestamp"));
  _privacyPolicyAccepted.Set(old.Flag("privacy_policy_accepted"));
  _firstIdleRewardsNotificationScheduled.Set(old.Flag("first_idle_rewards_notification_scheduled"));
  _seenDialogues.Set(old.Json<Texts>("dialogues", "_list"));
  _showBattleConsumableItems.Set(old.Flag("show_battle_consumable_items"));
  _gameWasRated.Set(old.Flag("game_was_rated"));
  _nextRateUsPopup.Set(old.Long("next_rate_us_popup"));
}

void LocalDataManager::ResetAll() {
  _player.DeleteAll();
  _shared.DeleteAll();
  _dev.DeleteAll();
}

}  // namespace Brannick::Data
