#include "ui/toolkit/banners/quest_progress_notification_manager.h"

#include <algorithm>
#include <cmath>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/quests/quests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/toolkit/banners/banner_tweener.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BannerQuestSlotBehaviour, PlainQuestBanner,
                           QuestProgressNotificationManager>
    registered;
const Platform::DefaultClass<BannerQuestSlotBehaviour, PlainQuestBanner> plainBanner;

uint64_t IdOf(const Model::QuestsScreenCardData& quest) {
  return quest.Quest->Data().Id();
}

int Priority(Tables::QuestType type) {
  switch (type) {
    case Tables::QuestType::DailyQuest:
      return 30;
    case Tables::QuestType::WeeklyQuest:
      return 20;
    case Tables::QuestType::Quest:
      return 10;
    default:
      return 0;
  }
}

Tables::QuestType TypeOf(const Model::QuestsScreenCardData& quest) {
  return quest.QuestTemplate->Data().Type();
}

}  // namespace

void PlainQuestBanner::Setup(const Quest& quest, int32_t lastValue) {
  _quest = quest;
  _task->SetText(quest->Description());
  _typeSwitch->SetState(static_cast<int>(TypeOf(*quest)));
  _progressBar->SetupValue(ProgressFraction(lastValue, _quest->ProgressCap), {.IsAnimated = false});
  ShowCounter();
}

// The animation also runs while the game is paused.
void PlainQuestBanner::AnimateProgress(Base::Callback<void()> onFinished) {
  _progressBar->SetupValue(ProgressFraction(_quest->Progress, _quest->ProgressCap),
                           {.OnUpdate = {this, [this] { ShowCounter(); }},
                            .OnEnd = std::move(onFinished),
                            .Duration = _progressBarFillDuration,
                            .IndependentTimeScale = true});
}

// Shows the number that matches the current length of the bar.
void PlainQuestBanner::ShowCounter() const {
  const auto cap = static_cast<float>(_quest->ProgressCap);
  _progressCounter->SetText(
      {static_cast<int32_t>(std::nearbyint(_progressBar->CurrentValue() * cap)),
       _quest->ProgressCap});
}

void PlainQuestBanner::Describe(Platform::Fields& fields) {
  BannerQuestSlotBehaviour::Describe(fields);
  fields(FIELDS(_task, _progressCounter, _progressBar, _progressBarFillDuration, _typeSwitch));
}

void QuestProgressNotificationManager::CustomAwake() {
  SceneObject::CustomAwake();
  Data::DataRoot& data = *Services().DataRoot();
  if (data.GameSettings().QuestNotificationsEnabled() == 0) return SetEnabled(false);
  for (const Quest& quest : data.PlayerQuests().GetQuests())
    _questsToLastProgress.Set(IdOf(*quest), quest->Progress);
  FollowTables<Tables::PlayerQuestRef>(*this, &QuestProgressNotificationManager::OnDataUpdated,
                                       true);
}

void QuestProgressNotificationManager::OnDataUpdated() {
  for (const Quest& quest : Services().DataRoot()->PlayerQuests().GetQuests())
    Enqueue(quest);
  DisplayQuestProgressNotifications();
}

void QuestProgressNotificationManager::Enqueue(const Quest& quest) {
  const int32_t* const last = _questsToLastProgress.Find(IdOf(*quest));
  const int32_t before = last ? *last : 0;
  if (quest->Progress <= before) return;
  const auto* const waiting = _updatedQuests.Find(IdOf(*quest));
  _updatedQuests.Set(IdOf(*quest), {quest, waiting ? waiting->LastValue : before});
  _questsToLastProgress.Set(IdOf(*quest), quest->Progress);
}

void QuestProgressNotificationManager::SetActive(bool isActive) {
  const bool wasActive = std::exchange(_active, isActive);
  if (isActive && !wasActive && IsEnabled()) DisplayQuestProgressNotifications();
}

void QuestProgressNotificationManager::DisplayQuestProgressNotifications() {
  if (_isDisplayingNotifications || !_active) return;
  _isDisplayingNotifications = true;
  DisplayNextNotification();
}

QuestProgressNotificationManager::QuestNotificationData
QuestProgressNotificationManager::TakeNext() {
  const auto rank = [](const auto& entry) {
    const Model::QuestsScreenCardData& quest = *entry.second.Data;
    return std::pair(-Priority(TypeOf(quest)), quest.ProgressCap);
  };
  const auto& [id, next] = *std::ranges::min_element(_updatedQuests, {}, rank);
  QuestNotificationData taken = next;
  _updatedQuests.Remove(uint64_t{id});
  return taken;
}

// Only daily quests show a banner for each step. Other quests show one when they are complete.
bool QuestProgressNotificationManager::IsWorthABanner(const Model::QuestsScreenCardData& quest) {
  if (Services().PanelsManager()->PanelsOpenGuard().IsPanelTabLocked(PanelType::MainScreen,
                                                                     MainScreenType::Explore)) {
    return false;
  }
  return TypeOf(quest) == Tables::QuestType::DailyQuest || quest.Progress >= quest.ProgressCap;
}

void QuestProgressNotificationManager::DisplayNextNotification() {
  while (_active && !_updatedQuests.empty()) {
    const QuestNotificationData next = TakeNext();
    if (!IsWorthABanner(*next.Data)) continue;
    _banner->Setup(next.Data, next.LastValue);
    return _bannerTweener->ShowBanner({this, &QuestProgressNotificationManager::OnShown});
  }
  _isDisplayingNotifications = false;
}

void QuestProgressNotificationManager::OnShown() {
  _banner->AnimateProgress({this, &QuestProgressNotificationManager::OnCounted});
}

void QuestProgressNotificationManager::OnCounted() {
  _bannerTweener->HideBanner({this, &QuestProgressNotificationManager::DisplayNextNotification});
}

void QuestProgressNotificationManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_banner, _bannerTweener));
}

void SetQuestBannersActive(bool isActive) {
  auto* const panels = SceneObject::Services().PanelsManager();
  auto* const banners = panels ? panels->QuestProgressNotificationManager() : nullptr;
  if (banners) banners->SetActive(isActive);
}

}  // namespace Brannick::Ui
