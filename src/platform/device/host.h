#pragma once

#include <filesystem>
#include <memory>

#include "platform/device/clock.h"
#include "platform/device/device.h"
#include "platform/device/packed_files.h"
#include "platform/device/settings_store.h"
#include "platform/frame/runtime.h"
#include "platform/math/random.h"

namespace Platform {

// All that the game gets from outside: clocks, chance, device, settings and files. At first it is
// made up, so that every run goes the same way and leaves nothing behind: the clock moves with the
// frames, the settings are in memory, and the device's data folder goes with the runtime. Tests
// change what they like, best before the game begins. The program itself uses the real ones.
class Host : public RuntimeSystem {
 public:
  explicit Host(Runtime& runtime);
  ~Host() override;
  static Host& Current() { return Runtime::Current().System<Host>(); }

  void UseRealDevice(std::filesystem::path dataFolder);
  void UseRealClock() { _clock = &_systemClock; }
  void UsePackedFiles(std::filesystem::path folder) { _packed = PackedFiles(std::move(folder)); }

  const Platform::Clock& Clock() const { return *_clock; }
  Platform::ManualClock& ManualClock() { return _manualClock; }
  Platform::Device& Device() { return _device; }
  Platform::Random& Random() { return _random; }
  // Jobs that write them may outlive the runtime.
  const std::shared_ptr<SettingsStore>& Settings() const { return _settings; }
  const PackedFiles& Packed() const { return _packed; }

 private:
  std::filesystem::path _madeUpFolder;
  SystemClock _systemClock;
  Platform::ManualClock _manualClock;
  const Platform::Clock* _clock = &_manualClock;
  Platform::Device _device;
  Platform::Random _random{1};
  std::shared_ptr<SettingsStore> _settings = std::make_shared<SettingsStore>();
  PackedFiles _packed;
  Subscription _loading;
};

}  // namespace Platform
