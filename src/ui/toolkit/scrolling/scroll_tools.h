#pragma once

#include "platform/ui/axis.h"

namespace Platform {
class RectTransform;
class ScrollView;
}  // namespace Platform

// Functions for the normalized position at which a scroll view shows an object in its middle.
namespace Brannick::Ui::ScrollTools {

float GetHorizontalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target);
float GetVerticalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target);

// Converts a distance in units of the view to a fraction of the distance that can be scrolled.
// Returns 0 if nothing can be scrolled.
float NormalizeScrollDistance(const Platform::ScrollView& view, Platform::Axis axis,
                              float distance);

}  // namespace Brannick::Ui::ScrollTools
