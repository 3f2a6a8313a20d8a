#include "framework/services/device/device_info.h"

#include <algorithm>

#include "base/text.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic {
namespace {

constexpr std::string_view kForcedMemoryKey = "perf_force_memory";

const Platform::Device& TheDevice() {
  return Platform::Host::Current().Device();
}

struct PhysicalMemory {
  int32_t Megabytes = 0;  // 0 until it is first needed
};

PhysicalMemory& TheMemory() {
  return Kernel::ProcessState::Current().Slot<PhysicalMemory>();
}

void SetPhysicalMemoryMB(int32_t megabytes) {
  TheMemory().Megabytes = std::max(megabytes, 1);
}

}  // namespace

DeviceInfo::DeviceInfo(std::shared_ptr<Core::IOstrelLogger> logger)
    : _platformName(Base::ToLower(Base::EnumName(Platform))),
      _name(TheDevice().Name),
      _model(TheDevice().Model),
      _graphicsDeviceName(TheDevice().GraphicsDeviceName),
      _deviceId(TheDevice().UniqueId),
      _locale(std::move(logger), TheDevice()) {
  ResetRam();
}

int32_t DeviceInfo::PhysicalMemoryMB() {
  if (TheMemory().Megabytes == 0) ResetRam();
  return TheMemory().Megabytes;
}

int32_t DeviceInfo::PhysicalMemoryGB() {
  return std::max(PhysicalMemoryMB() / 1024, 1);
}

int32_t DeviceInfo::DefaultRamAmount() {
  if (Core::CodeStatics::EnableDevelopmentTools()) {
    const auto& settings = Platform::Host::Current().Settings();
    if (settings->Has(kForcedMemoryKey)) return settings->GetInteger(kForcedMemoryKey);
  }
  return TheDevice().SystemMemoryMegabytes;
}

void DeviceInfo::SetDefaultRamAmount(int32_t megabytes) {
  if (Core::CodeStatics::EnableDevelopmentTools()) {
    SetPhysicalMemoryMB(megabytes);
    const auto& settings = Platform::Host::Current().Settings();
    settings->SetInteger(kForcedMemoryKey, PhysicalMemoryMB());
    settings->Save();
  }
}

void DeviceInfo::ResetRam() {
  SetPhysicalMemoryMB(DefaultRamAmount());
}

}  // namespace Ostrel::Vantic
