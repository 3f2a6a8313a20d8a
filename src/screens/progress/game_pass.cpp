#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/social_and_shop.h"
#include "model/actions/milestone_actions.h"
#include "model/actions/offer_actions.h"
#include "model/events/milestones.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player_services.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/progress/game_pass_details.h"
#include "screens/progress/two_part_progress_bar.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Milestone = std::shared_ptr<Model::QuestMilestone>;
using Model::MilestonePairSlot;
using State = Model::QuestMilestone::QuestMilestoneState;
using Pair = std::shared_ptr<MilestonePairSlot>;
using Pairs = std::vector<Pair>;

class GamePassMilestones;

// One half of a row: the rewards of a milestone, and whether they can be claimed.
class MilestoneRewardBehaviour : public SceneObject {
 public:
  // `premiumMilestone` only serves to show the rewards that the player misses without the pass. It
  // may be null.
  void Setup(Milestone milestone, Milestone premiumMilestone, bool forceLocked) {
    _milestone = std::move(milestone);
    _premiumMilestone = std::move(premiumMilestone);
    _forceLocked = forceLocked;
    const State state = _milestone->GetState();
    _state = forceLocked ? State::Locked : state;
    _stateSwitch->SetState(static_cast<int>(_state));
    _forceLockedStateSwitch->SetState(forceLocked ? (state == State::Locked ? 1 : 2) : 0);
    const auto rewards = _milestone->Rewards();
    if (rewards.empty()) {
      GLog::Warning("Could not setup milestone rewards, non were specified in static data", this);
    }
    ShowAllOnCards(rewards, _rewards);
  }
  bool IsReadyToClaim() const { return _state == State::Available; }
  void OnButtonClicked();

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_rewards, _stateSwitch, _forceLockedStateSwitch));
    fields.Press("OnButtonClicked", &MilestoneRewardBehaviour::OnButtonClicked);
  }

 private:
  std::vector<Platform::Handle<RewardEntryBehaviour>> _rewards;
  Platform::Handle<MultiSwitch> _stateSwitch;
  // What the player lacks for a reward of the pass: 1 the pass and points, 2 only the pass. 0 if he
  // has the pass, or if the reward is free.
  Platform::Handle<MultiSwitch> _forceLockedStateSwitch;

  // Set at run time, not by layouts.
  Milestone _milestone;
  Milestone _premiumMilestone;
  bool _forceLocked = false;
  State _state = State::Locked;
};

