#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/ordered_map.h"

namespace Brannick {

namespace Data {
class LocalDataManager;
}
namespace Model {
class Chapter;
}

enum class DialogueEntryType : int32_t { Normal, Choice };

// Who speaks.
struct Character {
  std::string Name;
  uint64_t FileId = 0;  // of his figure

  bool HasImage() const { return FileId != 0; }
  bool operator==(const Character&) const = default;
};

// Lets the player's answer choose who speaks later, also in other dialogues: whoever names the
// trigger is replaced by the character.
struct DialogueChoiceOverrideTrigger {
  std::string TriggerName;
  Character Chosen;

  void Save(Data::LocalDataManager& localData) const;
  // Nothing when no answer has set off the trigger yet.
  static std::optional<Character> Find(Data::LocalDataManager& localData,
                                       const std::string& triggerName);
};

struct DialogueChoice {
  std::string Text;
  uint32_t NextId = 0;
  uint64_t ImageId = 0;
  std::optional<DialogueChoiceOverrideTrigger> TriggerData;
};

// What is said at once. A line with answers waits for one of them.
class DialogueEntry {
 public:
  uint32_t Id = 0;
  std::string Text;
  std::optional<Brannick::Character> Character;  // none for the narrator
  std::vector<DialogueChoice> Choices;
  std::optional<uint32_t> Next;  // for a line without answers; none ends the dialogue
  std::string OverrideTrigger;
  uint64_t TextVO = 0;  // the file of its voice

  DialogueEntryType Type() const {
    return Choices.empty() ? DialogueEntryType::Normal : DialogueEntryType::Choice;
  }
  std::optional<uint32_t> NextEntryId() const;
  bool CanGoFurther() const { return Choices.empty() || _selected; }
  // Ignored when there is no such answer.
  void SelectChoice(size_t index, Data::LocalDataManager& localData);
  void ForgetChoice() { _selected.reset(); }

 private:
  std::optional<size_t> _selected;
};

// One dialogue, and how far it has come.
class DialogueTree {
 public:
  explicit DialogueTree(std::string name, uint64_t musicFile = 0,
                        std::shared_ptr<Model::Chapter> chapter = nullptr)
      : _name(std::move(name)), _musicFile(musicFile), _chapter(std::move(chapter)) {}

  // Seen dialogues are remembered by it.
  const std::string& Name() const { return _name; }
  uint64_t MusicFile() const { return _musicFile; }
  // Its title is shown first; may be null.
  const std::shared_ptr<Model::Chapter>& Chapter() const { return _chapter; }

  // Of two lines with the same id the first one stays, but either can be the root.
  void AddEntry(DialogueEntry entry, bool asRoot);
  bool HasRoot() const { return _root != nullptr; }
  size_t Count() const { return _entries.size(); }

  // Null without lines.
  const std::shared_ptr<DialogueEntry>& Current() const { return _current; }
  bool IsFinished() const { return _isFinished; }
  // False when it stays where it is: a question waits, or leads to a line that doesn't exist.
  bool GoToNextEntry();
  // Back to the beginning, with no question answered.
  void Reset();

  // The figures and pictures that it shows.
  std::vector<uint64_t> GetAllAssetsIds() const;

 private:
  const std::string _name;
  const uint64_t _musicFile;
  const std::shared_ptr<Model::Chapter> _chapter;
  Base::OrderedMap<uint32_t, std::shared_ptr<DialogueEntry>> _entries;
  std::shared_ptr<DialogueEntry> _root;
  std::shared_ptr<DialogueEntry> _current;
  bool _isFinished = false;
};

}  // namespace Brannick
