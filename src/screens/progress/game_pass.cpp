#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/actions/milestone_actions.h"
#include "model/actions/offer_actions.h"
#include "model/events/milestones.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/current_player_services.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "services/store/brannick_store.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Milestone = std::shared_ptr<Model::QuestMilestone>;
using Model::MilestonePairSlot;
using State = Model::QuestMilestone::QuestMilestoneState;
using Pairs = std::vector<std::shared_ptr<MilestonePairSlot>>;

// What a pass costs and brings.
struct GamePassDetailsPopupConfig {
  static constexpr auto Screen = PanelType::GamePassDetailsPopup;
  Tables::MilestoneType GamePassMilestoneType = Tables::MilestoneType::DailyQuest;
  std::string TitleTag = "T_GAME_PASS_DETAILS_POPUP_TITLE";
  std::string InfoTag = "T_GAME_PASS_DETAILS_POPUP_INFO";
};

class GamePassMilestones;

// One half of a row: what its step brings, and whether it can be had.
class MilestoneRewardBehaviour : public SceneObject {
 public:
  // The premium step is only there to show what the pass would have given.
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
    for (size_t i = 0; i < _rewards.size(); ++i) {
      _rewards[i]->Object().SetActive(i < rewards.size());
      if (i < rewards.size()) _rewards[i]->Setup(rewards[i]);
    }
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
  Platform::Handle<MultiSwitch> _forceLockedStateSwitch;  // 0 free, 1 too far, 2 only for the pass

  // At run time.
  Milestone _milestone;
  Milestone _premiumMilestone;
  bool _forceLocked = false;
  State _state = State::Locked;
};

// A row of the track: what everybody gets, how many points it takes, and what the pass adds.
class MilestonePairBehaviour : public BasicGridCollectionSlot<MilestonePairSlot> {
 public:
  void ClaimPairMilestones() {
    Services().CurrentPlayer()->PlayerMilestoneActions().CollectMilestonePair(*Item(), {});
  }
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_freeReward, _premiumReward, _milestoneReachedSwitch, _pointsOverflowBar,
                  _thresholdText, _tierText, _hasAnythingToClaimSwitch, _firstProgressBar));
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
    const auto way = static_cast<float>(row->NextThreshold - row->Threshold());
    const auto done = static_cast<float>(points - row->Threshold());
    Show(_pointsOverflowBar, row->HasNextThreshold(), way > 0 ? done / way : 0);
    Show(_firstProgressBar, row->IsFirst, row->FirstProgressBarValue);
    _hasAnythingToClaimSwitch->SetState(row->IsAnyRewardToClaim());
  }

 private:
  static void Show(const Platform::Handle<BasicProgressBar>& bar, bool isShown, float value) {
    bar->Object().SetActive(isShown);
    bar->SetValue(std::clamp(value, 0.0F, 1.0F));
  }

  Platform::Handle<MilestoneRewardBehaviour> _freeReward;
  Platform::Handle<MilestoneRewardBehaviour> _premiumReward;
  Platform::Handle<MultiSwitch> _milestoneReachedSwitch;
  Platform::Handle<BasicProgressBar> _pointsOverflowBar;
  Platform::Handle<Platform::Label> _thresholdText;
  Platform::Handle<Platform::Label> _tierText;
  Platform::Handle<MultiSwitch> _hasAnythingToClaimSwitch;
  Platform::Handle<BasicProgressBar> _firstProgressBar;
};
using MilestonePairSlotGridCollection = CollectionOf<MilestonePairBehaviour>;

// A track of rewards of which one half takes a pass. The next special reward of the pass that is
// still to come stays in view below the list.
class GamePassMilestones : public SceneObject {
 public:
  virtual Tables::MilestoneType FreeMilestone() const = 0;
  virtual Tables::MilestoneType PremiumMilestone() const = 0;

  void OpenGamePassDetailsPopup() {
    Open(GamePassDetailsPopupConfig{.GamePassMilestoneType = PremiumMilestone(),
                                    .TitleTag = _detailsPopupTitleTag,
                                    .InfoTag = _detailsPopupInfoTag});
  }
  // To the row that is highlighted.
  void OnHighlightedClicked() {
    const auto& shown = _highlighted->Item();
    const auto row = std::ranges::find(_rows, shown);
    if (row != _rows.end()) ScrollTo(row - _rows.begin());
  }

