#include "battle/setup/start/last_battle.h"

#include <stdexcept>

#include "base/json.h"
#include "data/root/snapshot.h"
#include "framework/services/storage/file_storage.h"

namespace Brannick::Setup {
namespace {

template <class Record>
Record Load(std::string_view file, const Ostrel::Vantic::FileStorage& files) {
  const auto text = files.LoadText(file);
  if (!text) throw std::runtime_error("There is no file " + std::string(file));
  return Base::FromJson<Record>(*text);
}

}  // namespace

void SaveBattle(const BattleInitialData& battle, const Data::DataRoot& dataRoot,
                Ostrel::Vantic::FileStorage& files) {
  Data::Serialize(dataRoot, files, battle.DataRootFile);
  files.SaveFile(LAST_BATTLE_INIT_FILE, Base::ToJson(battle));
}

BattleInitialData LoadBattle(Data::DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files) {
  const auto battle = Load<BattleInitialData>(LAST_BATTLE_INIT_FILE, files);
  Data::Deserialize(dataRoot, files, battle.DataRootFile);
  return battle;
}

Battle::BattleMovesDTO LoadMoves(const BattleInitialData& battle,
                                 const Ostrel::Vantic::FileStorage& files) {
  return Load<Battle::BattleMovesDTO>(battle.MovesFile, files);
}

BattleMovesSaveToFile::BattleMovesSaveToFile(
    Battle::BattleMovesRecorder& battleMovesRecorder,
    std::shared_ptr<Ostrel::Vantic::FileStorage> fileStorage, std::string_view saveFile)
    : _battleMovesRecorder(battleMovesRecorder),
      _fileStorage(std::move(fileStorage)),
      _saveFile(saveFile) {
  _fileStorage->SaveFile(_saveFile, std::string_view("{}"));
  battleMovesRecorder.OnMoveAction([this] { SaveToFile(); });
}

void BattleMovesSaveToFile::SaveToFile() {
  _fileStorage->SaveFile(_saveFile, Base::ToJson(_battleMovesRecorder.BattleMovesDTO()));
}

}  // namespace Brannick::Setup
