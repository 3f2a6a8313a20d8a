#include "screens/progress/quest_lists.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "model/actions/player_actions.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "net/requests/progress_requests.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<GenericQuestsContainer, QuestsContainer, QuestMilestonesBehaviour,
                           TemporaryQuestsContainer, DailyQuestsContainer, WeeklyQuestsContainer>
    registered;
const Platform::Registered<CollectionOf<QuestSlotBehaviour>> registeredQuests(
    "QuestGridCollection");
const Platform::Registered<CollectionOf<PointsQuestSlotBehaviour>> registeredPointsQuests(
    "PointsQuestGridCollection");

}  // namespace

void GenericQuestsContainer::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<Tables::PlayerQuestRef, Tables::PlayerItemRef>(
      *this, &GenericQuestsContainer::OnQuestsUpdated, true);
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { CountToReload(); }}, true);
}

void GenericQuestsContainer::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  StartRoutine(RefreshAtEndOfFrame());
}

// Cancels the animation of a claim, but not the claim itself.
void GenericQuestsContainer::CustomOnDisable() {
  _isClaiming = false;
  SceneObject::CustomOnDisable();
}

Platform::Routine GenericQuestsContainer::RefreshAtEndOfFrame() {
  co_await Platform::EndOfFrame();
  Refresh(false);
}

void GenericQuestsContainer::OnQuestsUpdated() {
  if (!_isClaiming) Refresh(true);
}

GenericQuestsContainer::Cards GenericQuestsContainer::Quests() const {
  return Services().DataRoot()->PlayerQuests().GetQuests(QuestType());
}

void GenericQuestsContainer::CountToReload() {
  _timer->SetTimer(static_cast<double>(ReloadTimestamp()));
}

void GenericQuestsContainer::Refresh(bool /*animate*/) {
  CountToReload();
  Cards quests = Quests();
  if (!quests.empty()) Grid().Setup(std::move(quests));
}

void GenericQuestsContainer::Claim(GenericQuestSlotBehaviour& card) {
  _isClaiming = true;
  const uint16_t id = card.Quest()->QuestId;
  Send<Net::ClaimQuestRewardRequest>(id)
      .Then([this, id, card = Platform::Handle(&card)](const auto& answer) {
        GLog::Info(Base::Format("Claim quest Id {0} reward, response received", id));
        if (QuestType() == Tables::QuestType::Quest) Model::ShowRewards(Services(), answer);
        if (_isClaiming) StartRoutine(RemoveCard(card));
      })
      .Else([this] { EndClaim(); });
}

Platform::Routine GenericQuestsContainer::RemoveCard(
    Platform::Handle<GenericQuestSlotBehaviour> card) {
  if (card) {
    Platform::Tween shrink = Platform::Tween::Property(
        card->Transform(), &Platform::Transform::LocalScale, &Platform::Transform::SetLocalScale,
        Platform::Vector3{0, 1, 1}, _shrinkDuration);
    shrink.SetEase(Platform::Ease::InCubic);
    co_await Platform::WaitSeconds(_shrinkDuration);
    if (card) OnCardGone(*card);
  }
  EndClaim();
}

void GenericQuestsContainer::EndClaim() {
  _isClaiming = false;
  Refresh(true);
}

void GenericQuestsContainer::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timer, _shrinkDuration));
}

void QuestsContainer::Refresh(bool animate) {
  GenericQuestsContainer::Refresh(animate);
  _noQuestsSwitch->SetState(Quests().empty());
}

void QuestsContainer::Describe(Platform::Fields& fields) {
  GenericQuestsContainer::Describe(fields);
  fields(FIELDS(_grid, _noQuestsSwitch));
}

void QuestMilestonesBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  _grid->SetupGridItemEvent.Add(
      {this, [this](const auto& milestone, auto& slot, int) { Place(milestone, slot); }});
  Services().DataRoot()->PlayerMilestones().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Show(nullptr); }});
}

void QuestMilestonesBehaviour::Setup(List milestones, uint32_t points) {
  _milestones = std::move(milestones);
  const auto config =
      std::make_shared<QuestMilestoneGridCollectionSlot::CustomCurrentPointsConfig>();
  config->CurrentAmountOfPoints = points;
  Show(config);
}

void QuestMilestonesBehaviour::Show(GridTypes<Model::QuestMilestone>::SlotConfigPointer config) {
  if (_milestones.empty()) return;
  if (!config) config = std::make_shared<GridTypes<Model::QuestMilestone>::SlotConfig>();
  _grid->Setup({config}, _milestones);
}

void QuestMilestonesBehaviour::Place(const MilestonePointer& milestone,
                                     GridCollectionSlot<Model::QuestMilestone>& slot) {
  const float last = static_cast<float>(_milestones.back()->Data().RequiredPoints());
  const float points = static_cast<float>(milestone->Data().RequiredPoints());
  const float part = last > 0 ? points / last : 0;
  Platform::RectTransform& place = *slot.Transform().AsRectangle();
  place.SetAnchors({0, 0.5F}, {0, 0.5F});
  place.SetAnchoredPosition(_offset + Platform::Vector2{_rectTransform->Width() * part, 0});
  auto* const item = slot.Object().GetInChildren<QuestMilestoneGridItem>();
  if (item) item->SetHighlight(_highlightHighestMilestone && milestone == _milestones.back());
}

void QuestMilestonesBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_rectTransform));
  fields(FIELDS(_grid, _offset, _highlightHighestMilestone));
}

TemporaryQuestsContainer::Cards TemporaryQuestsContainer::Quests() const {
  Cards cards = GenericQuestsContainer::Quests();
  std::ranges::stable_partition(
      cards, [](const Card& card) { return !card->Quest->Data().IsCollected(); });
  return cards;
}

std::shared_ptr<Model::ItemInstance> TemporaryQuestsContainer::PointsItem() const {
  return Services().DataRoot()->CurrentPlayerItemsInventory().FindOfType(RequiredItemType());
}

void TemporaryQuestsContainer::Refresh(bool animate) {
  GenericQuestsContainer::Refresh(animate);
  const auto item = PointsItem();
  _currentAmountOfPoints = item ? item->Data().Amount() : 0;
  const auto last = Services().DataRoot()->QuestMilestones().GetLastMilestone(MilestoneType());
  _pointsCap = last ? last->Data().RequiredPoints() : 0;
  if (_isFlying || (animate && _isAnimating)) return Show(_displayedAmountOfPoints);
  if (animate && _displayedAmountOfPoints != _currentAmountOfPoints) return AnimateProgress();
  _isAnimating = false;
  _displayedAmountOfPoints = _currentAmountOfPoints;
  Show(_currentAmountOfPoints);
}

void TemporaryQuestsContainer::Show(uint32_t points) {
  _milestones->Setup(Services().DataRoot()->QuestMilestones().GetMilestones(MilestoneType()),
                     points);
  if (_isAnimating) return;
  _pointsAmount->SetText(std::to_string(points));
  _dynamicProgress->SetupValue(ProgressFraction(points, _pointsCap), {.IsAnimated = false});
}

void TemporaryQuestsContainer::OnCardGone(GenericQuestSlotBehaviour& card) {
  const auto item = PointsItem();
  _isFlying = true;
  _animationManager->CreateAnimation(&card.AnimationRoot(),
                                     {.ItemTemplateId = item ? item->Data().ItemTpl() : uint16_t{0},
                                      .OnFirstIcon = {this, [this] { OnFirstReached(); }}});
}

void TemporaryQuestsContainer::CustomOnDisable() {
  _isFlying = _isAnimating = false;
  GenericQuestsContainer::CustomOnDisable();
}

void TemporaryQuestsContainer::OnFirstReached() {
  _isFlying = false;
  if (!IsClaiming() && Object().IsActiveInHierarchy()) AnimateProgress();
}

// Moves the bar to the current points. Milestones open as the bar passes them.
void TemporaryQuestsContainer::AnimateProgress() {
  _isAnimating = true;
  _thresholds.clear();
  for (const auto& milestone : _milestones->Milestones()) {
    const uint32_t points = milestone->Data().RequiredPoints();
    if (points >= _displayedAmountOfPoints && points <= _currentAmountOfPoints) {
      _thresholds.push_back(points);
    }
  }
  _dynamicProgress->SetupValue(ProgressFraction(_currentAmountOfPoints, _pointsCap),
                               {.OnUpdate = {this, [this] { OnProgress(); }},
                                .OnEnd = {this, [this] {
                                            _isAnimating = false;
                                            _displayedAmountOfPoints = _currentAmountOfPoints;
                                            Show(_currentAmountOfPoints);
                                          }}});
}

void TemporaryQuestsContainer::OnProgress() {
  const float shown = _dynamicProgress->CurrentValue() * static_cast<float>(_pointsCap);
  _displayedAmountOfPoints = static_cast<uint32_t>(std::nearbyint(shown));
  _pointsAmount->SetText(std::to_string(_displayedAmountOfPoints));
  if (_thresholds.empty() || _displayedAmountOfPoints < _thresholds.front()) return;
  _thresholds.pop_front();
  Show(_displayedAmountOfPoints);
}

void TemporaryQuestsContainer::Describe(Platform::Fields& fields) {
  GenericQuestsContainer::Describe(fields);
  fields(FIELDS(_grid, _milestones, _pointsAmount, _dynamicProgress, _animationManager));
}

int64_t DailyQuestsContainer::ReloadTimestamp() const {
  return Services().DataRoot()->CurrentPlayer().Get().NextDailyJobsTs();
}

void DailyQuestsContainer::MarkAsSeen() {
  Services().SeenBadges()->SetBadgeAsSeen(&Data::SeenBadgesData::SeenDailyQuests, true);
}

int64_t WeeklyQuestsContainer::ReloadTimestamp() const {
  return Services().DataRoot()->CurrentPlayer().Get().NextWeeklyJobsTs();
}

void WeeklyQuestsContainer::MarkAsSeen() {
  Services().SeenBadges()->SetBadgeAsSeen(&Data::SeenBadgesData::SeenWeeklyQuests, true);
}

}  // namespace Brannick::Ui
