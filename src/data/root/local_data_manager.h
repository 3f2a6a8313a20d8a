/*
 * Declares every stored setting in one of three groups, which decide how long a value lives:
 * `_player` is emptied by ClearPlayerData, while `_shared` and `_dev` last until ResetAll. Each
 * SETTING line creates its setting in a group and adds a public accessor for it. Members are
 * initialized in the order of their declaration, so the logger comes first, then the groups, then
 * the settings, and the constructor's body can convert old values when all of them exist.
 */
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "app/contract/audio.h"
#include "data/root/local_data_types.h"
#include "data/root/network_settings.h"
#include "framework/core/events/weak_event.h"
#include "framework/services/analytics/analytics_screens.h"
#include "framework/services/device/geo_localization.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/device/social_login_manager.h"
#include "framework/services/storage/local_data.h"
#include "framework/services/store/vantic_store.h"

namespace Platform {
class SettingsStore;
}

namespace Brannick::Data {

// All that the game keeps on the device between its runs, as typed settings:
//
//   localData.MusicEnabled().Set(false);
//
// The player's settings are deleted when the device changes to another player. For the main thread
// only.
class LocalDataManager final : public Ostrel::Vantic::IGeoLocalizationStorage,
                               public Ostrel::Vantic::INotificationStorage,
                               public Ostrel::Vantic::Payments::IPurchasedProductsStorage,
                               public Ostrel::Vantic::ISocialLoginStorage,
                               public IAudioLocalStorage {
 public:
  // Accessors return a reference to one of these, not a value. Callers read with Get and write
  // with Set.
  template <class T>
  using Setting = Ostrel::Vantic::LocalDataSetting<T>;
  using Ids = std::vector<uint64_t>;
  using Texts = std::vector<std::string>;
  using TextSet = std::set<std::string>;
  using Transactions = std::vector<TransactionEventData>;
  using Visits = Ostrel::Analytics::AnalyticsScreens::Visits;
  using StartedTutorials = Base::OrderedMap<std::string, uint16_t>;
  using Triggers = Base::OrderedMap<std::string, DialogueTrigger>;

  // The first start on a device converts the settings that earlier versions of the game have left
  // there.
  LocalDataManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                   Ostrel::Vantic::PlayerPrefsLocalDataStorage& storage,
                   const Platform::SettingsStore& oldSettings);

  // Settings in `_shared` and `_dev` stay, so the language and the purchased ids survive while the
  // token goes. The unstored fields below aren't reset either.
  void ClearPlayerData() { _player.DeleteAll(); }
  void ResetAll();

  // Raised after each value that is written.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataChanged;

  // The next fields aren't stored, so their values last for one run of the game.
  bool HomeReveal = false;
  bool PlayIntroMusic = false;
  // Lets the audio code read the field through its own interface, without knowing this class.
  bool PlaysIntroMusic() const override { return PlayIntroMusic; }
  // Whether the automatic popup for the idle chest has already been opened or skipped in this run
  // of the game. The next field is the same for cyclic rewards.
  bool IdleChestHadChance = false;
  bool CyclicRewardsHadChance = false;
  uint64_t LastHeroCardSoundPlayed = 0;
  Ids SeenWelcomePopups;

 private:
  // Writes to the settings that are declared below, so it must not run before all members are
  // initialized.
  void Convert(const Platform::SettingsStore& oldSettings);

  // Must stay above the groups, because the constructor passes it to each of them.
  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
  // The groups must stay above all settings, whose initializers call Create on them. Moving a
  // setting to another group changes which deletions it survives.
  Ostrel::Vantic::LocalDataGroup _player;
  Ostrel::Vantic::LocalDataGroup _shared;
  Ostrel::Vantic::LocalDataGroup _dev;
  // Created without SETTING, so it has no public accessor. It is in `_shared` because a change of
  // player would otherwise delete it, and the next start would convert the old settings again.
  Setting<int32_t>& _version = _shared.Create<int32_t>("shared_local_data_version");

