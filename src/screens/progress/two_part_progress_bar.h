#pragma once

#include "platform/scene/handle.h"
#include "ui/toolkit/bars/progress_bar.h"

namespace Brannick::Ui {

// A long progress bar that is shown in two pieces: first the beginning of the top bar, then the end
// of the bottom bar. Viewports hide the rest of both bars.
class TwoPartProgressBar : public ProgressBar {
 public:
  float Value() const override { return _value; }
  void SetValue(float value) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<ProgressBar> _topBar;
  Platform::Handle<Platform::RectTransform> _topBarViewport;
  Platform::Handle<ProgressBar> _bottomBar;
  Platform::Handle<Platform::RectTransform> _bottomBarViewport;

  // Set at run time, not by layouts.
  float _value = 0;
};

}  // namespace Brannick::Ui
