#include "framework/services/analytics/analytics_container.h"

namespace Ostrel::Analytics {

void AnalyticsContainer::AddService(IAnalyticsService& service) {
  _services.push_back(&service);
  service.Initialize();
}

void AnalyticsContainer::Initialize() {
  for (IAnalyticsService* service : _services)
    service->Initialize();
}

void AnalyticsContainer::SendEvent(const IAnalyticsEvent& event) {
  for (IAnalyticsService* service : _services)
    service->SendEvent(event);
}

void AnalyticsContainer::SendPurchaseEvent(const IAnalyticsPurchaseEvent& event) {
  for (IAnalyticsService* service : _services)
    service->SendPurchaseEvent(event);
}

}  // namespace Ostrel::Analytics
