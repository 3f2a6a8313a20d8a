#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/services/device/device_locale.h"
#include "framework/services/device/platform_type.h"

namespace Ostrel::Vantic {

// The device on which the game runs. Its properties never change and can be read from any thread,
// except for the locale, which is for the main thread only.
class DeviceInfo {
 public:
  static constexpr Devices::Platform Platform = Devices::Platform::Android;

  explicit DeviceInfo(std::shared_ptr<Core::IOstrelLogger> logger);

  const std::string& PlatformName() const { return _platformName; }  // "android"
  const std::string& Name() const { return _name; }
  const std::string& Model() const { return _model; }
  const std::string& GraphicsDeviceName() const { return _graphicsDeviceName; }
  const std::string& DeviceId() const { return _deviceId; }
  DeviceLocale& Locale() { return _locale; }

  // The memory of the whole device, never 0. For the main thread only.
  static int32_t PhysicalMemoryMB();
  static int32_t PhysicalMemoryGB();

  // Returns the device's memory in megabytes. With development tools, a developer can set another
  // value.
  static int32_t DefaultRamAmount();
  static void SetDefaultRamAmount(int32_t megabytes);
  static void ResetRam();

 private:
  const std::string _platformName;
  const std::string _name;
  const std::string _model;
  const std::string _graphicsDeviceName;
  const std::string _deviceId;
  DeviceLocale _locale;
};

}  // namespace Ostrel::Vantic
