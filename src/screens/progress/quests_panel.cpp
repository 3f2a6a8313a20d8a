#include <algorithm>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "model/events/milestones.h"
#include "model/player/seen_badges.h"
#include "model/quests/quests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/button.h"
#include "screens/progress/quest_lists.h"
#include "ui/toolkit/analytics_screens_sender.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/buttons/text_button.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

struct QuestsPanelConfig {
  static constexpr auto Screen = PanelType::Quests;
  int32_t TabIndex = 0;
};

// The tab button of one list, with a badge for new quests and rewards to claim.
class QuestTabButton : public SceneObject {
 public:
  using Action = Base::Callback<void(int32_t index)>;

  void Setup(Action action) {
    _action = std::move(action);
    const BadgeActions* const actions = Services().BadgeActions();
    Model::CollectBadgeConfig badge;
    badge.Events = actions->QuestsEvents();
    badge.DoneDelegate = {
        this, [this] {
          Data::DataRoot& data = *Services().DataRoot();
          return data.PlayerQuests().IsAnyQuestReadyToClaim(_questType) ||
                 data.QuestMilestones().IsAnyQuestMilestoneReadyToClaim(_milestoneType);
        }};
    badge.ExclamationDelegate = {
        this, [this] { return Services().BadgeActions()->IsSomethingNewInQuests(_questType); }};
    _badge->Setup(badge);
  }
  void ChangeActive(bool isOpen) const {
    _button->SetLook(isOpen ? Platform::ButtonLook::OpenTab : Platform::ButtonLook::Tab);
  }
  void PlayEnterSound() const {
    if (_audio) _audio->Play();
  }
  void OnClick() {
    if (_action) _action(_tabNo);
  }
  Tables::QuestType QuestType() const { return _questType; }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_tabNo, _questType, _milestoneType, _badge));
    fields.SameObject(FIELDS(_button));
    fields.Optional(FIELDS(_audio));
    fields.Call("OnClick", &QuestTabButton::OnClick);
  }

 private:
  int32_t _tabNo = 0;
  Tables::QuestType _questType{};
  Tables::MilestoneType _milestoneType = Tables::MilestoneType::None;
  Platform::Handle<TextButton> _button;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<PlayAudio> _audio;

  // Set at run time, not by layouts.
  Action _action;
};

// The button of the quest pass, with a badge if there is something to claim.
class QuestPassButton : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_badge));
  }

 protected:
  void CustomStart() override {
    SceneObject::CustomStart();
    Model::CollectBadgeConfig badge;
    badge.Events = Services().BadgeActions()->QuestPassEvents();
    badge.DoneDelegate = {
        this, [] { return Services().BadgeActions()->IsSomethingToClaimInQuestPass(); }};
    _badge->Setup(badge);
  }

 private:
  Platform::Handle<CollectBadge> _badge;
};

// The lists of quests side by side, with a tab for each.
class QuestsPanel : public PanelOf<QuestsPanelConfig> {
 public:
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_tabs, _containers, _containersSnap));
  }

 protected:
  void CustomAwake() override {
    PanelOf::CustomAwake();
    _containersSnap->OnDragEndIndexEvent.Add(
        {this, [this](int index) { OnTabChanged(index, false, true); }});
  }
  void CustomOnDisable() override {
    _currentIndex = -1;
    PanelOf::CustomOnDisable();
  }

  void Setup(QuestsPanelConfig& config) override {
    for (const auto& tab : _tabs)
      tab->Setup([this](int32_t index) { OnTabChanged(index, false, true); });
    OpenTab(config.TabIndex);
  }
  void OpenTab(int32_t tabIndex) override {
    _setup.Stop();
    _setup = StartRoutine(OpenInitialTab(tabIndex));
  }

 private:
  // Selects the tab again after a frame, once the lists have been laid out.
  Platform::Routine OpenInitialTab(int32_t index) {
    index = std::clamp(index, 0, static_cast<int32_t>(_tabs.size()) - 1);
    OnTabChanged(index, true, false);
    co_await Platform::NextFrame();
    OnTabChanged(index, true, false);
  }

  void OnTabChanged(int32_t index, bool force, bool playSound) {
    const bool exists = index >= 0 && static_cast<size_t>(index) < _tabs.size() &&
                        static_cast<size_t>(index) < _containers.size();
    if (!exists || (!force && index == _currentIndex)) return;
    const bool isNew = std::exchange(_currentIndex, index) != index;
    for (size_t i = 0; i < _tabs.size(); ++i)
      _tabs[i]->ChangeActive(static_cast<int32_t>(i) == index);
    const QuestTabButton& tab = *_tabs[static_cast<size_t>(index)];
    if (isNew) {
      AnalyticsScreensSender::SendVisit(
          Base::Format("{0}_{1}", Base::EnumText(tab.QuestType()), index));
      if (playSound) tab.PlayEnterSound();
    }
    GenericQuestsContainer& list = *_containers[static_cast<size_t>(index)];
    _containersSnap->Snap(&list.Object(), force);
    list.MarkAsSeen();
  }

  std::vector<Platform::Handle<QuestTabButton>> _tabs;
  std::vector<Platform::Handle<GenericQuestsContainer>> _containers;
  Platform::Handle<ScrollRectSnap> _containersSnap;

  // Set at run time, not by layouts.
  int32_t _currentIndex = -1;
  Platform::RoutineHandle _setup;
};

const Platform::Registered<QuestTabButton, QuestPassButton, QuestsPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
