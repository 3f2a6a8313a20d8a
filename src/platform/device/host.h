#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/device/clock.h"
#include "platform/device/device.h"
#include "platform/device/packed_files.h"
#include "platform/device/settings_store.h"
#include "platform/frame/runtime.h"
#include "platform/math/random.h"

namespace Platform {

// Everything that the game gets from outside: clocks, random numbers, device, settings and files.
// By default, all of it is made up, so that every run goes the same way and leaves nothing behind:
// the clock advances with the frames, the settings are in memory, and the device's data folder is
// deleted with the runtime. Tests may change anything, preferably before the game begins. The
// program itself uses the real device.
class Host : public RuntimeSystem {
 public:
  explicit Host(Runtime& runtime);
  ~Host() override;
  static Host& Current() { return Runtime::Current().System<Host>(); }

  void UseRealDevice(std::filesystem::path dataFolder);
  void UseRealClock() { _clock = std::make_shared<SystemClock>(); }
  void UsePackedFiles(std::filesystem::path folder) { _packed = PackedFiles(std::move(folder)); }

  const Platform::Clock& Clock() const { return *_clock; }
  // For jobs, which may outlive the runtime.
  const std::shared_ptr<const Platform::Clock>& SharedClock() const { return _clock; }
  Platform::ManualClock& ManualClock() { return *_manualClock; }
  Platform::Device& Device() { return _device; }
  Platform::Random& Random() { return _random; }
  // A shared pointer, since jobs that write settings may outlive the runtime.
  const std::shared_ptr<SettingsStore>& Settings() const { return _settings; }
  const PackedFiles& Packed() const { return _packed; }

  // Opens a web page or starts an e-mail outside the game. Returns the address that was opened: for
  // pages of a replaced site it differs from `link`. The made-up device only records the addresses.
  const std::string& OpenLink(const std::string& link);
  // From now on, links that begin with `site` begin with `address` instead.
  void ReplaceSite(std::string site, std::string address) {
    _replacedSite = {std::move(site), std::move(address)};
  }
  const std::vector<std::string>& OpenedLinks() const { return _openedLinks; }

 private:
  std::filesystem::path _madeUpFolder;
  const std::shared_ptr<Platform::ManualClock> _manualClock =
      std::make_shared<Platform::ManualClock>();
  std::shared_ptr<const Platform::Clock> _clock = _manualClock;
  Platform::Device _device;
  Platform::Random _random{1};
  std::shared_ptr<SettingsStore> _settings = std::make_shared<SettingsStore>();
  PackedFiles _packed;
  // Links to the first address open the second one instead.
  std::pair<std::string, std::string> _replacedSite;
  std::vector<std::string> _openedLinks;
  Subscription _loading;
};

}  // namespace Platform
