#include "screens/heroes/auto_ascend_popup.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/player/current_player.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AutoAscendBadge, AscendWarningPopup,
                           AscendPossibilitySelectableGridCollectionSlot, AutoAscendPopup>
    registered;
const Platform::Registered<AscendPossibilitySlotGridCollection> possibilities(
    "AscendPossibilitySlotGridCollection");

// Whether heroes with an upgraded skill would be given up. The player has to confirm that.
bool UsesUpTrainedHeroes(const AutoAscendPopup::Possibility& possibility) {
  return std::ranges::any_of(possibility->Slots,
                             [](const auto& hero) { return hero && hero->SkillLevel() > 1; });
}

}  // namespace

void AutoAscendBadge::CustomAwake() {
  SceneObject::CustomAwake();
  _badge->Setup(CollectBadge::Config{
      .Events = Services().BadgeActions()->AutoAscendEvents(),
      .ExclamationDelegate = [] { return Services().BadgeActions()->IsAnyAutoAscendAvailable(); }});
}

void AutoAscendBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_badge));
}

void AscendWarningPopup::Setup(AscendWarningConfig& config) {
  ConfirmationPopup::Setup(static_cast<ConfirmationPopup::Config&>(config));
  if (_closePopupButtonStateSwitch) {
    _closePopupButtonStateSwitch->SetState(config.ShowClosePopupButton);
  }
}

void AscendWarningPopup::OnCloseButtonClicked() {
  if (OpenedWith().ShowClosePopupButton) Close();
}

void AscendWarningPopup::OnSystemBackButtonPressed() {
  if (OpenedWith().ShowClosePopupButton) ConfirmationPopup::OnSystemBackButtonPressed();
}

void AscendWarningPopup::Describe(Platform::Fields& fields) {
  ConfirmationPopup::Describe(fields);
  fields.Optional(FIELDS(_closePopupButtonStateSwitch));
  fields.Call("OnCloseButtonClicked", &AscendWarningPopup::OnCloseButtonClicked);
}

void AscendPossibilitySelectableGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                              const ItemPointer& item) {
  const auto& hero = item->MainHero;
  const auto stars = static_cast<uint8_t>(hero->Stars() + 1);
  _mainCard->Setup(hero);
  const Platform::Handle<HeroInstanceCardBehaviour> cards[] = {_firstSlot, _secondSlot};
  for (size_t i = 0; i < std::size(cards); ++i) {
    const bool isUsed = i < item->Slots.size();
    cards[i]->Object().SetActive(isUsed);
    if (isUsed) cards[i]->Setup(item->Slots[i]);
  }
  _finalSlot->Setup(hero);
  _finalSlot->SetupStars(stars);
  _finalSlot->SetStats(
      hero->Level(), hero->Template()->TryGetHeroStats({stars, hero->Level()}, hero->SkillLevel()));
}

void AscendPossibilitySelectableGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields(FIELDS(_mainCard, _firstSlot, _secondSlot, _finalSlot));
}

void AutoAscendPopup::CustomAwake() {
  PanelBehaviour::CustomAwake();
  auto& selection = _grid->Get<AscendPossibilitySelectableGridCollectionExtension>();
  selection.SetMultipleSelection(true);
  selection.SelectedSlotChangedEvent.Add({this, &AutoAscendPopup::OnSelected});
}

void AutoAscendPopup::Setup(AutoAscendPopupConfig&) {
  _waitingForResponse = false;
  _selected.clear();
  for (const auto& possibility : Services().DataRoot()->AscendAutoFill().GetPossibilities())
    _selected.push_back(std::make_shared<Model::AscendAutoFill::AscendPossibility>(possibility));
  std::ranges::stable_sort(_selected, std::greater<>(),
                           [](const auto& each) { return each->MainHero->Stars(); });
  _grid->Setup(_selected);
  _grid->Get<AscendPossibilitySelectableGridCollectionExtension>().SetSelectedItems(_selected);
  _button->SetState(!_selected.empty());
  _emptySwitch->SetState(_selected.empty());
}

void AutoAscendPopup::OnSelected(const Possibility& possibility, bool isSelected) {
  std::erase(_selected, possibility);
  if (isSelected) _selected.push_back(possibility);
  _button->SetState(!_selected.empty());
}