// A row of the track: the free rewards, the required points, and the premium rewards of the pass.
class MilestonePairBehaviour : public BasicGridCollectionSlot<MilestonePairSlot> {
 public:
  void ClaimPairMilestones() {
    Services().CurrentPlayer()->PlayerMilestoneActions().CollectMilestonePair(*Item());
  }
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_freeReward, _premiumReward, _milestoneReachedSwitch, _pointsOverflowBar,
                  _thresholdText, _tierText, _hasAnythingToClaimSwitch, _previousBar,
                  _firstProgressBar));
    fields.Press("ClaimPairMilestones", &MilestonePairBehaviour::ClaimPairMilestones);
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& row) override {
    if (!row->FreeMilestone && !row->PremiumMilestone) {
      return GLog::Warning(
          "Could not setup MilestonePairBehaviour, either free or premium milestone must not be "
          "null",
          this);
    }
    const int64_t points = row->GetPointsCollected(*Services().DataRoot());
    _thresholdText->SetText(std::to_string(row->Threshold()));
    _tierText->SetText(std::to_string(row->Tier()));
    _milestoneReachedSwitch->SetState(points >= row->Threshold());
    _freeReward->Object().SetActive(row->FreeMilestone != nullptr);
    if (row->FreeMilestone) {
      const bool isMissingPass = row->PremiumMilestone && !row->IsPassActive;
      _freeReward->Setup(row->FreeMilestone, isMissingPass ? row->PremiumMilestone : nullptr,
                         false);
    }
    _premiumReward->Object().SetActive(row->PremiumMilestone != nullptr);
    if (row->PremiumMilestone) {
      _premiumReward->Setup(row->PremiumMilestone, nullptr, !row->IsPassActive);
    }
    // The progress bar between two rows consists of two halves. The earlier row draws the first
    // half, and the later row draws the second half.
    _pointsOverflowBar->Object().SetActive(row->HasNextThreshold());
    _pointsOverflowBar->SetValue(2 *
                                 ProgressFraction(points, row->NextThreshold, row->Threshold()));
    _previousBar->Object().SetActive(!row->IsFirst);
    _previousBar->SetValue(2 * row->FirstProgressBarValue - 1);
    _firstProgressBar->Object().SetActive(row->IsFirst);
    _firstProgressBar->SetValue(row->FirstProgressBarValue);
    _hasAnythingToClaimSwitch->SetState(row->IsAnyRewardToClaim());
  }

 private:
  Platform::Handle<MilestoneRewardBehaviour> _freeReward;
  Platform::Handle<MilestoneRewardBehaviour> _premiumReward;
  Platform::Handle<MultiSwitch> _milestoneReachedSwitch;
  Platform::Handle<BasicProgressBar> _pointsOverflowBar;
  Platform::Handle<Platform::Label> _thresholdText;
  Platform::Handle<Platform::Label> _tierText;
  Platform::Handle<MultiSwitch> _hasAnythingToClaimSwitch;
  Platform::Handle<BasicProgressBar> _previousBar;
  Platform::Handle<TwoPartProgressBar> _firstProgressBar;
};
using MilestonePairSlotGridCollection = CollectionOf<MilestonePairBehaviour>;

// A highlighted row that stays visible outside the list. To show another row, it slides out and
// back in.
class GamePassHighlightedMilestone : public SceneObject {
 public:
  enum class Mode : int32_t { CurrentPremiumSpecialOffer, CurrentPair };
  friend constexpr auto EnumNames(Mode) {
    using enum Mode;
    return std::to_array<Base::EnumEntry>(
        {{CurrentPremiumSpecialOffer, "CurrentPremiumSpecialOffer"}, {CurrentPair, "CurrentPair"}});
  }

  // Keeps the current row if it still qualifies, otherwise chooses another one. Doesn't animate.
  void Setup(const Pairs& milestones) {
    _milestones = milestones;
    const auto same = std::ranges::find(_milestones, _next ? _next->Threshold() : -1,
                                        &MilestonePairSlot::Threshold);
    Stop();
    SetMilestone(SelectPair(same == _milestones.end() ? nullptr : *same));
  }
  void ShowAtOnce(const Pair& milestone) {
    Stop();
    SetMilestone(SelectPair(milestone));
  }
  void OverrideMilestone(const Pair& milestone) {
    const Pair next = SelectPair(milestone);
    if (next == std::exchange(_next, next)) return;
    _move = Platform::Tweens::AnchoredPosition(Panel(), _hiddenPosition, _animationDuration);
    _move
        .OnComplete({this,
                     [this] {
                       SetMilestone(_next);
                       _move = Platform::Tweens::AnchoredPosition(Panel(), *_shownPosition,
                                                                  _animationDuration);
                       _move.Play();
                     }})
        .Play();
  }

