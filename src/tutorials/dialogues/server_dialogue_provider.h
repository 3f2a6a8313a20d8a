#pragma once

#include <cstdint>
#include <memory>

#include "tutorials/dialogues/dialogue_tree.h"

namespace Ostrel::Vantic::Assets {
class AssetsLoader;
}

namespace Brannick {

namespace Data {
class DataRoot;
}
namespace Model {
class Dialogue;
}

// Makes dialogues of what the server has sent, anew each time, so that none has old answers.
class ServerDialogueProvider {
 public:
  using Tree = std::shared_ptr<DialogueTree>;

  explicit ServerDialogueProvider(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // Both null when there is none. A stage that begins a chapter has at least its title.
  Tree GetDialogueAtStage(uint16_t stageNo) const;
  Tree GetDialogueById(uint16_t id) const;
  // Of the dialogues that the player has yet to reach.
  void PreloadAssets(Ostrel::Vantic::Assets::AssetsLoader& assetsLoader) const;

 private:
  Tree ConstructDialogueTree(const Model::Dialogue* dialogue, uint16_t stageNo) const;

  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick
