#pragma once

#include <optional>
#include <string>

#include "app/contract/scene_object.h"
#include "framework/services/performance/update_interval.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Ostrel::Core {
struct EventArgs;
}

// What developers see over the screens.
namespace Brannick::Ui {

class MultiSwitch;

class FpsBehaviour : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _label;
};

// The memory in use, and the most that it was.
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

  // At run time.
  double _topMemoryInUse = 0;
  std::optional<Ostrel::Vantic::Performance::UpdateInterval<std::string>> _updateInterval;
};

// Follows the developer's switch for such displays.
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

}  // namespace Brannick::Ui
