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

// Creates dialogues from the server's data. Each call creates a new one, without old answers.
class ServerDialogueProvider {
 public:
  using Tree = std::shared_ptr<DialogueTree>;

  explicit ServerDialogueProvider(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // This function and the next one return null if there is no dialogue. For a stage that begins a
  // chapter, there is at least the chapter's title.
  Tree GetDialogueAtStage(uint16_t stageNo) const;
  Tree GetDialogueById(uint16_t id) const;
  // Loads the pictures of all dialogues that the player hasn't passed yet.
  void PreloadAssets(Ostrel::Vantic::Assets::AssetsLoader& assetsLoader) const;

 private:
  Tree ConstructDialogueTree(const Model::Dialogue* dialogue, uint16_t stageNo) const;

  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick
