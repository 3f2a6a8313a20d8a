#include "tutorials/dialogues/server_dialogue_provider.h"

#include "base/format.h"
#include "data/root/data_root.h"
#include "framework/services/assets/assets_loader.h"
#include "model/heroes/hero_template.h"
#include "model/levels/chapters.h"
#include "model/levels/dialogues.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

using Line = Tables::StaticDialogueLineEntity;

// Getters for the table columns that describe one answer to a line of dialogue.
struct AnswerColumns {
  std::optional<std::string> (Line::*Text)() const;
  uint32_t (Line::*TranslatedText)() const;
  uint64_t (Line::*Next)() const;
  uint64_t (Line::*Image)() const;
  std::optional<std::string> (Line::*Trigger)() const;
  std::optional<std::string> (Line::*CharacterName)() const;
  uint32_t (Line::*TranslatedCharacterName)() const;
  uint64_t (Line::*CharacterFile)() const;
};
#define ANSWER(n)                                                                                \
  AnswerColumns {                                                                                \
    &Line::Choice##n##Text, &Line::TranslatedChoice##n##Text, &Line::Choice##n##Next,            \
        &Line::Choice##n##Image, &Line::Choice##n##Trigger,                                      \
        &Line::Choice##n##OverrideCharacterName,                                                 \
        &Line::TranslatedChoice##n##OverrideCharacterName, &Line::Choice##n##OverrideCharacterId \
  }
constexpr AnswerColumns kAnswers[] = {ANSWER(1), ANSWER(2), ANSWER(3), ANSWER(4)};
#undef ANSWER

std::optional<Character> GetCharacter(Data::DataRoot& dataRoot, const Line& line) {
  if (line.HeroId() != 0) {
    const auto hero = dataRoot.HeroesTemplates().Find(static_cast<uint16_t>(line.HeroId()));
    if (hero) return Character{.Name = hero->Name(), .FileId = hero->Data().BodyFile()};
  }
  if (line.CharacterName().value_or("").empty()) return std::nullopt;
  return Character{
      .Name = Model::TranslatedText(dataRoot, line.TranslatedCharacterName(), line.CharacterName()),
      .FileId = line.CharacterFile()};
}

std::vector<DialogueChoice> ConstructChoices(const Data::DataRoot& dataRoot, const Line& line) {
  std::vector<DialogueChoice> choices;
  for (const AnswerColumns& answer : kAnswers) {
    DialogueChoice choice{.Text = Model::TranslatedText(dataRoot, (line.*answer.TranslatedText)(),
                                                        (line.*answer.Text)()),
                          .NextId = static_cast<uint32_t>((line.*answer.Next)()),
                          .ImageId = (line.*answer.Image)()};
    if (choice.Text.empty()) continue;
    DialogueChoiceOverrideTrigger trigger{
        .TriggerName = (line.*answer.Trigger)().value_or(""),
        .Chosen = {.Name = Model::TranslatedText(dataRoot, (line.*answer.TranslatedCharacterName)(),
                                                 (line.*answer.CharacterName)()),
                   .FileId = (line.*answer.CharacterFile)()}};
    if (!trigger.TriggerName.empty() && !trigger.Chosen.Name.empty() && trigger.Chosen.HasImage()) {
      choice.TriggerData = std::move(trigger);
    }
    choices.push_back(std::move(choice));
  }
  return choices;
}

DialogueEntry ConstructEntry(Data::DataRoot& dataRoot, const Line& line) {
  DialogueEntry entry;
  entry.Id = line.Id();
  entry.Text = Model::TranslatedText(dataRoot, line.TranslatedText(), line.Text());
  entry.Character = GetCharacter(dataRoot, line);
  entry.OverrideTrigger = line.OverrideTriggerCharacter().value_or("");
  entry.TextVO = line.TextVO();
  // If the first answer has no text, it isn't an answer: it only says which line follows.
  const bool isPlain = line.TranslatedChoice1Text() == 0 &&
                       line.Choice1Text().value_or("").empty() && line.Choice1Next() != 0;
  if (isPlain) {
    entry.Next = static_cast<uint32_t>(line.Choice1Next());
  } else {
    entry.Choices = ConstructChoices(dataRoot, line);
  }
  return entry;
}

}  // namespace

ServerDialogueProvider::Tree ServerDialogueProvider::GetDialogueAtStage(uint16_t stageNo) const {
  return ConstructDialogueTree(_dataRoot.DialoguesCache().GetDialogueAtStage(stageNo).get(),
                               stageNo);
}

ServerDialogueProvider::Tree ServerDialogueProvider::GetDialogueById(uint16_t id) const {
  const auto dialogue = _dataRoot.DialoguesCache().Find(id);
  return dialogue ? ConstructDialogueTree(dialogue.get(), dialogue->Data().StageNo()) : nullptr;
}

void ServerDialogueProvider::PreloadAssets(
    Ostrel::Vantic::Assets::AssetsLoader& assetsLoader) const {
  const uint16_t reached = _dataRoot.CurrentPlayer().GetLevelNo(Tables::LevelType::Campaign);
  const auto dialogues = _dataRoot.StaticDialogues();
  for (const Tables::StaticDialogueEntity& row : dialogues.Collection()) {
    const Tree tree = row.StageNo() >= reached ? GetDialogueById(row.Id()) : nullptr;
    if (!tree) continue;
    for (const uint64_t fileId : tree->GetAllAssetsIds())
      assetsLoader.PreDownload(fileId);
  }
}

ServerDialogueProvider::Tree ServerDialogueProvider::ConstructDialogueTree(
    const Model::Dialogue* dialogue, uint16_t stageNo) const {
  auto chapter = _dataRoot.ChaptersCache().Find(stageNo);
  if (!dialogue) {
    if (!chapter) return nullptr;
    return std::make_shared<DialogueTree>(Base::Format("Chapter at stage {0}", stageNo), 0,
                                          std::move(chapter));
  }
  const Tables::StaticDialogueEntity& row = dialogue->Data();
  auto tree =
      std::make_shared<DialogueTree>(row.Name().value_or(""), row.MusicFile(), std::move(chapter));
  for (const Line& line : row.Lines())
    tree->AddEntry(ConstructEntry(_dataRoot, line), line.Id() == row.LineStart());
  if (tree->HasRoot()) return tree;
  GLog::Error(Base::Format("Aborting dialogue id: {0}, can't find proper root: {1}", row.Id(),
                           row.LineStart()));
  return nullptr;
}

}  // namespace Brannick