  void OnLateUpdate() override {
    const float position = _grid->Grid()->Scroll().NormalizedPosition(Platform::Axis::Vertical);
    if (position != std::exchange(_scrollPosition, position)) ShowHighlighted();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_pointsWithMaxPoints, _isPassActiveSwitch, _timer, _grid, _highlighted));
    fields(FIELDS(_highlightedSwitch, _detailsPopupTitleTag, _detailsPopupInfoTag));
    fields.Press("OpenGamePassDetailsPopup", &GamePassMilestones::OpenGamePassDetailsPopup);
    fields.Press("OnHighlightedClicked", &GamePassMilestones::OnHighlightedClicked);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    Services().DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, &GamePassMilestones::OnDataUpdated});
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    StartRoutine(ShowFirst());
  }

 private:
  // The list has its place a frame later.
  Platform::Routine ShowFirst() {
    Setup();
    co_await Platform::NextFrame();
    const auto row = std::ranges::find_if(_rows, [](const auto& each) {
      return each->IsAnyRewardToClaim() || each->IsCurrent(*Services().DataRoot());
    });
    if (row != _rows.end()) ScrollTo(row - _rows.begin());
  }

  void OnDataUpdated(const Data::DataUpdatedEventArgs& args) {
    const bool isNews = args.WasTypeUpdated<Tables::PlayerItemRef>() ||
                        args.WasTypeUpdated<Tables::PlayerMilestoneRef>() ||
                        args.WasTypeUpdated<Tables::PlayerOfferRef>();
    if (isNews && Object().IsActiveInHierarchy()) Setup();
  }

  void Setup() {
    Data::DataRoot& data = *Services().DataRoot();
    const Model::PlayerGamePasses& passes = Services().CurrentPlayer()->PlayerGamePasses();
    const bool isPassActive = passes.GetGamePassStatus(PremiumMilestone());
    _isPassActiveSwitch->SetState(isPassActive);
    SetupTimer(passes.GetGamePassEndTs(PremiumMilestone()));
    _rows =
        CombineMilestones(data.QuestMilestones().GetMilestones(FreeMilestone()),
                          data.QuestMilestones().GetMilestones(PremiumMilestone()), isPassActive);
    if (_rows.empty()) return GLog::Warning("Could not parse missions milestones static data");
    const uint32_t points = _rows.front()->GetPointsCollected(data);
    const int64_t first = _rows.front()->Threshold();
    _rows.front()->FirstProgressBarValue =
        first == 0 ? 1 : static_cast<float>(points) / static_cast<float>(first);
    _pointsWithMaxPoints->SetText({points, _rows.back()->Threshold()});
    _grid->Grid()->VirtualGrid().SetSpacing({});  // the line goes through all rows
    _grid->Setup(_rows);
    ShowHighlighted();
  }

  // Steps at the same height share a row.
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
    _timer->Object().SetActive(end.has_value());
    if (!end || *end <= Services().ProjectedServerTime()->GetTimeSeconds()) return;
    _timer->SetTimer(static_cast<double>(*end), {this, &GamePassMilestones::OnPassEnded});
  }
  // The server tells what there is in its place.
  void OnPassEnded() {
    if (std::exchange(_isWaitingForResponse, true)) return;
    Services().CurrentPlayer()->PlayerOffersActions().UpdateOffers({this, [this] {
                                                                      _isWaitingForResponse = false;
                                                                      Setup();
                                                                    }});
  }

  void ScrollTo(ptrdiff_t row) const {
    ScrollRectEx& scroll = _grid->Grid()->Scroll();
    const float room = scroll.ContentBounds().Height - scroll.ViewBounds().Height;
    if (room <= 0) return;
    const float rowHeight = scroll.ContentBounds().Height / static_cast<float>(_rows.size());
    const float way = std::clamp((static_cast<float>(row) - 0.5F) * rowHeight / room, 0.0F, 1.0F);
    scroll.SetNormalizedPosition(1 - way, Platform::Axis::Vertical);
  }

  // The first special one below what the list shows, else the last there is.
  void ShowHighlighted() {
    if (_rows.empty()) return;
    const ScrollRectEx& scroll = _grid->Grid()->Scroll();
    const float height = scroll.ContentBounds().Height;
    const float room = std::max(height - scroll.ViewBounds().Height, 0.0F);
    const float top = (1 - std::clamp(_scrollPosition, 0.0F, 1.0F)) * room;
    const float bottom = top + scroll.ViewBounds().Height;
    const auto passed =
        static_cast<size_t>(bottom / std::max(height, 1.0F) * static_cast<float>(_rows.size()));
    std::shared_ptr<MilestonePairSlot> shown;
    for (size_t i = 0; i < _rows.size(); ++i) {
      const Milestone& premium = _rows[i]->PremiumMilestone;
      if (!premium || !premium->Data().IsSpecialReward() || premium->IsCollected()) continue;
      shown = _rows[i];
      if (i >= passed) break;
    }
    _highlightedSwitch->SetState(shown != nullptr);
    if (shown && (shown != _highlighted->Item())) _highlighted->Setup({}, shown);
  }

  Platform::Handle<TextSetter> _pointsWithMaxPoints;
  Platform::Handle<MultiSwitch> _isPassActiveSwitch;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MilestonePairSlotGridCollection> _grid;
  Platform::Handle<MilestonePairBehaviour> _highlighted;
  Platform::Handle<MultiSwitch> _highlightedSwitch;
  std::string _detailsPopupTitleTag;
  std::string _detailsPopupInfoTag;

  // At run time.
  Pairs _rows;
  float _scrollPosition = 1;
  bool _isWaitingForResponse = false;
};

