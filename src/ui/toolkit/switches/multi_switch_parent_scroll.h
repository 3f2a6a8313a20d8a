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

// Says for each state to which view the drags go that a scroll view leaves to others.
class MultiSwitchParentScrollParentSnap : public MultiSwitchWithArray<ScrollRectSetupData> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const ScrollRectSetupData& parents, bool value, Mode animationMode) override;

 private:
  Platform::Handle<ScrollRectEx> _targetScrollRect;
};

}  // namespace Brannick::Ui
