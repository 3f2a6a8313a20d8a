#pragma once

#include "platform/ui/axis.h"

namespace Platform {
class RectTransform;
class ScrollView;
}  // namespace Platform

// Where a scroll view has to go so that something is in its middle, as a normalized position.
namespace Brannick::Ui::ScrollTools {

float GetHorizontalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target);
float GetVerticalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target);

// A way in units of the view as a part of the way that can be scrolled; 0 when there is none.
float NormalizeScrollDistance(const Platform::ScrollView& view, Platform::Axis axis,
                              float distance);

}  // namespace Brannick::Ui::ScrollTools
