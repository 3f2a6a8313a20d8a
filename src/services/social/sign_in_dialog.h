#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Brannick {

// The device asks the player whether he signs in to his account. Its sheet lies above everything,
// and stays when the game restarts behind it.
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

  // At run time.
  Answered _answered;
  Platform::Handle<IInputBlocker> _blocker;  // of the present run of the game
};

}  // namespace Brannick
