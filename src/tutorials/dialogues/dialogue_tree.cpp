/*
 * Walks through a dialogue and stores the characters chosen by answers. GoToNextEntry asks the
 * current entry for the next id, looks it up among the entries and makes it current. An answer
 * given through SelectChoice decides that id and may save a trigger to the local data, where Find
 * reads it back by name.
 */
#include "tutorials/dialogues/dialogue_tree.h"

#include "data/root/local_data_manager.h"

namespace Brannick {

void DialogueChoiceOverrideTrigger::Save(Data::LocalDataManager& localData) const {
  auto triggers = localData.DialogueTriggers().Get();
  // Changes a local copy, which is stored only by the Set call on the next line.
  triggers.Set(TriggerName, Data::DialogueTrigger{.Item1 = Chosen.Name, .Item2 = Chosen.FileId});
  localData.DialogueTriggers().Set(triggers);
}

std::optional<Character> DialogueChoiceOverrideTrigger::Find(Data::LocalDataManager& localData,
                                                             const std::string& triggerName) {
  if (triggerName.empty()) return std::nullopt;
  const auto triggers = localData.DialogueTriggers().Get();
  const Data::DialogueTrigger* const found = triggers.Find(triggerName);
  if (!found) return std::nullopt;
  return Character{.Name = found->Item1, .FileId = found->Item2};
}

std::optional<uint32_t> DialogueEntry::NextEntryId() const {
  // With answers, Next is ignored: if they lead to 7 and 9 and index 1 is selected, the result is
  // 9. No value means the end for a plain line but a missing answer for a question, so check
  // CanGoFurther first.
  if (Choices.empty()) return Next;
  return _selected ? std::optional(Choices[*_selected].NextId) : std::nullopt;
}

void DialogueEntry::SelectChoice(size_t index, Data::LocalDataManager& localData) {
  if (index >= Choices.size()) return;
  _selected = index;
  if (const auto& trigger = Choices[index].TriggerData) trigger->Save(localData);
}

void DialogueTree::AddEntry(DialogueEntry entry, bool asRoot) {
  const auto added = std::make_shared<DialogueEntry>(std::move(entry));
  // If the id is already taken, the dialogue starts with this entry, but a later jump to that id
  // finds the older one.
  if (asRoot) _root = _current = added;
  _entries.Add(added->Id, added);
}

bool DialogueTree::GoToNextEntry() {
  if (_isFinished || !_current || !_current->CanGoFurther()) return false;
  const std::optional<uint32_t> next = _current->NextEntryId();
  // Only a line without answers can end the dialogue, since a selected answer gives an id, even if
  // it is 0. The current line stays, so callers must ask IsFinished.
  if (!next) {
    _isFinished = true;
    return true;
  }
  const std::shared_ptr<DialogueEntry>* const found = _entries.Find(*next);
  if (!found) return false;
  _current = *found;
  // A dialogue may lead back to a question, which is then asked again.
  _current->ForgetChoice();
  return true;
}

void DialogueTree::Reset() {
  _current = _root;
  _isFinished = false;
  // Clearing the root is enough, because GoToNextEntry clears each other entry when it is reached.
  if (_root) _root->ForgetChoice();
}

std::vector<uint64_t> DialogueTree::GetAllAssetsIds() const {
  std::vector<uint64_t> ids;
  for (const auto& [id, entry] : _entries) {
    // Files aren't deduplicated: a character with three lines adds his file three times.
    if (entry->Character && entry->Character->HasImage()) ids.push_back(entry->Character->FileId);
    for (const DialogueChoice& choice : entry->Choices)
      if (choice.ImageId != 0) ids.push_back(choice.ImageId);
  }
  return ids;
}

}  // namespace Brannick
