#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/static/tutorials.h"
#include "model/records/row_wrapper.h"
#include "model/tutorials/tutorial_steps.h"

namespace Brannick::Model {

// Two to four numbers, separated by points. 1.2 is lower than 1.2.0.
using ClientVersion = std::vector<int32_t>;

// One version of a tutorial. It must not be read before the player is logged in, because the object
// stores whether he has completed the tutorial.
class PlayerTutorial final : public RowWrapper<PlayerTutorial, Tables::StaticTutorialEntity> {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticTutorialEntity& row);

  uint16_t Id() const { return Data().Id(); }
  std::string Type() const { return Data().Name().value_or(""); }
  uint16_t Version() const { return Data().TutorialVersion(); }
  // The first version of the game that can play this tutorial. Returns nullopt if the table's text
  // is invalid.
  const std::optional<Model::ClientVersion>& ClientVersion() const { return _clientVersion; }

  bool Completed() const { return _completed; }
  void SetCompleted(bool completed) { _completed = completed; }
  int32_t SavedStep() const;
  std::optional<std::string> StartedOnClientVersion() const;

  // The script that decides when the tutorial starts.
  std::optional<std::string> StartMoment() const;
  // Sorted by number.
  std::vector<std::shared_ptr<PlayerTutorialStep>> Steps() const;

 private:
  std::optional<Model::ClientVersion> _clientVersion;
  bool _completed = false;
};

class TutorialsCache final : public Data::ArrayDataCache<Tables::StaticTutorials, PlayerTutorial,
                                                         &Tables::StaticTutorialEntity::Id> {
 public:
  using Tutorial = std::shared_ptr<PlayerTutorial>;

  explicit TutorialsCache(Data::DataRoot& dataRoot);

  // Returns the newest version of the tutorial that this version of the game can play. If there is
  // only one version, returns that in any case. Null if there is none.
  Tutorial GetTutorial(std::string_view tutorialName);
  std::vector<Tutorial> GetAllPerType();

 private:
  const ClientVersion _appVersion;
};

}  // namespace Brannick::Model
