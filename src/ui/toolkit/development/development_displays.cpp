#include "ui/toolkit/development/development_displays.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "framework/services/performance/performance_monitor.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<FpsBehaviour, MemoryUsageBehaviour, DevInfoSwitcher> registered;

}  // namespace

void FpsBehaviour::OnUpdate() {
  const auto* const services = ServiceLocator();
  if (!services || !services->PerformanceMonitor()) return;
  const double rate = services->PerformanceMonitor()->FpsStatsProvider.GetCurrentAverageFps();
  _label->SetText(Base::Format("{0:N1}", rate));
}

void FpsBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_label));
}

void MemoryUsageBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  _updateInterval.emplace(Platform::Host::Current().Clock(), _updateIntervalSeconds,
                          [this] { return Measure(); });
}

std::string MemoryUsageBehaviour::Measure() {
  const auto* const services = ServiceLocator();
  if (!services || !services->PerformanceMonitor()) return "";
  const double total = services->PerformanceMonitor()
                           ->MemoryStatsProvider.GetMemoryStats()
                           .TotalMemoryInUseMegaBytes();
  _topMemoryInUse = std::max(_topMemoryInUse, total);
  return Base::Format("{0:N1}MB [{1:N1}MB]", total, _topMemoryInUse);
}

void MemoryUsageBehaviour::OnUpdate() {
  if (_label) _label->SetText(_updateInterval->GetValue());
}

void MemoryUsageBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_label));
  fields(FIELDS(_updateIntervalSeconds));
}

void DevInfoSwitcher::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services || !services->LocalData()) return;
  services->LocalData()->DataChanged.SubscribeOnceAsWeak({this, &DevInfoSwitcher::OnDataChanged},
                                                         true);
}

void DevInfoSwitcher::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  ShowState();
}

void DevInfoSwitcher::ShowState() const {
  const auto* const services = ServiceLocator();
  if (services && services->LocalData()) {
    _switch->SetState(services->LocalData()->ShowDevInfo().Get());
  }
}

void DevInfoSwitcher::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
}

}  // namespace Brannick::Ui
