#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class GenericTimerBehaviour;
class ProgressBar;
}  // namespace Brannick::Ui

// Who the player is and how far he has come, at the head of the main screen.
namespace Brannick::App {

// The player's energy and, below its limit, the time to the next point of it.
class EnergyRenewBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void UpdateTimer();
  void AskForEnergy();

  Platform::Handle<Ui::GenericTimerBehaviour> _timer;
  Platform::Handle<Platform::Label> _amount;

  // At run time.
  bool _isAsking = false;
};

class PlayerLevelSetter : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void SetLevel() const;

  Platform::Handle<Platform::Label> _label;
};

// The way to the next level.
class PlayerExpSetter : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void SetExp() const;

  Platform::Handle<Ui::ProgressBar> _expProgressBar;
  Platform::Handle<Platform::Label> _label;
};

}  // namespace Brannick::App
