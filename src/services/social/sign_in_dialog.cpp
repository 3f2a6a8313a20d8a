#include "services/social/sign_in_dialog.h"

#include <utility>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "platform/animation/tween_animation.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"

namespace Brannick {
namespace {

const Platform::Registered<SignInDialog> registered;

IInputBlocker* Blocker() {
  const auto* const services = SceneObject::ServiceLocator();
  auto* const panels = services ? services->PanelsManager() : nullptr;
  return panels ? panels->InputBlocker() : nullptr;
}

}  // namespace

void SignInDialog::Ask(Answered answered) {
  auto& dialog = *Platform::ReadTemplate("UI/SignInDialog").Get<SignInDialog>();
  dialog._answered = std::move(answered);
  dialog.BlockGame();
}

// Blocks the game's input, so that the back button only affects this dialog. If the game has
// restarted behind it, the new run must be blocked, too.
void SignInDialog::BlockGame() {
  auto* const blocker = Blocker();
  if (_blocker == blocker) return;
  _blocker = blocker;
  if (blocker) blocker->Block(InputBlockReason::WaitingForAnimation, *this);
}

void SignInDialog::OnLateUpdate() {
  if (!_answered) return;
  BlockGame();
  if (Platform::Input::Current().WasBackPressed()) Cancel();
}

// Only the first answer counts.
void SignInDialog::Answer(bool isAgreed) {
  const Answered answered = std::exchange(_answered, {});
  if (!answered) return;
  if (auto* const blocker = Blocker()) blocker->Unblock(*this);
  StartRoutine(Platform::PlayBackwardsAndDestroy(Object()));
  answered(isAgreed);
}

void SignInDialog::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Press("SignIn", &SignInDialog::SignIn);
  fields.Press("Cancel", &SignInDialog::Cancel);
}

}  // namespace Brannick
