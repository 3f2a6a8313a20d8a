/*
 * Gives a scroll view a different parent scroll and parent snap for each state. The base class
 * calls `SetObject` for every entry when the state changes, and only the call for the selected
 * entry has an effect.
 */
#include "ui/toolkit/switches/multi_switch_parent_scroll.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MultiSwitchParentScrollParentSnap> registered;

}  // namespace

void MultiSwitchParentScrollParentSnap::SetObject(const ScrollRectSetupData& parents, bool value,
                                                  Mode) {
  // Calls that switch an entry off are ignored, so a state without an entry, such as -1, leaves
  // the last parents in place.
  if (!value || !_targetScrollRect) return;
  // Both are passed on even if a handle is empty, so an entry always stands for the whole pair.
  _targetScrollRect->SetParentScroll(parents._parentScroll.Get());
  _targetScrollRect->SetParentSnap(parents._parentSnap.Get());
}

void ScrollRectSetupData::Describe(Platform::Fields& fields) {
  fields.Optional(FIELDS(_parentScroll, _parentSnap));
}

void MultiSwitchParentScrollParentSnap::Describe(Platform::Fields& fields) {
  MultiSwitchWithArray::Describe(fields);
  fields(FIELDS(_objects));
  fields.SameObject(FIELDS(_targetScrollRect));
}

}  // namespace Brannick::Ui