  // Raising this makes Convert run once more on devices with a lower version. It then overwrites
  // current values with whatever the old keys still hold.
  static constexpr int32_t LOCAL_DATA_VERSION = 2;

// SETTING(bool, MusicEnabled, _musicEnabled, _shared, "music_enabled", true) becomes a public
// MusicEnabled() and a private reference set to _shared.Create<bool>("music_enabled", true). The
// arguments after the group go to Create unchanged: the key, then optionally the default and a
// safety level. The key is what ties a setting to its stored value, so a renamed key no longer
// finds the value on the device. An accessor overrides a base class's virtual function if their
// signatures match, even without the word `override`.
#define SETTING(Type, Name, _field, group, ...) \
 public:                                        \
  Setting<Type>& Name() {                       \
    return _field;                              \
  }                                             \
                                                \
 private:                                       \
  Setting<Type>& _field = group.Create<Type>(__VA_ARGS__)

  // A short name for the settings below. It comes after the default in Create's arguments, so a
  // setting that uses it must spell out its default, even an empty one.
  static constexpr auto PowerCut = Ostrel::Vantic::Safety::PowerCut;

  SETTING(std::string, Token, _token, _player, "token", "", PowerCut);
  // Which automation of battles is on: 0 for auto battle, 1 for automatic skills, -1 for none.
  SETTING(int32_t, AutoBattleState, _autoBattleState, _player, "auto-battle-state", -1);
  SETTING(Transactions, TransactionsEventData, _transactionsEventData, _shared,
          "transactions-event-data");
  SETTING(bool, AskedForNotifications, _askedForNotifications, _shared,
          "asked_for_notification_token");
  SETTING(Notifications, ScheduledNotifications, _scheduledNotifications, _player,
          "scheduled_local_notifications");
  SETTING(bool, UseLocalNotifications, _useLocalNotifications, _player, "use_local_notifications",
          true);
  SETTING(TextSet, EnabledNotificationTypes, _enabledNotificationTypes, _player,
          "enabled_notification_types_v2");
  SETTING(bool, IsInOfflineMode, _isInOfflineMode, _dev, "dev-offline-mode");
  SETTING(bool, IsReloadingEnabled, _isReloadingEnabled, _dev, "dev-reloading-enabled", true);
  SETTING(std::string, BugReporterReporterName, _bugReporterReporterName, _dev,
          "dev-bug-reporter-name");
  SETTING(bool, IsDebugInfoOnLabelsEnabled, _isDebugInfoOnLabelsEnabled, _dev,
          "dev-debug-labels-info");
  SETTING(bool, AudioEnabled, _audioEnabled, _shared, "audio-enabled", true);
  SETTING(bool, SoundEffectsEnabled, _soundEffectsEnabled, _shared, "sfx_enabled", true);
  SETTING(bool, MusicEnabled, _musicEnabled, _shared, "music_enabled", true);
  SETTING(bool, LogVerboseModeEnabled, _logVerboseModeEnabled, _dev, "log_verbose");
  SETTING(bool, PerformanceMode, _performanceMode, _dev, "perf-mode");
  // The type needs its `Data::` because inside this class the plain name ServerType means the
  // accessor. As the setting belongs to `_player`, a change of player also brings back the default
  // server.
  SETTING(Data::ServerType, ServerType, _serverType, _player, "server_type",
          NetworkSettings::DefaultServer());
  // The default is computed once, during construction, from the server stored at that moment.
  // `_serverType` must therefore be declared earlier, and a later change of server doesn't alter
  // this default.
  SETTING(bool, ShowDevInfo, _showDevInfo, _dev, "show-dev-info",
          _serverType.Get() == Data::ServerType::Dev);
  SETTING(bool, LocalizationTestMode, _localizationTestMode, _dev, "localization_test_mode");
  SETTING(int64_t, DailyReloadTimestamp, _dailyReloadTimestamp, _player, "daily_reload_ts_v2");
  SETTING(int64_t, WeeklyReloadTimestamp, _weeklyReloadTimestamp, _player, "weekly_reload_ts_v2");
  SETTING(int64_t, LoginTimestamp, _loginTimestamp, _player, "login_timestamp_string_v2");
  SETTING(int64_t, PreviousLoginTimestamp, _previousLoginTimestamp, _player,
          "previous_login_timestamp_string_v2");
  SETTING(SeenBadgesData, SeenBadges, _seenBadges, _player, "seen_badges");
  // In `_shared`, so the ids are still there after a change of player.
  SETTING(SubIds, PurchasedSubIds, _purchasedSubIds, _shared, "purchased_sub_ids", {}, PowerCut);
  SETTING(int32_t, MainMusicSelected, _mainMusicSelected, _player, "main_music_selected_index");
  SETTING(Visits, VisitedPanels, _visitedPanels, _player, "visited_panels");
  SETTING(std::string, GeoLocalizationCountryCode, _geoLocalizationCountryCode, _shared,
          "geoloc_country_code");
  SETTING(std::string, GeoLocalizationRawData, _geoLocalizationRawData, _shared, "geoloc_raw_data");
  SETTING(int64_t, GeoLocalizationTimestamp, _geoLocalizationTimestamp, _shared,
          "geoloc_timestamp");
  SETTING(bool, PrivacyPolicyAccepted, _privacyPolicyAccepted, _shared, "privacy_policy_accepted");
  SETTING(bool, FirstIdleRewardsNotificationScheduled, _firstIdleRewardsNotificationScheduled,
          _shared, "first_idle_rewards_notification_scheduled");
  SETTING(Texts, SeenDialogues, _seenDialogues, _player, "dialogues");
  SETTING(bool, ShowBattleConsumableItems, _showBattleConsumableItems, _player,
          "show_battle_consumable_items");
  SETTING(bool, GameWasRated, _gameWasRated, _shared, "game_was_rated");
  SETTING(int64_t, NextRateUsPopup, _nextRateUsPopup, _shared, "next_rate_us_popup");
  SETTING(Timestamps, SocialLoginCheckTimestamp, _socialLoginCheckTimestamp, _shared,
          "social_login_check_timestamps");
  SETTING(TextSet, SocialLoginIdsAsked, _socialLoginIdsAsked, _shared, "social_login_ids_asked");
  SETTING(bool, FirstDailyRewardClaimNotificationScheduled,
          _firstDailyRewardClaimNotificationScheduled, _player,
          "first_daily_reward_claim_notification_scheduled");
  // The type needs an alias: the comma in Base::OrderedMap<std::string, uint16_t> would split it
  // into two macro arguments. The same holds for Triggers.
  SETTING(StartedTutorials, TutorialStartedId, _tutorialStartedId, _player, "tutorial_started_id");
  SETTING(TextSet, DataDrafts, _dataDrafts, _dev, "data_drafts");
  SETTING(bool, DebugInitialAssetsPreloader, _debugInitialAssetsPreloader, _dev,
          "debug_initial_assets_preloader");
  SETTING(Triggers, DialogueTriggers, _dialogueTriggers, _player, "dialogue_triggers");
  // FollowBranch compares this with the running version and replaces DataDrafts only if they
  // differ. Both are in `_dev`, so a change of player can't delete one without the other.
  SETTING(std::string, LastDraftSetupVersion, _lastDraftSetupVersion, _dev,
          "last_draft_setup_version");
  // A list of several accounts has to outlive each of them, so it can't be in `_player`.
  SETTING(Ids, AccountsPlayedLocally, _accountsPlayedLocally, _dev, "accounts_played_locally");
  // Describes the device rather than the player, so it must survive ClearPlayerData.
  SETTING(std::string, StreamingAssetsInstalledVersion, _streamingAssetsInstalledVersion, _shared,
          "streaming_assets_installed_version");
  SETTING(std::vector<uint16_t>, SeenItemTooltips, _seenItemTooltips, _player,
          "seen_item_tooltips");
  // Unknown stands for no stored language. CodeOf and LanguageOf convert between this type and
  // locale codes.
  SETTING(DeviceLanguage, Language, _language, _shared, "language", DeviceLanguage::Unknown);
  SETTING(Ids, LastSeenDefenseTeam, _lastSeenDefenseTeam, _player, "last_seen_defense_team");
  SETTING(int16_t, BattleItemsAutoFillEnabled, _battleItemsAutoFillEnabled, _player,
          "battle_items_autofill_enabled", int16_t{15});
  // Seen and clicked offers are separate lists. Both are in `_player`, so another player starts
  // with empty ones.
  SETTING(Ids, SeenOfferIds, _seenOfferIds, _player, "seen_offer_ids");
  SETTING(Ids, ClickedOfferIds, _clickedOfferIds, _player, "clicked_offer_ids");
#undef SETTING
};

}  // namespace Brannick::Data
