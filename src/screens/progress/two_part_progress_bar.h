#pragma once

#include "platform/scene/handle.h"
#include "ui/toolkit/bars/progress_bar.h"

namespace Brannick::Ui {

// A long progress bar with only two visible pieces: the beginning of the top bar and the end of the
// bottom bar, each as wide as its viewport. The bottom bar continues where the top one ends.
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

  // At run time.
  float _value = 0;
};

}  // namespace Brannick::Ui
