/*
 * Runs one update routine for a badge and starts it afresh when the badge awakes or gets a new end
 * time. Setup stores the time before it calls Refresh, so that the new routine sees it.
 */
#include "ui/toolkit/badges/badge.h"

#include "app/contract/service_locator.h"
#include "framework/core/threading/coroutine_runner.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<Badge> registered;

}  // namespace

void Badge::CustomAwake() {
  SceneObject::CustomAwake();
  // If Setup hasn't been called yet, the end time is still 0 here, and overrides must cope with
  // that.
  Refresh();
}

void Badge::Setup(int64_t endTimestamp) {
  _endTimestamp = endTimestamp;
  Refresh();
}

void Badge::Refresh() {
  _updating.Stop();
  _updating = Services().CoroutineRunner()->Run(COR_Update(), this);
}

Platform::Routine Badge::COR_Update() {
  // Makes this function a coroutine that ends at once.
  co_return;
}

void Badge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
  fields.Call("OnClick", &Badge::OnClick);
}

}  // namespace Brannick::Ui
