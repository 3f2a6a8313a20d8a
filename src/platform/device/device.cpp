#include "platform/device/device.h"

#include <malloc.h>
#include <pwd.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <random>
#include <span>
#include <thread>

#include "base/digest.h"
#include "base/files.h"
#include "platform/device/log.h"

namespace Platform {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kHexadecimalDigits = "0123456789abcdef";

std::string Environment(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

// Services and cleaned environments may have no HOME, but the system knows the user's folder.
fs::path HomeFolder() {
  const std::string home = Environment("HOME");
  if (!home.empty()) return home;
  const passwd* const user = getpwuid(getuid());
  return user && user->pw_dir && fs::path(user->pw_dir).is_absolute() ? user->pw_dir : "";
}

std::string FirstLine(const fs::path& path) {
  std::ifstream file(path);
  std::string line;
  std::getline(file, line);
  return line;
}

std::string MakeUniqueId() {
  std::random_device random;
  std::string id;
  while (id.size() < 32)
    id += kHexadecimalDigits[random() % 16];
  return id;
}

// The server recognises the player by this id. So it is created once, and kept with the
// application's data. If it can't be saved, it is derived from the machine's id and the folder.
std::string LoadUniqueId(const fs::path& folder) {
  const fs::path path = folder / "device_id";
  const std::string known = FirstLine(path);
  if (known.size() == 32 && known.find_first_not_of(kHexadecimalDigits) == known.npos) return known;
  const std::string id = MakeUniqueId();
  try {
    Base::ReplaceFile(path, std::as_bytes(std::span(id)));
  } catch (const fs::filesystem_error& error) {
    Log::Warning(std::string("Can't save the device's id: ") + error.what());
    std::string machine = FirstLine("/etc/machine-id");
    if (!machine.empty()) return Base::Md5(machine.append(folder.native()));
  }
  return id;
}

// Reads "de_DE.UTF-8" and the like.
void DetectLocale(Device& device) {
  device.CountryCode.clear();
  std::string locale;
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    if (locale.empty()) locale = Environment(name);
  }
  locale = locale.substr(0, locale.find_first_of(".@"));
  if (locale.empty() || locale == "C" || locale == "POSIX") return;
  const size_t separator = locale.find('_');
  device.LanguageCode = locale.substr(0, separator);
  device.CountryCode = separator == std::string::npos ? "" : locale.substr(separator + 1);
}

void DetectTimeZone(Device& device) {
  const std::string_view folder = "zoneinfo/";
  std::string id = Environment("TZ");
  std::error_code error;
  if (id.empty()) id = fs::read_symlink("/etc/localtime", error).string();
  if (const size_t start = id.find(folder); start != std::string::npos) {
    id.erase(0, start + folder.size());
  }
  if (id.starts_with(':')) id.erase(0, 1);
  if (!id.empty()) device.TimeZoneId = id;
  tzset();
  device.TimeZoneOffsetSeconds = static_cast<int>(-timezone);
}

BatteryStatus ParseBatteryStatus(std::string_view text) {
  if (text == "Charging") return BatteryStatus::Charging;
  if (text == "Discharging") return BatteryStatus::Discharging;
  if (text == "Not charging") return BatteryStatus::NotCharging;
  if (text == "Full") return BatteryStatus::Full;
  return BatteryStatus::Unknown;
}

Battery ReadBattery() {
  std::error_code error;
  for (const auto& supply : fs::directory_iterator("/sys/class/power_supply", error)) {
    if (FirstLine(supply.path() / "type") != "Battery") continue;
    const std::string percent = FirstLine(supply.path() / "capacity");
    if (percent.empty()) continue;
    return {std::strtof(percent.c_str(), nullptr) / 100,
            ParseBatteryStatus(FirstLine(supply.path() / "status"))};
  }
  return {};
}

MemoryInUse ReadMemoryInUse() {
  int64_t pages = 0, residentPages = 0;
  std::ifstream("/proc/self/statm") >> pages >> residentPages;
  const struct mallinfo2 heap = mallinfo2();
  return {static_cast<int64_t>(heap.uordblks + heap.hblkhd), residentPages * sysconf(_SC_PAGESIZE)};
}

// Links may come from the server, so they may only open web pages and mails, never files of this
// device.
void OpenLink(const std::string& link) {
  if (!link.starts_with("https://") && !link.starts_with("http://") &&
      !link.starts_with("mailto:")) {
    Log::Warning("Refused to open a link that is neither a web page nor an e-mail: " + link);
    return;
  }
  std::string program = "xdg-open", argument = link;
  char* const arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
    // The rest of the link may be signed for this player, so it isn't logged.
    Log::Warning("Found no program to open " + link.substr(0, link.find('?')));
    return;
  }
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
}

}  // namespace

fs::path TemporaryFolder() {
  std::error_code error;
  const fs::path folder = fs::temp_directory_path(error);
  return error ? "/tmp" : folder;
}

void Screen::Resize(int width, int height) {
  Width = width;
  Height = height;
  SafeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
}

Device Device::MakeFixed(fs::path persistentDataFolder) {
  Device device;
  device.PersistentDataFolder = std::move(persistentDataFolder);
  device.Name = "Test device";
  device.Model = "Test model";
  device.GraphicsDeviceName = "Test graphics";
  device.UniqueId = "00000000000000000000000000000001";
  device.Battery = [] { return Platform::Battery(); };
  device.MemoryInUse = [] { return Platform::MemoryInUse(); };
  return device;
}

fs::path Device::UserDataFolder(std::string_view applicationName) {
  const std::string data = Environment("XDG_DATA_HOME");
  if (fs::path(data).is_absolute()) return fs::path(data) / applicationName;
  const fs::path home = HomeFolder();
  if (!home.empty()) return home / ".local/share" / applicationName;
  const fs::path folder = TemporaryFolder() / applicationName;
  Log::Warning("This user has no home folder. The data is kept in " + folder.string() +
               ", where it may be deleted");
  return folder;
}

Device Device::Detect(fs::path persistentDataFolder) {
  Device device;
  device.PersistentDataFolder = std::move(persistentDataFolder);
  utsname system{};
  uname(&system);
  device.PlatformName = std::string(system.sysname) + " " + system.release;
  device.Name = system.nodename;
  device.Model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  if (device.Model.empty()) device.Model = system.machine;
  device.GraphicsDeviceName = "Unknown";
  device.UniqueId = LoadUniqueId(device.PersistentDataFolder);
  const int64_t memory = int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE);
  device.SystemMemoryMegabytes = static_cast<int>(memory / (1024 * 1024));
  DetectLocale(device);
  DetectTimeZone(device);
  device.Battery = ReadBattery;
  device.MemoryInUse = ReadMemoryInUse;
  device.OpenLink = Platform::OpenLink;
  return device;
}

}  // namespace Platform
