#include "screens/progress/two_part_progress_bar.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TwoPartProgressBar> registered;

float WidthOf(const Platform::Handle<ProgressBar>& bar) {
  const auto* const rectangle = bar ? bar->Transform().AsRectangle() : nullptr;
  return rectangle ? rectangle->Size().X : 0;
}

// Returns which part of the bar is visible, from 0 to 1.
float SeenPart(const Platform::Handle<Platform::RectTransform>& viewport, float width) {
  return viewport && width > 0 ? std::min(viewport->Size().X / width, 1.0F) : 1;
}

}  // namespace

void TwoPartProgressBar::SetValue(float value) {
  _value = value;
  const float width = WidthOf(_bottomBar);
  const float seen = SeenPart(_bottomBarViewport, width);
  const float topWidth = WidthOf(_topBar);
  if (topWidth <= 0 || !_topBarViewport) {
    return _bottomBar->SetValue(value > 0 ? 1 - seen + seen * value : 0);
  }
  _topBar->SetValue(value);
  const float top = SeenPart(_topBarViewport, topWidth);
  const bool isBelow = value >= top && width > 0;
  _bottomBar->SetValue(isBelow ? 1 - seen + topWidth / width * (value - top) : 0);
}

void TwoPartProgressBar::Describe(Platform::Fields& fields) {
  ProgressBar::Describe(fields);
  fields(FIELDS(_bottomBar));
  fields.Optional(FIELDS(_topBar, _topBarViewport, _bottomBarViewport));
}

}  // namespace Brannick::Ui
