#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class Level;
}
namespace Platform {
class RectTransform;
class ScrollView;
}  // namespace Platform

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;

// A floor of the tower or a stage of an expedition, with its status for the player.
struct LevelCard {
  enum class Status : int32_t { Completed, Current, Locked, ComingSoon };

  LevelCard(std::shared_ptr<Model::Level> level, uint16_t current);

  std::shared_ptr<Model::Level> Level;  // null if the game doesn't have the level yet
  uint16_t StageNumber = 0;
  Status ClearedStatus = Status::Locked;

 protected:
  LevelCard(uint16_t stageNumber, Status status)
      : StageNumber(stageNumber), ClearedStatus(status) {}
};

// A level that the game doesn't have yet.
struct ComingSoonDummyLevelCard : LevelCard {
  explicit ComingSoonDummyLevelCard(uint16_t stageNumber)
      : LevelCard(stageNumber, Status::ComingSoon) {}
};

class LevelCardBehaviour : public SceneObject {
 public:
  // Also called when a card is reused for another level.
  virtual void Setup(const LevelCard& card);
  // Starts the battle if this is the player's current level.
  virtual void StartLevel();
  void Describe(Platform::Fields& fields) override;

 protected:
  bool Is(LevelCard::Status status) const { return _data && _data->ClearedStatus == status; }
  const LevelCard& Data() const { return *_data; }

 private:
  Platform::Handle<TextSetter> _levelNo;
  Platform::Handle<MultiSwitch> _stateSwitch;

  // Set at run time, not by layouts.
  std::optional<LevelCard> _data;
};

// A vertical list of levels. The current one has a larger card.
class LevelCardSlotGridCollection : public SceneObject {
 public:
  void Setup(const std::vector<LevelCard>& cards);
  // Moves the current level to the middle, or scrolls to the top if there is none.
  void ScrollToCurrent() const;
  void Describe(Platform::Fields& fields) override;

 private:
  LevelCardBehaviour& CardAt(size_t index);

  Platform::Handle<Platform::ScrollView> _view;
  Platform::Handle<Platform::RectTransform> _content;
  Platform::Handle<LevelCardBehaviour> _card;
  Platform::Handle<LevelCardBehaviour> _currentCard;
  float _gap = 16;

  // Set at run time, not by layouts.
  std::vector<Platform::Handle<LevelCardBehaviour>> _spawned;
  float _middleOfCurrent = 0;  // distance from the top of the list
};

}  // namespace Brannick::Ui
