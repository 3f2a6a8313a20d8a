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

// What the dialogue's screen is opened with.
struct DialoguePanelConfig {
  static constexpr auto Screen = PanelType::Dialogue;

  std::shared_ptr<Brannick::DialogueTree> DialogueTree;
  bool ShowTransitionAnimation = true;
  Base::Callback<void()> OnDialogueFinishedCallback;
  // The main screen fades in again.
  bool ShowScreenAnimationOnFinished = true;
};

// Knows which dialogue the campaign has come to, and which ones were seen on this device.
class DialogueManager final : public Base::Living {
 public:
  explicit DialogueManager(ServiceLocator& services);

  // A dialogue waits until somebody shows it, which the home tab does.
  bool IsAnyDialogInQueue() const;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DialogueEnqueuedEvent;
  void ShowAwaitingDialog();

  // These show one at once, whether or not it was seen. Nothing happens when there is none.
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