  const Pair& Shown() const { return _next; }
  bool IsSpecial(const Pair& pair) const {
    return pair->PremiumMilestone && pair->PremiumMilestone->Data().IsSpecialReward() &&
           !pair->PremiumMilestone->IsCollected();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_displayedPair, _isActiveSwitch, _mode, _hiddenPosition, _animationDuration));
  }

 protected:
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    SetMilestone(_next);
  }
  void CustomOnDisable() override {
    SceneObject::CustomOnDisable();
    Stop();
  }

 private:
  Platform::RectTransform& Panel() const { return *Transform().AsRectangle(); }
  void Stop() {
    _move.Kill();
    if (!_shownPosition) _shownPosition = Panel().AnchoredPosition();
    Panel().SetAnchoredPosition(*_shownPosition);
  }

  Pair SelectPair(const Pair& wanted) const {
    const bool isCurrentPair = _mode == Mode::CurrentPair;
    const auto fits = [&](const Pair& pair) {
      if (!isCurrentPair) return IsSpecial(pair);
      return pair->HasNextThreshold() && pair->IsCurrent(*Services().DataRoot());
    };
    if (wanted && fits(wanted)) return wanted;
    const auto found = std::ranges::find_if(_milestones, fits);
    if (found != _milestones.end()) return *found;
    return isCurrentPair && _milestones.size() > 1 ? _milestones[_milestones.size() - 2] : nullptr;
  }
  void SetMilestone(const Pair& milestone) {
    _next = milestone;
    _isActiveSwitch->SetState(milestone != nullptr);
    if (milestone) _displayedPair->Setup({}, milestone);
  }

  Platform::Handle<MilestonePairBehaviour> _displayedPair;
  Platform::Handle<MultiSwitch> _isActiveSwitch;
  Mode _mode = Mode::CurrentPremiumSpecialOffer;
  Platform::Vector2 _hiddenPosition;
  float _animationDuration = 0.5F;

  // Set at run time, not by layouts.
  Pairs _milestones;
  Pair _next;                                       // shown as soon as the panel slides back in
  std::optional<Platform::Vector2> _shownPosition;  // read once, before the panel moves
  Platform::Tween _move;
};

// Scrolls the list to a row, and highlights the next special reward that isn't visible in the list.
class GamePassMilestoneScrollHelper : public SceneObject {
 public:
  void SetHighlightedMilestones(const Pairs& all) {
    _allMilestones = all;
    _milestone->Setup(all);
    _scrollPos.reset();
  }
  // Jumps to the first row that is current or has a reward to claim.
  void ScrollToFirst() {
    _scrollPos.reset();
    const auto row = std::ranges::find_if(_allMilestones, [](const Pair& each) {
      return each->IsAnyRewardToClaim() || each->IsCurrent(*Services().DataRoot());
    });
    ScrollTo(row == _allMilestones.end() ? 0 : row - _allMilestones.begin(), true);
  }
  // Scrolls to the highlighted row.
  void OnClick() {
    const auto row = std::ranges::find(_allMilestones, _milestone->Shown());
    if (row != _allMilestones.end()) ScrollTo(row - _allMilestones.begin(), false);
  }

  void OnLateUpdate() override {
    const float position = Scroll().NormalizedPosition(Platform::Axis::Vertical);
    const std::optional<float> previous = std::exchange(_scrollPos, position);
    if (position == previous) return;
    const Pair next = FindNextSpecial(position);
    previous ? _milestone->OverrideMilestone(next) : _milestone->ShowAtOnce(next);
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_milestone, _grid, _snapTime));
    fields.Press("OnClick", &GamePassMilestoneScrollHelper::OnClick);
  }

 private:
  ScrollRectEx& Scroll() const { return _grid->Grid()->Scroll(); }
  float RowHeight() const {
    const auto count = static_cast<float>(std::max<size_t>(_allMilestones.size(), 1));
    return std::max(Scroll().ContentBounds().Height / count, 1.0F);
  }
  float Room() const {
    return std::max(Scroll().ContentBounds().Height - Scroll().ViewBounds().Height, 0.0F);
  }

  void ScrollTo(ptrdiff_t row, bool isInstant) const {
    if (Room() <= 0) return;
    constexpr auto kAxis = Platform::Axis::Vertical;
    const float fraction = (static_cast<float>(row) - 0.5F) * RowHeight() / Room();
    const float end = 1 - std::clamp(fraction, 0.0F, 1.0F);
    if (isInstant) return Scroll().SetNormalizedPosition(end, kAxis);
    Platform::Tween::Property(
        Scroll(), [](const ScrollRectEx& scroll) { return scroll.NormalizedPosition(kAxis); },
        [](ScrollRectEx& scroll, float to) { scroll.SetNormalizedPosition(to, kAxis); }, end,
        _snapTime);
  }

  // Returns the first special row below the visible part of the list, or else the last special row.
  Pair FindNextSpecial(float scrollPosition) const {
    constexpr float kAlmost = 0.01F;
    const float top = (1 - std::clamp(scrollPosition, 0.0F, 1.0F)) * Room();
    const float shown = (top + Scroll().ViewBounds().Height) / RowHeight() + kAlmost;
    Pair next;
    for (size_t i = 0; i < _allMilestones.size(); ++i) {
      const Pair& each = _allMilestones[i];
      if (!_milestone->IsSpecial(each)) continue;
      next = each;
      const bool isInView = static_cast<float>(i + 1) <= shown;
      if (!isInView) break;
    }
    return next;
  }

  Platform::Handle<GamePassHighlightedMilestone> _milestone;
  Platform::Handle<MilestonePairSlotGridCollection> _grid;
  float _snapTime = 0.25F;

  // Set at run time, not by layouts.
  Pairs _allMilestones;
  std::optional<float> _scrollPos;
};

