#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {
class GenericTimerBehaviour;
class MultiSwitch;
}  // namespace Brannick::Ui

namespace Brannick::App {

// Counts down to when the servers open again, and asks them every few seconds whether they have.
// Then the player can start the game anew.
class MaintenanceTimerBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  void Setup();
  Platform::Routine CheckMaintenanceIsInProgress();
  void SendRequest();
  void OnAnswered(const FlatBuffersNetworkResponse& response);
  void TimerEnded();

  Platform::Handle<Ui::GenericTimerBehaviour> _timer;
  Platform::Handle<Ui::MultiSwitch> _reloadSwitch;
  int32_t _refreshSeconds = 5;

  // At run time.
  Platform::RoutineHandle _polling;
};

// Says in advance when the servers will close.
class MaintenancaUpcoming : public SceneObject {
 public:
  void SetMaintenanceTimestamp(int64_t serverTimestamp);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Refresh();
  void OnTimerFinished();

  Platform::Handle<Ui::GenericTimerBehaviour> _timer;
};

// A button that starts the game anew.
class GameReload : public SceneObject {
 public:
  void Reload();

  void Describe(Platform::Fields& fields) override;

 private:
  bool _isForced = true;
};

// A button's way to the store's page of the game.
class OpenAppStore : public SceneObject {
 public:
  void Open();

  void Describe(Platform::Fields& fields) override;
};

}  // namespace Brannick::App
