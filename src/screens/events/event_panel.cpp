#include "screens/events/event_panel.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "model/events/milestones.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/cards/events/event_images.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

constexpr double kLongestWaitForLayouts = 3;

}  // namespace

uint32_t EventProgressBarUtils::LastMilestoneCollectedPoints(uint64_t score,
                                                             const Milestones& milestones) {
  auto last = std::find_if(milestones.rbegin(), milestones.rend(), [score](const auto& milestone) {
    return milestone->IsCollected() && milestone->Data().RequiredPoints() <= score;
  });
  if (last == milestones.rbegin() && last != milestones.rend()) ++last;
  if (last == milestones.rend()) return 0;
  const uint32_t points = (*last)->Data().RequiredPoints();
  return points != 0 && score == points ? points - 1 : points;
}

void EventPanel::CustomAwake() {
  PanelBehaviour::CustomAwake();
  Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { OnInventoryUpdated(); }});
}

void EventPanel::OnSystemBackButtonPressed() {
  if (!IsBusy()) PanelBehaviour::OnSystemBackButtonPressed();
}

void EventPanel::ShowEvent(EventPointer event) {
  SetPlayerEvent(std::move(event));
  LoadLayouts();
  UpdateCurrency(false, false);
  if (_playerEvent) Services().SeenBadges()->SetEventAsSeen(_playerEvent->Id());
}

void EventPanel::LoadLayouts() {
  if (!_playerEvent) return;
  if (_headerLoader) {
    _headerLoader->LoadBundleAsync(_playerEvent,
                                   {this, [this](EventHeader& header) { OnHeaderLoaded(header); }});
  }
  if (_backgroundLoader) {
    _backgroundLoader->LoadBundleAsync(_playerEvent, {this, [this](EventBackground& background) {
                                                        OnBackgroundLoaded(background);
                                                      }});
  }
}

void EventPanel::PlayEvent() const {
  if (!_playerEvent) return;
  Services().CurrentPlayer()->SetCurrentBattleEventId(_playerEvent->Id());
  for (auto* const image : Object().GetAllInChildren<EventItemImage>(true))
    image->Refresh();
}

bool EventPanel::CheckIsActive() {
  if (_playerEvent && _playerEvent->IsActive(Services().ProjectedServerTime())) return true;
  Toast("T_EVENT_ENDED");
  Close();
  return false;
}

void EventPanel::UpdateCurrency(uint32_t currency, bool animate, bool bump) {
  _counterAnimation.Update(currency, 1, {.OnUpdate = [this, bump](int64_t amount) {
                             UpdateLabel(static_cast<uint32_t>(amount), bump);
                           }});
  if (!animate) {
    _counterAnimation.Complete();
    UpdateLabel(currency, false);
  }
  UpdateButton(currency);
}

void EventPanel::UpdateLabel(uint32_t currency, bool bump) {
  if (CurrencyLabel()) {
    CurrencyLabel()->SetText(Services().StringFormatter()->FormatCurrencyAmount(currency));
  }
  if (bump && _bumpCurrencyBehaviour) _bumpCurrencyBehaviour->Bump();
}

Platform::Label* EventPanel::CurrencyLabel() const {
  return _currencyLabel.Get();
}

Platform::Routine EventPanel::WaitForLayouts() const {
  const double latest = Platform::Runtime::Current().Time().Time + kLongestWaitForLayouts;
  co_await Platform::WaitUntil([this, latest] {
    const bool areReady = (!_headerLoader || _headerLoader->ItemInstance()) &&
                          (!_backgroundLoader || _backgroundLoader->ItemInstance());
    return areReady || Platform::Runtime::Current().Time().Time > latest;
  });
}

void EventPanel::AlignDescription(EventHeader& header, bool hasOffers) {
  if (!header.Description() || !header.DescriptionSwitch()) return;
  header.DescriptionSwitch()->SetState(hasOffers);
  header.Description()->SetAlignment(hasOffers ? Platform::Alignment::MiddleRight
                                               : Platform::Alignment::MiddleCenter);
}

void EventPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_headerLoader, _backgroundLoader, _currencyLabel));
  fields.Optional(FIELDS(_bumpCurrencyBehaviour));
}

}  // namespace Brannick::Ui