// A track with free rewards, and premium rewards that need a pass. The next special reward of the
// pass stays visible below the list.
class GamePassMilestones : public SceneObject {
 public:
  virtual Tables::MilestoneType FreeMilestone() const = 0;
  virtual Tables::MilestoneType PremiumMilestone() const = 0;

  void OpenGamePassDetailsPopup() {
    Open(GamePassDetailsPopupConfig{.GamePassMilestoneType = PremiumMilestone(),
                                    .TitleTag = _detailsPopupTitleTag,
                                    .InfoTTag = _detailsPopupInfoTag});
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_pointsWithMaxPoints, _isPassActiveSwitch, _timer, _grid, _scrollHelper));
    fields(FIELDS(_detailsPopupTitleTag, _detailsPopupInfoTag));
    fields.Press("OpenGamePassDetailsPopup", &GamePassMilestones::OpenGamePassDetailsPopup);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowTables<Tables::PlayerItemRef, Tables::PlayerMilestoneRef, Tables::PlayerOfferRef>(
        *this, &GamePassMilestones::Setup, true);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    Setup();
    StartRoutine(ScrollToFirst());
  }

 private:
  // Waits a frame, until the list has been laid out.
  Platform::Routine ScrollToFirst() {
    co_await Platform::NextFrame();
    _scrollHelper->ScrollToFirst();
  }

  void Setup() {
    Data::DataRoot& data = *Services().DataRoot();
    const Model::PlayerGamePasses& passes = Services().CurrentPlayer()->PlayerGamePasses();
    const bool isPassActive = passes.GetGamePassStatus(PremiumMilestone());
    _isPassActiveSwitch->SetState(isPassActive);
    SetupTimer(passes.GetGamePassEndTs(PremiumMilestone()));
    const Pairs rows =
        CombineMilestones(data.QuestMilestones().GetMilestones(FreeMilestone()),
                          data.QuestMilestones().GetMilestones(PremiumMilestone()), isPassActive);
    if (rows.empty()) return GLog::Warning("Could not parse missions milestones static data");
    const uint32_t points = rows.front()->GetPointsCollected(data);
    for (int64_t previous = 0; const Pair& row : rows)
      row->FirstProgressBarValue =
          ProgressFraction(points, row->Threshold(), std::exchange(previous, row->Threshold()));
    _pointsWithMaxPoints->SetText({points, rows.back()->Threshold()});
    _grid->Grid()->VirtualGrid().SetSpacing({});  // no gaps in the progress bar between rows
    _grid->Setup(rows);
    _scrollHelper->SetHighlightedMilestones(rows);
  }

  // Puts milestones that need the same number of points into one row.
  static Pairs CombineMilestones(const std::vector<Milestone>& free,
                                 const std::vector<Milestone>& premium, bool isPassActive) {
    Pairs rows;
    for (size_t i = 0, j = 0; i < free.size() || j < premium.size();) {
      const auto pointsOf = [](const Milestone& each) { return each->Data().RequiredPoints(); };
      const bool hasFree =
          i < free.size() && (j >= premium.size() || pointsOf(free[i]) <= pointsOf(premium[j]));
      const bool hasPremium =
          j < premium.size() && (i >= free.size() || pointsOf(premium[j]) <= pointsOf(free[i]));
      rows.push_back(std::make_shared<MilestonePairSlot>());
      if (hasFree) rows.back()->FreeMilestone = free[i++];
      if (hasPremium) rows.back()->PremiumMilestone = premium[j++];
      rows.back()->IsPassActive = isPassActive;
      rows.back()->IsFirst = rows.size() == 1;
      if (rows.size() > 1) rows[rows.size() - 2]->NextThreshold = rows.back()->Threshold();
    }
    return rows;
  }

  void SetupTimer(std::optional<int64_t> end) {
    if (!end || *end <= Services().ProjectedServerTime()->GetTimeSeconds()) {
      return _timer->HideTimer();
    }
    _timer->SetTimer(static_cast<double>(*end), {this, &GamePassMilestones::OnPassEnded});
  }
  // Asks the server for the offers that replace the pass.
  void OnPassEnded() {
    if (std::exchange(_isWaitingForResponse, true)) return;
    Setup();
    Services().CurrentPlayer()->PlayerOffersActions().UpdateOffers({this, [this] {
                                                                      _isWaitingForResponse = false;
                                                                      Setup();
                                                                    }});
  }

  Platform::Handle<TextSetter> _pointsWithMaxPoints;
  Platform::Handle<MultiSwitch> _isPassActiveSwitch;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MilestonePairSlotGridCollection> _grid;
  Platform::Handle<GamePassMilestoneScrollHelper> _scrollHelper;
  std::string _detailsPopupTitleTag;
  std::string _detailsPopupInfoTag;

  // Set at run time, not by layouts.
  bool _isWaitingForResponse = false;
};

