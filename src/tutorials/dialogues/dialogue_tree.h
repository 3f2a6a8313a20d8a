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

// A speaker of a dialogue.
struct Character {
  std::string Name;
  uint64_t FileId = 0;  // the file of his figure

  bool HasImage() const { return FileId != 0; }
  bool operator==(const Character&) const = default;
};

// A character that the player chooses by an answer. From then on, he speaks all lines that name
// this trigger, even in other dialogues.
struct DialogueChoiceOverrideTrigger {
  std::string TriggerName;
  Character Chosen;

  void Save(Data::LocalDataManager& localData) const;
  // Returns no value if no answer has set the trigger yet.
  static std::optional<Character> Find(Data::LocalDataManager& localData,
                                       const std::string& triggerName);
};

struct DialogueChoice {
  std::string Text;
  uint32_t NextId = 0;
  uint64_t ImageId = 0;
  std::optional<DialogueChoiceOverrideTrigger> TriggerData;
};

// A line of a dialogue. If it has answers, it waits for one of them.
class DialogueEntry {
 public:
  uint32_t Id = 0;
  std::string Text;
  std::optional<Brannick::Character> Character;  // no value for the narrator
  std::vector<DialogueChoice> Choices;
  std::optional<uint32_t> Next;  // the next line if there are no answers; no value at the end
  std::string OverrideTrigger;
  uint64_t TextVO = 0;  // the file with the spoken text, or 0

  DialogueEntryType Type() const {
    return Choices.empty() ? DialogueEntryType::Normal : DialogueEntryType::Choice;
  }
  std::optional<uint32_t> NextEntryId() const;
  bool CanGoFurther() const { return Choices.empty() || _selected; }
  // Does nothing if there is no such answer.
  void SelectChoice(size_t index, Data::LocalDataManager& localData);
  void ForgetChoice() { _selected.reset(); }

 private:
  std::optional<size_t> _selected;
};

// A dialogue and its current line.
class DialogueTree {
 public:
  explicit DialogueTree(std::string name, uint64_t musicFile = 0,
                        std::shared_ptr<Model::Chapter> chapter = nullptr)
      : _name(std::move(name)), _musicFile(musicFile), _chapter(std::move(chapter)) {}

  // Seen dialogues are remembered by their names.
  const std::string& Name() const { return _name; }
  uint64_t MusicFile() const { return _musicFile; }
  // The chapter whose title is shown before the dialogue. May be null.
  const std::shared_ptr<Model::Chapter>& Chapter() const { return _chapter; }

  // If there already is a line with the same id, the new line isn't added. The dialogue still
  // begins with the new line if `asRoot` is true.
  void AddEntry(DialogueEntry entry, bool asRoot);
  bool HasRoot() const { return _root != nullptr; }
  size_t Count() const { return _entries.size(); }

  // Null without a root.
  const std::shared_ptr<DialogueEntry>& Current() const { return _current; }
  bool IsFinished() const { return _isFinished; }
  // Returns false if the line stays the same: a question still waits, or the next line doesn't
  // exist.
  bool GoToNextEntry();
  // Goes back to the beginning, where no question is answered yet.
  void Reset();

  // Returns the files of all figures and pictures in the dialogue.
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
