#pragma once

#include "platform/scene/handle.h"
#include "ui/toolkit/bars/progress_bar.h"

namespace Brannick::Ui {

// A long way of which only pieces are seen: the beginning of the top bar and the end of the bottom
// bar, as much of each as its viewport is wide. The bottom bar goes on where the top one ends.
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
