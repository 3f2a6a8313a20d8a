#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "framework/core/events/weak_event.h"
#include "tutorials/dialogues/server_dialogue_provider.h"

namespace Brannick {

class ServiceLocator;

// Opens the screen with a dialogue.
struct DialoguePanelConfig {
  static constexpr auto Screen = PanelType::Dialogue;

  std::shared_ptr<Brannick::DialogueTree> DialogueTree;
  bool ShowTransitionAnimation = true;
  Base::Callback<void()> OnDialogueFinishedCallback;
  // Whether the main screen fades in again after the dialogue.
  bool ShowScreenAnimationOnFinished = true;
};

// Finds the dialogue for the player's stage in the campaign, and remembers which ones were seen on
// this device.
class DialogueManager final : public Base::Living {
 public:
  explicit DialogueManager(ServiceLocator& services);

  // Whether a dialogue is waiting until the home tab shows it.
  bool IsAnyDialogInQueue() const;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DialogueEnqueuedEvent;
  void ShowAwaitingDialog();

  // This function and the next one show a dialogue at once, even if it was already seen. They do
  // nothing if it doesn't exist.
  void ShowDialogue(std::shared_ptr<DialogueTree> dialogueTree);
  void ShowDialogue(uint16_t id, bool animate, Base::Callback<void()> onDialogueFinished,
                    bool showScreenAnimationOnFinished);
  const ServerDialogueProvider& Provider() const { return _provider; }

 private:
  void CheckForDialogue();
  bool WasSeen(const DialogueTree& tree) const;

  ServiceLocator& _services;
  const ServerDialogueProvider _provider;
  std::optional<uint16_t> _queuedStage;
  bool _hasPreloaded = false;
};

}  // namespace Brannick
