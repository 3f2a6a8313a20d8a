#pragma once

#include <vector>

#include "platform/picture/display_list.h"

namespace Platform {

// A rectangle of whole pixels, counted from the upper left corner. Right and Bottom are exclusive.
struct PixelArea {
  int Left = 0;
  int Top = 0;
  int Right = 0;
  int Bottom = 0;

  bool operator==(const PixelArea&) const = default;
  int Width() const { return Right - Left; }
  int Height() const { return Bottom - Top; }
  bool IsEmpty() const { return Left >= Right || Top >= Bottom; }
  bool Misses(const PixelArea& other) const {
    return Left >= other.Right || other.Left >= Right || Top >= other.Bottom || other.Top >= Bottom;
  }
  PixelArea Within(const PixelArea& other) const;
  PixelArea With(const PixelArea& other) const;  // the smallest area that contains both
};

// Returns the area that the item can cover at most, ignoring its clips.
PixelArea ReachOf(const DisplayList& list, const DisplayList::Item& item);

// Returns the areas in which the second picture may differ from the first one. They don't overlap,
// and there are none if both pictures are the same.
std::vector<PixelArea> FindChanges(const DisplayList& before, const DisplayList& after);

}  // namespace Platform
