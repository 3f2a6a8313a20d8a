#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/quests/quests.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class DynamicProgressBar;
class GenericQuestsContainer;
class MultiSwitch;
class RewardEntryBehaviour;
class TextSetter;

// The card of a quest: the task, the progress, and a button that opens the right screen or claims
// the reward.
class GenericQuestSlotBehaviour : public BasicGridCollectionSlot<Model::QuestsScreenCardData> {
 public:
  enum class State : int32_t { None, InProgress, ToClaim, Collected };

  const ItemPointer& Quest() const { return Item(); }
  void OnClaimButtonClick();
  void OnGoButtonClick();
  // Returns the place where the flying points start.
  virtual Platform::RectTransform& AnimationRoot() const;
  void Describe(Platform::Fields& fields) override;

  // Replaces large numbers in the text with their short form.
  static std::string ShortenNumbers(const std::string& text);

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;
  void ShowProgress(int64_t progress, int64_t cap) const;

 private:
  State CurrentState() const;

  Platform::Handle<Platform::Label> _description;
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<TextSetter> _progressCounter;
  Platform::Handle<DynamicProgressBar> _progressBar;
};

// The card of a quest that gives items and heroes.
class QuestSlotBehaviour : public GenericQuestSlotBehaviour {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  std::vector<Platform::Handle<RewardEntryBehaviour>> _rewards;
};

// The card of a daily or weekly quest, which gives points for the track above the list. Only weekly
// quests have a progress bar. For daily quests, a banner appears after each step instead.
class PointsQuestSlotBehaviour : public GenericQuestSlotBehaviour {
 public:
  Platform::RectTransform& AnimationRoot() const override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<Platform::Label> _rewardAmount;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _pointsPicture;
  Platform::Handle<MultiSwitch> _hasProgressSwitch;
};

}  // namespace Brannick::Ui