void AutoAscendPopup::OnClickAscend() {
  if (_waitingForResponse) return;
  Possibilities safe = _selected;
  std::erase_if(safe, UsesUpTrainedHeroes);
  if (safe.size() == _selected.size()) return SendAscendData(_selected);
  std::ranges::reverse(safe);
  Model::Localization& texts = *Services().Localization();
  AscendWarningConfig question;
  question.Title = texts.Translate("T_AUTO_ASCEND_WARNING_LABEL");
  question.Text = texts.Translate("T_AUTO_ASCEND_WARNING_TEXT");
  question.LeftButtonText = texts.Translate("B_AUTO_ASCEND_WARNING_ASCEND_ALL");
  question.RightButtonText = texts.Translate("B_AUTO_ASCEND_WARNING_ASCEND_SAFE");
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Yellow;
  question.ShowClosePopupButton = true;
  question.ResultCallback = {this, [this, safe](ConfirmationPopup::Result result) {
                               using enum ConfirmationPopup::Result;
                               if (result == LeftButtonClicked) SendAscendData(_selected);
                               if (result == RightButtonClicked) SendAscendData(safe);
                             }};
  Open(std::move(question));
}

std::string AutoAscendPopup::MakeAscendId() {
  return Base::Format("{0}_{1}", Services().DataRoot()->CurrentPlayer().Get().Id(),
                      Services().ProjectedServerTime()->GetTimeSeconds());
}

// The ascensions that the player has confirmed together. This object lives until the last answer
// has come, even if the popup is already closed.
struct AutoAscendPopup::Sending {
  struct Hero {
    std::shared_ptr<Model::HeroInstance> Instance;
    uint8_t StarsBefore = 0;
  };
  std::vector<Hero> Heroes;
  std::vector<Model::RewardEntrySlot> Compensation;
  size_t Awaited = 0;
  Platform::Handle<AutoAscendPopup> Popup;
};

void AutoAscendPopup::SendAscendData(const Possibilities& chosen) {
  if (const auto onAscend = OpenedWith().OnAscend) onAscend();
  _waitingForResponse = true;
  const auto sending = std::make_shared<Sending>();
  sending->Popup = this;
  Net::HeroesGroupAscendRequest::Lists ids;
  const auto idOf = [](const auto& hero) { return hero ? hero->InstanceId().value_or(0) : 0; };
  for (const Possibility& each : chosen) {
    const uint64_t mainHero = idOf(each->MainHero);
    const uint64_t first = each->Slots.empty() ? 0 : idOf(each->Slots[0]);
    if (mainHero == 0 || first == 0) continue;
    ids.HeroIds.push_back(mainHero);
    ids.ComponentHero1Ids.push_back(first);
    ids.ComponentHero2Ids.push_back(each->Slots.size() < 2 ? 0 : idOf(each->Slots[1]));
    sending->Heroes.push_back({each->MainHero, each->MainHero->Stars()});
  }
  const auto requests = Net::HeroesGroupAscendRequest::GenerateAutoAscendRequests(
      LoginOf(Services()), ids, MakeAscendId());
  if (ids.HeroIds.empty() || !requests) return Finish(sending);
  sending->Awaited = requests->size();
  SetQuestBannersActive(false);
  for (const auto& request : *requests) {
    Brannick::Send(Services(), Services().Liveness(), request)
        .Then([sending](const FlatBuffersNetworkResponse& answer) {
          if (!answer.WasTypeUpdated<Tables::Rewards>()) return;
          const Data::DataRoot& data = *Services().DataRoot();
          for (const Tables::RewardEntry& entry : data.Rewards().Collection())
            sending->Compensation.push_back(Model::RewardEntrySlot::From(entry, data));
        })
        .Finally([sending] {
          if (--sending->Awaited == 0) Finish(sending);
        });
  }
}

// Shows the heroes who have really gained a star, whatever was requested.
void AutoAscendPopup::Finish(const std::shared_ptr<Sending>& sending) {
  Model::RewardsPopupConfig rewards;
  rewards.Title = Services().Localization()->TryTranslate("T_ASCEND_DONE", false).value_or("");
  rewards.UseServerRewards = false;
  for (const auto& hero : sending->Heroes) {
    if (hero.Instance->Stars() <= hero.StarsBefore) continue;
    rewards.Rewards.emplace_back();
    rewards.Rewards.back().HeroInstance = hero.Instance;
  }
  for (auto& reward : sending->Compensation)
    reward.AddTo(rewards.Rewards);
  if (sending->Popup) {
    sending->Popup->_waitingForResponse = false;
    sending->Popup->Close();
  }
  if (rewards.Rewards.empty()) return SetQuestBannersActive(true);
  rewards.OnRewardsClaimed = [] { SetQuestBannersActive(true); };
  Services().PanelsManager()->Open(std::move(rewards));
}

void AutoAscendPopup::Close() {
  if (!_waitingForResponse) PanelBehaviour::Close();
}

void AutoAscendPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_grid, _button, _emptySwitch));
  fields.Press("OnClickAscend", &AutoAscendPopup::OnClickAscend);
}

}  // namespace Brannick::Ui
