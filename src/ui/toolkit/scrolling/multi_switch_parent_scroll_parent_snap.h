#pragma once

#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

class ScrollRectEx;
class ScrollRectSnap;

struct ScrollRectSetupData {
  Platform::Handle<ScrollRectEx> _parentScroll;
  Platform::Handle<ScrollRectSnap> _parentSnap;

  void Describe(Platform::Fields& fields);
};

// Changes to whom a scroll view hands the drags that it has no use for.
class MultiSwitchParentScrollParentSnap : public MultiSwitchWithArray<ScrollRectSetupData> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const ScrollRectSetupData& object, bool value, Mode) override;

 private:
  Platform::Handle<ScrollRectEx> _targetScrollRect;
};

}  // namespace Brannick::Ui
