/*
 * Ties the made-up surroundings to the runtime: the Loading phase advances the manual clock by
 * unscaled time. UseRealDevice swaps the device, the settings and the random seed, but leaves the
 * clock alone.
 */
#include "platform/device/host.h"

#include <unistd.h>

#include <random>

namespace Platform {
namespace {

std::filesystem::path MakeUpFolder() {
  static int count = 0;
  // The process ID separates parallel runs, and the count separates hosts within one process.
  return TemporaryFolder() / ("device-" + std::to_string(getpid()) + "-" + std::to_string(++count));
}

}  // namespace

Host::Host(Runtime& runtime)
    : _madeUpFolder(MakeUpFolder()),
      _device(Platform::Device::MakeFixed(_madeUpFolder)),
      _packed(_madeUpFolder / "packed"),
      _loading(runtime.On(FramePhase::Loading).Subscribe([this, &runtime] {
        _manualClock->AdvanceSeconds(runtime.Time().UnscaledDeltaTime);
      })) {}

Host::~Host() {
  std::error_code error;
  std::filesystem::remove_all(_madeUpFolder, error);
}

void Host::UseRealDevice(std::filesystem::path dataFolder) {
  _device = Platform::Device::Detect(std::move(dataFolder));
  _settings = std::make_shared<SettingsStore>(_device.PersistentDataFolder / "settings");
  _random.Seed(std::random_device()());
}

const std::string& Host::OpenLink(const std::string& link) {
  const auto& [site, address] = _replacedSite;
  // Every link starts with an empty string, so an empty site must not match.
  const bool isReplaced = !site.empty() && link.starts_with(site);
  _openedLinks.push_back(isReplaced ? address + link.substr(site.size()) : link);
  if (_device.OpenLink) _device.OpenLink(_openedLinks.back());
  return _openedLinks.back();
}

}  // namespace Platform
