/*
 * Queues the story dialogue for the player's campaign level and opens it when asked. A change of
 * the player's state leads to CheckForDialogue, which stores only the stage number and announces
 * it. ShowAwaitingDialog later takes that number out of the queue, opens the panel and adds the
 * dialogue's name to the local list that WasSeen searches. Both ShowDialogue functions open the
 * panel directly and touch neither the queue nor that list.
 */
#include "tutorials/dialogues/dialogue_manager.h"

#include <algorithm>

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/static/game_settings.h"
#include "model/player/current_player.h"

namespace Brannick {

DialogueManager::DialogueManager(ServiceLocator& services)
    : _services(services), _provider(*services.DataRoot()) {
  services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { CheckForDialogue(); }});
}

void DialogueManager::CheckForDialogue() {
  // Needs both services, so it is tried again at later checks until they exist. The flag keeps it
  // to one preload.
  if (!_hasPreloaded && _services.PanelsManager() && _services.AssetsLoader()) {
    _hasPreloaded = true;
    _provider.PreloadAssets(*_services.AssetsLoader());
  }
  const auto& player = _services.DataRoot()->CurrentPlayer();
  const uint16_t stage = player.GetLevelNo(Tables::LevelType::Campaign);
  const auto tree = _provider.GetDialogueAtStage(stage);
  if (!tree || WasSeen(*tree)) return;
  // A newer unseen dialogue replaces the queued one, but a stage without one leaves it alone: with
  // 5 queued, reaching a stage 6 that has no dialogue keeps 5.
  _queuedStage = stage;
  DialogueEnqueuedEvent.Invoke({});
}

bool DialogueManager::WasSeen(const DialogueTree& tree) const {
  const auto seen = _services.LocalData()->SeenDialogues().Get();
  return std::ranges::find(seen, tree.Name()) != seen.end();
}

bool DialogueManager::IsAnyDialogInQueue() const {
  // The setting is read here and not when queueing, so a queued stage survives while the feature
  // is off.
  return _queuedStage && _services.DataRoot()->GameSettings().FeatureDialogue() != 0;
}

void DialogueManager::ShowAwaitingDialog() {
  // Must come before the exchange below, which empties the queue; otherwise the stage would be
  // lost while there is no panels manager.
  if (!IsAnyDialogInQueue() || !_services.PanelsManager()) return;
  // Creates the dialogue only now, because its texts may have arrived after the player's data.
  const auto tree = _provider.GetDialogueAtStage(*std::exchange(_queuedStage, std::nullopt));
  if (!tree) return;
  _services.PanelsManager()->Open(DialoguePanelConfig{.DialogueTree = tree});
  // Marked as soon as the panel opens, so a dialogue that the player skips counts as seen too.
  auto seen = _services.LocalData()->SeenDialogues().Get();
  seen.push_back(tree->Name());
  _services.LocalData()->SeenDialogues().Set(seen);
}

void DialogueManager::ShowDialogue(std::shared_ptr<DialogueTree> dialogueTree) {
  if (!dialogueTree || !_services.PanelsManager()) return;
  _services.PanelsManager()->Open(DialoguePanelConfig{.DialogueTree = std::move(dialogueTree)});
}

void DialogueManager::ShowDialogue(uint16_t id, bool animate,
                                   Base::Callback<void()> onDialogueFinished,
                                   bool showScreenAnimationOnFinished) {
  const auto tree = _provider.GetDialogueById(id);
  // In this case onDialogueFinished isn't called.
  if (!tree || !_services.PanelsManager()) return;
  _services.PanelsManager()->Open(
      DialoguePanelConfig{.DialogueTree = tree,
                          .ShowTransitionAnimation = animate,
                          .OnDialogueFinishedCallback = std::move(onDialogueFinished),
                          .ShowScreenAnimationOnFinished = showScreenAnimationOnFinished});
}

}  // namespace Brannick
