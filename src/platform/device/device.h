#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/callback.h"
#include "base/enum_names.h"

namespace Platform {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };

constexpr auto EnumNames(BatteryStatus) {
  using enum BatteryStatus;
  return std::to_array<Base::EnumEntry>({{Unknown, "Unknown"},
                                         {Charging, "Charging"},
                                         {Discharging, "Discharging"},
                                         {NotCharging, "NotCharging"},
                                         {Full, "Full"}});
}

struct Battery {
  float Level = 1;  // from 0 to 1
  BatteryStatus Status = BatteryStatus::Unknown;
};

struct MemoryInUse {
  int64_t HeapBytes = 0;   // what the program has allocated
  int64_t TotalBytes = 0;  // what the system has given it
};

// In pixels, from the lower left corner.
struct ScreenArea {
  float X = 0;
  float Y = 0;
  float Width = 0;
  float Height = 0;

  bool operator==(const ScreenArea&) const = default;
};

struct Screen {
  int Width = 1080;
  int Height = 1920;
  // The area that no notch and no rounded corner hides.
  ScreenArea SafeArea{0, 0, 1080, 1920};

  // Also makes the safe area as large as the screen.
  void Resize(int width, int height);
};

// Returns the folder for temporary files, or /tmp if the environment names a missing one.
std::filesystem::path TemporaryFolder();

// What the application knows about the device it runs on. Everything may be set.
struct Device {
  std::filesystem::path PersistentDataFolder;

  std::string PlatformName = "Linux";
  std::string Name;
  std::string Model;
  std::string GraphicsDeviceName;
  std::string UniqueId;
  int SystemMemoryMegabytes = 4096;

  std::string LanguageCode = "en";
  std::string CountryCode = "US";
  std::string TimeZoneId = "UTC";
  int TimeZoneOffsetSeconds = 0;  // ahead of UTC, without daylight saving

  Platform::Screen Screen;

  // The battery level and the memory in use change, so functions read them.
  Base::Callback<Platform::Battery()> Battery;
  Base::Callback<Platform::MemoryInUse()> MemoryInUse;

  // Null on a made-up device.
  Base::Callback<void(const std::string& link)> OpenLink;

  // A made-up device, the same on every machine, with its data in the given folder.
  static Device MakeFixed(std::filesystem::path persistentDataFolder);
  // The real device, with the application's data in the given folder.
  static Device Detect(std::filesystem::path persistentDataFolder);
  // Returns the folder in which an application with that name keeps its data for this user.
  static std::filesystem::path UserDataFolder(std::string_view applicationName);
};

}  // namespace Platform