// If the pass is missing for a reward, a tap opens the details of the pass.
void MilestoneRewardBehaviour::OnButtonClicked() {
  if (IsReadyToClaim()) {
    Services().CurrentPlayer()->PlayerMilestoneActions().CollectMilestone(*_milestone,
                                                                          _premiumMilestone);
  } else if (_forceLocked) {
    if (auto* const track = Object().GetInParents<GamePassMilestones>()) {
      track->OpenGamePassDetailsPopup();
    }
  }
}

class MissionsMilestones : public GamePassMilestones {
 public:
  Tables::MilestoneType FreeMilestone() const override { return Tables::MilestoneType::Mission; }
  Tables::MilestoneType PremiumMilestone() const override {
    return Tables::MilestoneType::MissionPass;
  }
};

class QuestPassMilestones : public GamePassMilestones {
 public:
  Tables::MilestoneType FreeMilestone() const override { return Tables::MilestoneType::Quest; }
  Tables::MilestoneType PremiumMilestone() const override {
    return Tables::MilestoneType::QuestPass;
  }
};

class QuestPassPopup : public PanelBehaviour {
 public:
  QuestPassPopup() : PanelBehaviour(Brannick::PanelType::QuestPassPopup) {}
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_milestones));
  }

 private:
  Platform::Handle<QuestPassMilestones> _milestones;
};

const Platform::Registered<MilestoneRewardBehaviour, MilestonePairBehaviour, GamePassMilestones,
                           GamePassHighlightedMilestone, GamePassMilestoneScrollHelper,
                           MissionsMilestones, QuestPassMilestones, QuestPassPopup>
    registered;
const Platform::Registered<MilestonePairSlotGridCollection> registeredGrid(
    "MilestonePairSlotGridCollection");

}  // namespace
}  // namespace Brannick::Ui
