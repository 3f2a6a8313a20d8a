#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class MultiSwitchGameObjectActive;

// The base class for badges with an end time.
class Badge : public SceneObject {
 public:
  void Setup(int64_t endTimestamp);
  virtual void Refresh();
  virtual void OnClick() {}
  int64_t EndTimestamp() const { return _endTimestamp; }

  void OnDestroyed() override { _updating.Stop(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  // Subclasses can override this routine to update the badge over time. Each refresh starts it
  // again.
  virtual Platform::Routine COR_Update();

  Platform::Handle<MultiSwitchGameObjectActive> _switch;

 private:
  // Set at run time, not by layouts.
  int64_t _endTimestamp = 0;
  Platform::RoutineHandle _updating;
};

}  // namespace Brannick::Ui
