// Displays for developers, on top of the screens.

#include <algorithm>
#include <optional>
#include <string>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "framework/services/performance/performance_monitor.h"
#include "framework/services/performance/update_interval.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

class FpsBehaviour : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _label;
};

// Shows the memory in use, and its highest value so far.
class MemoryUsageBehaviour : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  std::string Measure();

  Platform::Handle<Platform::Label> _label;
  float _updateIntervalSeconds = 1;

  // Set at run time, not by layouts.
  double _topMemoryInUse = 0;
  std::optional<Ostrel::Vantic::Performance::UpdateInterval<std::string>> _updateInterval;
};

// Shows or hides the displays for developers, as set by the developer option `ShowDevInfo`.
class DevInfoSwitcher : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void OnDataChanged(const Ostrel::Core::EventArgs&) const { ShowState(); }
  void ShowState() const;

  Platform::Handle<MultiSwitch> _switch;
};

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
