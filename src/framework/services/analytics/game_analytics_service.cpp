#include "framework/services/analytics/game_analytics_service.h"

#include "base/rounding.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/analytics/analytics_event.h"
#include "framework/services/ports/outside_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Ostrel::Analytics {
namespace {

const Platform::Registered<GameAnalyticsLauncher> registered;

}  // namespace

void GameAnalyticsService::SendPurchaseEvent(const AnalyticsPurchaseEvent& event) {
  _gameAnalytics->AddBusinessEvent(
      {.Currency = event.Currency,
       .AmountInCents = Base::HalfAwayFromZero<int32_t>(event.Amount.ToDouble() * 100),
       .ItemType = event.ItemType,
       .ItemId = event.ItemId,
       .CartType = event.CartType,
       .Receipt = event.Receipt,
       .Signature = event.Signature});
}

void GameAnalyticsLauncher::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_developmentGameKey, _developmentSecretKey));
}

void GameAnalyticsLauncher::OnFirstFrame() {
  std::optional<Vantic::Ports::IGameAnalytics::Keys> keys;
  if (Core::CodeStatics::IsDevelopmentBuild()) {
    keys = {_developmentGameKey, _developmentSecretKey};
  }
  Vantic::Ports::OutsideServices::Current().GameAnalytics->Initialize(keys);
}

}  // namespace Ostrel::Analytics
