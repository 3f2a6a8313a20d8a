#include "platform/device/host.h"

#include <unistd.h>

#include <random>

namespace Platform {
namespace {

std::filesystem::path MakeUpFolder() {
  static int count = 0;
  return std::filesystem::temp_directory_path() /
         ("device-" + std::to_string(getpid()) + "-" + std::to_string(++count));
}

}  // namespace

Host::Host(Runtime& runtime)
    : _madeUpFolder(MakeUpFolder()),
      _device(Platform::Device::MakeFixed(_madeUpFolder)),
      _packed(_madeUpFolder / "packed"),
      _loading(runtime.On(FramePhase::Loading).Subscribe([this, &runtime] {
        _manualClock.AdvanceSeconds(runtime.Time().UnscaledDeltaTime);
      })) {}

Host::~Host() {
  std::error_code error;
  std::filesystem::remove_all(_madeUpFolder, error);
}

void Host::UseRealDevice(std::string_view applicationName) {
  _device = Platform::Device::Detect(applicationName);
  _settings = std::make_unique<SettingsStore>(_device.PersistentDataFolder / "settings");
  _random.Seed(std::random_device()());
}

}  // namespace Platform
