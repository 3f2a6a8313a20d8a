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

// Counts down to the end of the maintenance. Every few seconds, asks the servers whether they are
// open again. Once they are, the player can restart the game.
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

  // Set at run time, not by layouts.
  Platform::RoutineHandle _polling;
};

// Announces when the servers will close.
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

// Restarts the game when a button is pressed.
class GameReload : public SceneObject {
 public:
  void Reload();

  void Describe(Platform::Fields& fields) override;

 private:
  bool _isForced = true;
};

// Opens the game's page in the store when a button is pressed.
class OpenAppStore : public SceneObject {
 public:
  void Open();

  void Describe(Platform::Fields& fields) override;
};

}  // namespace Brannick::App
