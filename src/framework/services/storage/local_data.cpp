/*
 * Keeps texts in a settings store under keys made by FixKey, together with a list of these keys.
 * Changes reach the settings object at once, but its Save usually follows later: SaveSoon lets one
 * background job cover a burst of changes, while a pause or Safety::PowerCut calls Save directly.
 * LocalDataGroup builds the tags of related settings and deletes their values together.
 */
#include "framework/services/storage/local_data.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"
#include "platform/device/application.h"

namespace Ostrel::Vantic {
namespace {

constexpr int32_t kSaveDelayMilliseconds = 1000;

}  // namespace

PlayerPrefsLocalDataStorage::PlayerPrefsLocalDataStorage(
    std::shared_ptr<Core::IOstrelLogger> logger, std::string_view prefix,
    std::shared_ptr<Platform::SettingsStore> settings,
    std::shared_ptr<Core::Threading::IBackgroundWorker> backgroundWorker)
    : _prefix(prefix),
      _settings(std::move(settings)),
      _backgroundWorker(std::move(backgroundWorker)),
      _isSaveComing(std::make_shared<std::atomic<bool>>(false)),
      _logger(std::make_shared<Core::OstrelLoggerWrapper>(std::move(logger), "PLAYER_PREFS")),
      _paused(Platform::Application::Current().Paused.Subscribe([this](bool isPaused) {
        // The system may end a paused application without notice, so this can't wait for the
        // delayed job.
        if (isPaused) Save();
      })) {
  try {
    _savedKeys = Base::FromJson<std::set<std::string>>(_settings->GetText(STORED_KEYS_TAG));
  } catch (const Base::JsonError&) {
    // The list of keys is missing or unreadable, so `_savedKeys` starts empty. The values
    // themselves are still stored.
  }
}

// Values may be secret, so warnings only mention their length.
void PlayerPrefsLocalDataStorage::SaveText(std::string_view tag, std::string json, Safety safety) {
  const std::string key = FixKey(tag);
  if (!Base::IsValidUtf8(json)) {
    // Kept for the warning, because the next line removes the invalid bytes: a text of 10 bytes
    // with one stray byte is reported as 10 and 9.
    const size_t length = json.size();
    json = Base::ReplaceInvalidUtf8(json, "");
    _logger->Warning("non-utf characters found in " + key,
                     {Base::Format("serialized: {0} bytes", length),
                      Base::Format("utf: {0} bytes", json.size())});
  }
  _settings->SetText(key, json);
  // The list is written only for a new key, so overwriting a value doesn't touch it.
  if (_savedKeys.insert(key).second) SaveKeys();
  safety == Safety::PowerCut ? Save() : SaveSoon();
  // Comes last, so that a callback that loads the tag gets the new value.
  if (_onDataChanged) _onDataChanged();
}

std::optional<std::string> PlayerPrefsLocalDataStorage::LoadText(std::string_view tag) const {
  // Tells a missing key from a stored empty text. The length is needed, because the literal alone
  // would end at the null character and give an empty view.
  constexpr std::string_view nothing("\0", 1);  // never valid JSON
  std::string json = _settings->GetText(FixKey(tag), nothing);
  return json == nothing ? std::nullopt : std::optional(std::move(json));
}

void PlayerPrefsLocalDataStorage::Delete(std::string_view tag) {
  const std::string key = FixKey(tag);
  _settings->Delete(key);
  if (_savedKeys.erase(key) > 0) SaveKeys();
  SaveSoon();
}

void PlayerPrefsLocalDataStorage::SaveKeys() {
  // A missing list counts as empty when the next storage is constructed.
  if (_savedKeys.empty()) return _settings->Delete(STORED_KEYS_TAG);
  _settings->SetText(STORED_KEYS_TAG, Base::ToJson(_savedKeys));
}

// Starts one job that saves all changes made during its delay. When the run of the game ends, the
// job saves early.
void PlayerPrefsLocalDataStorage::SaveSoon() {
  // The exchange lets only one caller start a job. Changes 300 and 900 ms after the first join its
  // save at about 1000 ms. Without a worker, they wait for the next direct Save.
  if (!_backgroundWorker || _isSaveComing->exchange(true)) return;
  // The job shares ownership of the settings and the flag instead of using `this`, as it may
  // outlive this object.
  const auto job = _backgroundWorker->TryExecuteOnBackgroundThread(
      [settings = _settings, isComing = _isSaveComing](const auto&, const auto& run) {
        run->Wait(kSaveDelayMilliseconds, "wait for more settings");
        *isComing = false;
        // Must follow the clearing of the flag: a change made during this save then starts a new
        // job. In the other order, it could be left unsaved.
        settings->Save();
      },
      "LocalData.Save");
  // Without this, a refused job would leave the flag set, and no later change would start one.
  if (!job) *_isSaveComing = false;
}

void PlayerPrefsLocalDataStorage::WarnOfBrokenValue(std::string_view tag, std::string_view type,
                                                    size_t length) const {
  _logger->Warning(Base::Format("cannot load setting {0} of type {1}", FixKey(tag), type),
                   {Base::Format("length: {0}", length)});
}

// The id "shop" and the name "offers" give "shop__offers". A duplicate is only logged and its tag
// still returned, so both settings then share one stored value.
std::string LocalDataGroup::MakeTag(std::string_view name) const {
  std::string tag = std::string(_id).append("__").append(name);
  if (std::ranges::count(_settings, tag, &ILocalDataSetting::Tag) > 0) {
    _logger->Error("creating local data setting with same tag " + tag);
  }
  return tag;
}

void LocalDataGroup::DeleteAll() {
  for (const auto& setting : _settings)
    _storage.Delete(setting->Tag());
}

}  // namespace Ostrel::Vantic
