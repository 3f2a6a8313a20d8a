#include "screens/modes/expedition_stages.h"

#include <algorithm>

#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "battle/setup/records/outcome_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "net/requests/battle_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SelectedExpedition, PortalExpeditionStageCardBehaviour> registered;

constexpr Price kSmashPrice{1, Model::CurrencyType::ExpeditionSkipTicket};

}  // namespace

void SelectedExpedition::Setup(const Model::ExpeditionCardSlot& expedition) {
  _selectedExpedition = expedition;
  UpdateData();
}

void SelectedExpedition::UpdateData() {
  if (!_selectedExpedition || !_selectedExpedition->Levels) return;
  const Model::ExpeditionCardSlot& expedition = *_selectedExpedition;
  const auto& services = Services();
  const auto& player = services.DataRoot()->CurrentPlayer();
  const uint16_t current = player.GetLevelNo(expedition.Type);
  _title->SetText(services.Localization()->Translate(expedition.TitleTranslated, expedition.Title));
  ShowFile(*_background, expedition.BackgroundId);
  _expeditionTimer->SetTimer(static_cast<double>(player.Get().NextDailyJobsTs()));

  std::vector<LevelCard> stages;
  uint16_t last = 0;
  for (const auto& level : expedition.Levels->Data()) {
    if (level->LevelNo() + 1 >= current) stages.emplace_back(level, current);
    last = std::max(last, level->LevelNo());
  }
  _levelSetter->SetText({current});
  _stagesGrid->Setup(stages);
  _allWonSwitch->SetState(current > last);
  const std::pair stage(expedition.Type, current);
  _hasMovedOn |= std::exchange(_shownStage, stage) != stage;
}

// Scrolls here, because the rectangles have their sizes by now.
void SelectedExpedition::OnLateUpdate() {
  if (std::exchange(_hasMovedOn, false)) _stagesGrid->ScrollToCurrent();
}

bool SelectedExpedition::IsStillOpen(const LevelCard& stage) {
  if (Services().DataRoot()->ExpeditionsCache().IsExpeditionActive(stage.Level->Type())) {
    return true;
  }
  _endedAlert->ShowAlert();
  ActionPerformedOnExpiredExpeditionEvent.Invoke({});
  return false;
}

void SelectedExpedition::StartBattle(const LevelCard& stage) {
  if (!IsStillOpen(stage)) return;
  Services().BattleDataFactory()->GoToBattlePanel(stage.Level->Type(), stage.Level->LevelNo());
}

void SelectedExpedition::SmashBattle(const LevelCard& stage) {
  if (_isSkipping || !IsStillOpen(stage)) return;
  const auto& teams = Services().DataRoot()->HeroesTeams().Teams();
  if (teams.empty()) return GLog::Error("Could not find heroes team", this);
  _isSkipping = true;
  Send<Net::PortalBattleSkipRequest>(stage.Level->Type(), stage.Level->LevelNo(),
                                     teams.front().GetTeamServerIndex())
      .Then([this, stage](const FlatBuffersNetworkResponse& answer) {
        SkipRequestResponseReceived(stage, answer);
      })
      .Finally([this] { _isSkipping = false; });
}

// A skipped battle ends with the same victory screen as a won one.
void SelectedExpedition::SkipRequestResponseReceived(
    const LevelCard& stage, const FlatBuffersNetworkResponse& answer) const {
  Setup::BattleOutcomePanelConfig victory;
  victory.LevelNo = stage.StageNumber;
  victory.RewardItems = stage.Level->GetGuaranteedRewards();
  if (answer.WasTypeUpdated<Tables::Rewards>()) {
    Data::DataRoot& data = *Services().DataRoot();
    for (const auto& entry : data.Table<Tables::Rewards>().Collection())
      victory.RewardedItems.push_back(Model::RewardEntrySlot::From(entry, data));
  }
  Open({PanelType::BattleVictory, std::move(victory)});
}

void SelectedExpedition::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_stagesGrid, _title, _expeditionTimer, _background, _levelSetter, _endedAlert,
                _allWonSwitch));
}

void PortalExpeditionStageCardBehaviour::CustomAwake() {
  LevelCardBehaviour::CustomAwake();
  Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { ShowIfAffordable(); }});
}

void PortalExpeditionStageCardBehaviour::Setup(const LevelCard& card) {
  LevelCardBehaviour::Setup(card);
  std::vector<Model::RewardEntrySlot> rewards;
  if (card.Level) {
    for (const Model::RewardEntrySlot& reward : card.Level->GetGuaranteedRewards())
      reward.AddTo(rewards);
  }
  ShowOnCards(rewards, _rewardCards);
  for (size_t i = 0; i < _checkMarkSwitches.size(); ++i)
    _checkMarkSwitches[i]->SetState(i < rewards.size() && Is(LevelCard::Status::Completed));
  ShowIfAffordable();
}

void PortalExpeditionStageCardBehaviour::ShowIfAffordable() const {
  if (_canAffordSmashSwitch) _canAffordSmashSwitch->SetState(CanPay(kSmashPrice));
}

void PortalExpeditionStageCardBehaviour::StartLevel() {
  if (Is(LevelCard::Status::Current)) _parentPanel->StartBattle(Data());
}

void PortalExpeditionStageCardBehaviour::OnSmash() {
  if (!Is(LevelCard::Status::Completed)) return;
  if (!CanPay(kSmashPrice, *_cantAffordSmashAlert)) return;
  _parentPanel->SmashBattle(Data());
}

void PortalExpeditionStageCardBehaviour::Describe(Platform::Fields& fields) {
  LevelCardBehaviour::Describe(fields);
  fields(FIELDS(_rewardCards, _parentPanel));
  fields.Optional(FIELDS(_checkMarkSwitches, _canAffordSmashSwitch, _cantAffordSmashAlert));
  fields.Press("OnSmash", &PortalExpeditionStageCardBehaviour::OnSmash);
}

}  // namespace Brannick::Ui