// What is locked for want of the pass leads to it.
void MilestoneRewardBehaviour::OnButtonClicked() {
  if (IsReadyToClaim()) {
    Services().CurrentPlayer()->PlayerMilestoneActions().CollectMilestone(*_milestone,
                                                                          _premiumMilestone, {});
  } else if (_forceLocked) {
    if (auto* const track = Object().GetAbove<GamePassMilestones>()) {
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

// All that the pass brings, what the player would have at once, and its price.
class GamePassDetailsPopup : public PanelOf<GamePassDetailsPopupConfig> {
 public:
  GamePassDetailsPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnBuyButtonPressed() {
    if (!_hasPrice) return;
    const auto type = OpenedWith().GamePassMilestoneType;
    if (!Services().CurrentPlayer()->PlayerGamePasses().GetGamePassStatus(type)) {
      Services().Store()->Buy(_offer.get());
    }
    Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_title, _info, _price, _purchaseInitializedSwitch, _allRewards, _gatheredRewards,
                  _beforeFirstMilestoneSwitch));
    fields.Press("OnBuyButtonPressed", &GamePassDetailsPopup::OnBuyButtonPressed);
  }

 protected:
  void Setup(GamePassDetailsPopupConfig& config) override {
    Data::DataRoot& data = *Services().DataRoot();
    Model::Localization& texts = *Services().Localization();
    _title->SetText(texts.TryTranslate(config.TitleTag).value_or(config.TitleTag));
    _info->SetText(texts.TryTranslate(config.InfoTag).value_or(config.InfoTag));
    _offer = data.PlayerOffersCache().TryGetGamePassOffer(config.GamePassMilestoneType,
                                                          Services().ProjectedServerTime());
    SetPrice();
    const auto all = data.QuestMilestones().GetMilestones(config.GamePassMilestoneType);
    std::vector<Milestone> gathered;
    std::ranges::copy_if(all, std::back_inserter(gathered),
                         [](const Milestone& each) { return each->IsReached(); });
    _beforeFirstMilestoneSwitch->SetState(gathered.empty());
    if (gathered.empty() && !all.empty()) gathered.push_back(all.front());
    Show(*_allRewards, all);
    Show(*_gatheredRewards, gathered);
  }

 private:
  // Once for each thing, items before heroes.
  static void Show(RewardEntryGridCollection& grid, const std::vector<Milestone>& milestones) {
    std::vector<Model::RewardEntrySlot> sums;
    for (const Milestone& milestone : milestones) {
      for (const Model::RewardEntrySlot& reward : milestone->Rewards()) {
        const auto sum = std::ranges::find_if(sums, [&](const auto& each) {
          return each.ItemTemplateId == reward.ItemTemplateId &&
                 each.HeroTemplateId == reward.HeroTemplateId;
        });
        if (sum == sums.end()) {
          sums.push_back(reward);
        } else {
          sum->Amount += reward.Amount;
        }
      }
    }
    std::ranges::stable_partition(sums, [](const auto& each) { return each.ItemTemplateId != 0; });
    grid.Grid()->VirtualGrid().SetChildAlignment(Platform::Alignment::UpperCenter);
    grid.Setup(RewardItems(sums));
  }

  void SetPrice() {
    _hasPrice = false;
    auto* const store = Services().Store();
    if (_offer && store) {
      const auto price = store->PriceOf(_offer->Template()->Data().ProductId().value_or(""));
      _hasPrice = price.has_value();
      if (price) _price->SetText(*price);
      if (!price) {
        store->InitializedEvent.SubscribeOnceAsWeak(
            {this, [this](const Ostrel::Core::EventArgs&) { SetPrice(); }});
      }
    }
    _purchaseInitializedSwitch->SetState(_hasPrice);
  }

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _info;
  Platform::Handle<Platform::Label> _price;
  Platform::Handle<MultiSwitch> _purchaseInitializedSwitch;
  Platform::Handle<RewardEntryGridCollection> _allRewards;
  Platform::Handle<RewardEntryGridCollection> _gatheredRewards;
  Platform::Handle<MultiSwitch> _beforeFirstMilestoneSwitch;

  // At run time.
  std::shared_ptr<Model::OfferInstance> _offer;
  bool _hasPrice = false;
};

const Platform::Registered<MilestoneRewardBehaviour, MilestonePairBehaviour, GamePassMilestones,
                           MissionsMilestones, QuestPassMilestones, QuestPassPopup,
                           GamePassDetailsPopup>
    registered;
const Platform::Registered<MilestonePairSlotGridCollection> registeredGrid(
    "MilestonePairSlotGridCollection");

}  // namespace
}  // namespace Brannick::Ui
