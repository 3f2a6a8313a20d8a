/*
 * Registers a switch whose entries each pair an outer scroll view with an outer snap. When an
 * entry is switched on, `SetObject` writes its pair into the one scroll view in
 * `_targetScrollRect`.
 */
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

struct ScrollRectSetupData {
  Platform::Handle<ScrollRectEx> _parentScroll;
  Platform::Handle<ScrollRectSnap> _parentSnap;

  void Describe(Platform::Fields& fields);
};

// Changes the parents to which a scroll view passes the drags that it doesn't use itself.
class MultiSwitchParentScrollParentSnap : public MultiSwitchWithArray<ScrollRectSetupData> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const ScrollRectSetupData& object, bool value, Mode) override;

 private:
  Platform::Handle<ScrollRectEx> _targetScrollRect;
};

const Platform::Registered<MultiSwitchParentScrollParentSnap> registered;

}  // namespace

void ScrollRectSetupData::Describe(Platform::Fields& fields) {
  fields.Optional(FIELDS(_parentScroll, _parentSnap));
}

void MultiSwitchParentScrollParentSnap::SetObject(const ScrollRectSetupData& object, bool value,
                                                  Mode) {
  // An entry that is switched off writes nothing, so the order of the on and off calls doesn't
  // matter and the last pair stays until another entry is switched on.
  if (!value || !_targetScrollRect) return;
  // Null is passed on as well, so an entry without parents clears those that an earlier entry has
  // set.
  _targetScrollRect->SetParentScroll(object._parentScroll.Get());
  _targetScrollRect->SetParentSnap(object._parentSnap.Get());
}

void MultiSwitchParentScrollParentSnap::Describe(Platform::Fields& fields) {
  MultiSwitchWithArray::Describe(fields);
  fields.PerState(FIELDS(_objects));
  fields.SameObject(FIELDS(_targetScrollRect));
}

}  // namespace Brannick::Ui
