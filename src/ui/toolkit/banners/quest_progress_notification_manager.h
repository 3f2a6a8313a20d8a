#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/scene_object.h"
#include "base/ordered_map.h"
#include "platform/scene/handle.h"

namespace Brannick::Data {
class DataUpdatedEventArgs;
}
namespace Brannick::Model {
struct QuestsScreenCardData;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class BannerTweener;
class DynamicProgressBar;
class MultiSwitch;
class TextSetter;

// Shows the progress of a quest, which moves from an earlier value to the current one.
class BannerQuestSlotBehaviour : public SceneObject {
 public:
  using Quest = std::shared_ptr<Model::QuestsScreenCardData>;

  virtual void Setup(const Quest& quest, int32_t lastValue) = 0;
  virtual void AnimateProgress(Base::Callback<void()> onFinished) = 0;
};

// A banner with the type of the quest, a counter and a bar.
class PlainQuestBanner : public BannerQuestSlotBehaviour {
 public:
  void Setup(const Quest& quest, int32_t lastValue) override;
  void AnimateProgress(Base::Callback<void()> onFinished) override;
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowCounter() const;

  Platform::Handle<Platform::Label> _task;
  Platform::Handle<MultiSwitch> _typeSwitch;
  Platform::Handle<TextSetter> _progressCounter;
  Platform::Handle<DynamicProgressBar> _progressBar;
  float _progressBarFillDuration = 1;

  // Set at run time, not by layouts.
  Quest _quest;
};

// Shows banners for progress in quests, one after the other, the most urgent first. Screens switch
// them off during their own animations.
class QuestProgressNotificationManager : public SceneObject {
 public:
  void SetActive(bool isActive);
  void DisplayQuestProgressNotifications();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  using Quest = BannerQuestSlotBehaviour::Quest;
  struct QuestNotificationData {
    Quest Data;
    int32_t LastValue = 0;
  };

  void OnDataUpdated();
  void Enqueue(const Quest& quest);
  QuestNotificationData TakeNext();
  static bool IsWorthABanner(const Model::QuestsScreenCardData& quest);
  void DisplayNextNotification();
  void OnShown();
  void OnCounted();

  Platform::Handle<BannerQuestSlotBehaviour> _banner;
  Platform::Handle<BannerTweener> _bannerTweener;

  // Set at run time, not by layouts. The keys are the ids of quests.
  Base::OrderedMap<uint64_t, int32_t> _questsToLastProgress;
  Base::OrderedMap<uint64_t, QuestNotificationData> _updatedQuests;
  bool _active = true;
  bool _isDisplayingNotifications = false;
};

// Switches the quest banners on or off. They are off while something else is celebrated. Does
// nothing if there is no main scene.
void SetQuestBannersActive(bool isActive);

}  // namespace Brannick::Ui
