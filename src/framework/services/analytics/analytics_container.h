#pragma once

#include <memory>
#include <vector>

namespace Ostrel::Analytics {

struct AnalyticsEvent;
struct AnalyticsPurchaseEvent;

// The interface of every analytics back end.
class IAnalyticsService {
 public:
  virtual ~IAnalyticsService() = default;
  virtual void Initialize() = 0;
  virtual void SendEvent(const AnalyticsEvent& event) = 0;
  virtual void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) = 0;
};

class IAnalyticsContainer {
 public:
  virtual ~IAnalyticsContainer() = default;
  // Also initializes the service.
  virtual void AddService(std::shared_ptr<IAnalyticsService> service) = 0;
};

// Passes every event on to all services, in the order in which they were added.
class AnalyticsContainer final : public IAnalyticsContainer, public IAnalyticsService {
 public:
  void AddService(std::shared_ptr<IAnalyticsService> service) override;
  void Initialize() override;
  void SendEvent(const AnalyticsEvent& event) override;
  void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) override;

 private:
  std::vector<std::shared_ptr<IAnalyticsService>> _services;
};

}  // namespace Ostrel::Analytics
