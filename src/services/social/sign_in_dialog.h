#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Brannick {

// The dialog in which the device asks the player to sign in to his account. It is above everything
// else, and stays open if the game restarts behind it.
class SignInDialog final : public SceneObject {
 public:
  using Answered = Base::Callback<void(bool isAgreed)>;

  static void Ask(Answered answered);

  void SignIn() { Answer(true); }
  void Cancel() { Answer(false); }

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void Answer(bool isAgreed);
  void BlockGame();

  // Set at run time, not by layouts.
  Answered _answered;
  Platform::Handle<IInputBlocker> _blocker;  // of the current run of the game
};

}  // namespace Brannick
