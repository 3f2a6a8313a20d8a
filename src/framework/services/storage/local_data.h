#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/callback.h"
#include "base/files.h"
#include "base/json.h"
#include "base/type_name.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/background_worker.h"
#include "platform/device/settings_store.h"
#include "platform/frame/subscription.h"

namespace Ostrel::Vantic {

using Base::Safety;

// The values that the client keeps on the device between runs. Each one is stored as JSON under its
// tag. For the main thread only.
class PlayerPrefsLocalDataStorage {
 public:
  static constexpr std::string_view STORED_KEYS_TAG = "__SAVED_STORAGE_KEYS__";

  // The worker writes changes to the disk in the background. Without a worker, changes are only
  // written by Save().
  PlayerPrefsLocalDataStorage(std::shared_ptr<Core::IOstrelLogger> logger, std::string_view prefix,
                              std::shared_ptr<Platform::SettingsStore> settings,
                              std::shared_ptr<Core::Threading::IBackgroundWorker> backgroundWorker);
  ~PlayerPrefsLocalDataStorage() { Save(); }

  // The callback is called each time a value is saved, but not when one is deleted.
  void SetOnDataChanged(Base::Callback<void()> onDataChanged) {
    _onDataChanged = std::move(onDataChanged);
  }

  // Changes with each value that is saved or deleted.
  uint64_t Version() const { return _settings->Version(); }
  bool HasKey(std::string_view tag) const { return _settings->Has(FixKey(tag)); }
  template <class T>
  void Save(std::string_view tag, const T& value, Safety safety = Safety::EndOfProcess) {
    SaveText(tag, Base::ToJson(value, {.AllBytes = true}), safety);
  }
  // Returns nullopt if no value is stored.
  std::optional<std::string> LoadText(std::string_view tag) const;
  // Returns the stored value, or an empty one if the stored text doesn't fit the type.
  template <class T>
  std::optional<T> Load(std::string_view tag) const {
    const std::optional<std::string> json = LoadText(tag);
    return json ? std::optional<T>(Read<T>(tag, *json)) : std::nullopt;
  }
  template <class T>
  T Read(std::string_view tag, const std::string& json) const;
  void Delete(std::string_view tag);

  // Returns once everything is written to the disk, and so survives even a power cut.
  void Save() { _settings->Save(); }

  // Returns the keys of all saved values. A key is the storage's prefix followed by the tag.
  const std::set<std::string>& GetAllKeys() const { return _savedKeys; }

 private:
  std::string FixKey(std::string_view tag) const { return std::string(_prefix).append(tag); }
  void SaveText(std::string_view tag, std::string json, Safety safety);
  void SaveKeys();
  void SaveSoon();
  void WarnOfBrokenValue(std::string_view tag, std::string_view type, size_t length) const;

  const std::string _prefix;
  const std::shared_ptr<Platform::SettingsStore> _settings;
  const std::shared_ptr<Core::Threading::IBackgroundWorker> _backgroundWorker;
  const std::shared_ptr<std::atomic<bool>> _isSaveComing;
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  Base::Callback<void()> _onDataChanged;
  std::set<std::string> _savedKeys;
  Platform::Subscription _paused;
};

using ILocalDataStorage = PlayerPrefsLocalDataStorage;

class ILocalDataSetting {
 public:
  virtual ~ILocalDataSetting() = default;
  virtual const std::string& Tag() const = 0;
};

// One stored value. Get returns the default if nothing is stored. If T is a std::optional, nullopt
// can be stored too, and then Get returns nullopt, not the default. For other types, Get returns an
// empty value if the stored JSON is null.
template <class T>
class LocalDataSetting final : public ILocalDataSetting {
 public:
  LocalDataSetting(PlayerPrefsLocalDataStorage& storage, std::string tag, T defaultValue,
                   Safety safety)
      : _storage(storage),
        _tag(std::move(tag)),
        _defaultValue(std::move(defaultValue)),
        _safety(safety) {}

  const std::string& Tag() const override { return _tag; }

  T Get() const {
    if (const uint64_t version = _storage.Version(); version != _readVersion) {
      std::optional<std::string> json = _storage.LoadText(_tag);
      if (json != _readJson) {
        _readValue = json ? _storage.Read<T>(_tag, *json) : _defaultValue;
        _readJson = std::move(json);
      }
      _readVersion = version;
    }
    return _readValue;
  }
  void Set(const T& value) { _storage.Save(_tag, value, _safety); }

  // Calls `change` with the value, and stores the result. `change` modifies the value in place or
  // returns a new one. If the value is nullopt, it is replaced by an empty object before the call.
  template <class Change>
  void Modify(Change change) {
    T value = Get();
    if constexpr (requires {
                    value.emplace();
                    value.has_value();
                  }) {
      if (!value) value.emplace();
      Apply(change, *value);
    } else {
      Apply(change, value);
    }
    Set(value);
  }

 private:
  template <class Change, class Value>
  static void Apply(Change& change, Value& value) {
    if constexpr (std::is_void_v<std::invoke_result_t<Change&, Value&>>) {
      change(value);
    } else {
      value = change(value);
    }
  }

  PlayerPrefsLocalDataStorage& _storage;
  const std::string _tag;
  const T _defaultValue;
  const Safety _safety;
  // The result of the last read: the storage's version, the stored text and the value that the text
  // was converted to.
  mutable uint64_t _readVersion = 0;
  mutable std::optional<std::string> _readJson;
  mutable T _readValue = _defaultValue;
};

// Owns settings that belong together, such as those of the player.
class LocalDataGroup {
 public:
  LocalDataGroup(std::shared_ptr<Core::IOstrelLogger> logger, std::string_view id,
                 PlayerPrefsLocalDataStorage& storage)
      : _logger(std::move(logger)), _id(id), _storage(storage) {}

  // A power cut can lose the setting's changes of the last second, unless `safety` is PowerCut.
  template <class T>
  LocalDataSetting<T>& Create(std::string_view name, T defaultValue = {},
                              Safety safety = Safety::EndOfProcess) {
    auto setting = std::make_unique<LocalDataSetting<T>>(_storage, MakeTag(name),
                                                         std::move(defaultValue), safety);
    LocalDataSetting<T>& created = *setting;
    _settings.push_back(std::move(setting));
    return created;
  }
  // Deletes the stored values, so that every setting has its default value.
  void DeleteAll();

 private:
  std::string MakeTag(std::string_view name) const;

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::string _id;
  PlayerPrefsLocalDataStorage& _storage;
  std::vector<std::unique_ptr<ILocalDataSetting>> _settings;
};

template <class T>
T PlayerPrefsLocalDataStorage::Read(std::string_view tag, const std::string& json) const {
  if (json.empty()) return T();
  try {
    return Base::FromJson<T>(json);
  } catch (const Base::JsonError&) {
    WarnOfBrokenValue(tag, Base::TypeName<T>(), json.size());
    return T();
  }
}

}  // namespace Ostrel::Vantic
