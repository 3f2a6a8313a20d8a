/*
 * Hands each call to the stored services in turn, so an exception from one service keeps the call
 * from the services after it.
 */
#include "framework/services/analytics/analytics_container.h"

namespace Ostrel::Analytics {

void AnalyticsContainer::AddService(std::shared_ptr<IAnalyticsService> service) {
  _services.push_back(std::move(service));
  _services.back()->Initialize();
}

// AddService has already initialized the services, so this call reaches them a second time.
void AnalyticsContainer::Initialize() {
  for (const auto& service : _services)
    service->Initialize();
}

void AnalyticsContainer::SendEvent(const AnalyticsEvent& event) {
  for (const auto& service : _services)
    service->SendEvent(event);
}

void AnalyticsContainer::SendPurchaseEvent(const AnalyticsPurchaseEvent& event) {
  for (const auto& service : _services)
    service->SendPurchaseEvent(event);
}

}  // namespace Ostrel::Analytics
