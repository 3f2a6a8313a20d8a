#include "ui/toolkit/scrolling/multi_switch_parent_scroll_parent_snap.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MultiSwitchParentScrollParentSnap> registered;

}  // namespace

void ScrollRectSetupData::Describe(Platform::Fields& fields) {
  fields.Optional(FIELDS(_parentScroll, _parentSnap));
}

void MultiSwitchParentScrollParentSnap::SetObject(const ScrollRectSetupData& object, bool value,
                                                  Mode) {
  if (!value || !_targetScrollRect) return;
  _targetScrollRect->SetParentScroll(object._parentScroll.Get());
  _targetScrollRect->SetParentSnap(object._parentSnap.Get());
}

void MultiSwitchParentScrollParentSnap::Describe(Platform::Fields& fields) {
  MultiSwitchWithArray::Describe(fields);
  fields.PerState(FIELDS(_objects));
  fields.SameObject(FIELDS(_targetScrollRect));
}

}  // namespace Brannick::Ui
