#include "ui/toolkit/analytics_screens_sender.h"

#include "app/contract/service_locator.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AnalyticsScreensSender> registered;

}  // namespace

void AnalyticsScreensSender::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_event));
  fields.Call("Send", &AnalyticsScreensSender::Send);
}

void AnalyticsScreensSender::SendVisit(const std::string& place) {
  if (place.empty()) return;
  Services().Analytics()->SendEvent(
      Ostrel::Analytics::AnalyticsEvent("visited_panels").SetValue(place));
}

}  // namespace Brannick::Ui
