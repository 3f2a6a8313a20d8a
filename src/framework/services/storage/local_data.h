#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/log/logger.h"

namespace Platform {
class SettingsStore;
}

namespace Ostrel::Vantic {

// The values that the client keeps on the device between runs, under their tags. They are stored as
// JSON texts. For the main thread only.
class PlayerPrefsLocalDataStorage {
 public:
  PlayerPrefsLocalDataStorage(std::shared_ptr<Core::IOstrelLogger> logger, std::string_view prefix);

  // The callback is called after each value that was saved, but not after one was deleted.
  void SetOnDataChanged(std::function<void()> onDataChanged);

  bool HasKey(std::string_view tag) const;
  void Delete(std::string_view tag);
  template <class T>
  void Save(std::string_view tag, const T& value);
  // The type's empty value when nothing that fits is stored.
  template <class T>
  T Load(std::string_view tag) const;
  // Returns once all that was saved is safe even from a power cut. It is safe from the end of the
  // process at once.
  void Save();

  // The full keys of all that is stored.
  const std::set<std::string>& GetAllKeys() const;
};

using ILocalDataStorage = PlayerPrefsLocalDataStorage;

// How soon a new value must be safe from a power cut.
enum class Safety { Soon, AtOnce };

class ILocalDataSetting {
 public:
  virtual ~ILocalDataSetting() = default;
  virtual const std::string& Tag() const = 0;
};

// One value, read anew each time. A std::optional tells a value that was set to nothing from one
// that was never set: only the latter reads as the default.
template <class T>
class LocalDataSetting final : public ILocalDataSetting {
 public:
  LocalDataSetting(ILocalDataStorage& storage, std::string tag, T defaultValue, Safety safety);

  const std::string& Tag() const override;
  T Get() const;
  void Set(const T& value);
  // The change gets the value, a new one when it was set to nothing, and changes it in place or
  // returns another one. The result is stored.
  template <class Change>
  void Modify(Change change);
};

// Settings of one kind, such as those of one player. It owns them.
class LocalDataGroup {
 public:
  LocalDataGroup(std::shared_ptr<Core::IOstrelLogger> logger, std::string_view id,
                 ILocalDataStorage& storage);

  // What can't be had again, such as the player's login, asks to be safe at once.
  template <class T>
  LocalDataSetting<T>& Create(std::string_view name, T defaultValue = {},
                              Safety safety = Safety::Soon);
  // Every setting then reads as its default.
  void DeleteAll();
};

}  // namespace Ostrel::Vantic
