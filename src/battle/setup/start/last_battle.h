#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/record.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/setup/forward.h"
#include "data/tables/static/levels.h"

namespace Ostrel::Vantic {
class FileStorage;
}
namespace Brannick::Data {
class DataRoot;
}

// The last battle, stored in files from which developers can play it again without the server.
namespace Brannick::Setup {

inline constexpr std::string_view LAST_BATTLE_INIT_FILE = "battle/last_battle_init";
inline constexpr std::string_view LAST_BATTLE_MOVES_FILE = "battle/last_battle_moves";
inline constexpr std::string_view DATA_ROOT_FILE = "last_battle_data_root";

// If a setting with this name exists, the next battle replays stored moves. The value is the name
// of their file.
inline constexpr std::string_view REPLAY_MOVES_KEY = "REPLAY_MOVES";

struct BattleInitialData {
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  std::string DataRootFile = std::string(DATA_ROOT_FILE);
  std::string MovesFile = std::string(LAST_BATTLE_MOVES_FILE);
  RECORD(LevelType, LevelNo, DataRootFile, MovesFile);
};

void SaveBattle(const BattleInitialData& battle, const Data::DataRoot& dataRoot,
                Ostrel::Vantic::FileStorage& files);
// `dataRoot` must be new, and gets the battle's tables. Throws if no battle is stored or if it
// can't be read.
BattleInitialData LoadBattle(Data::DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files);
Battle::BattleMovesDTO LoadMoves(const BattleInitialData& battle,
                                 const Ostrel::Vantic::FileStorage& files);

// Writes the moves of a battle to a file after each move.
class BattleMovesSaveToFile {
 public:
  BattleMovesSaveToFile(Battle::BattleMovesRecorder& battleMovesRecorder,
                        std::shared_ptr<Ostrel::Vantic::FileStorage> fileStorage,
                        std::string_view saveFile);
  BattleMovesSaveToFile(const BattleMovesSaveToFile&) = delete;

  void SaveToFile();

 private:
  const Battle::BattleMovesRecorder& _battleMovesRecorder;
  const std::shared_ptr<Ostrel::Vantic::FileStorage> _fileStorage;
  const std::string _saveFile;
};

}  // namespace Brannick::Setup
