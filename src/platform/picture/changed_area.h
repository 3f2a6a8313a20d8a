#pragma once

#include <vector>

#include "platform/picture/display_list.h"

namespace Platform {

// Whole pixels, counted from the upper left corner.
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
  PixelArea With(const PixelArea& other) const;  // the smallest that holds both
};

// What the item can reach at most, whatever cuts it off.
PixelArea ReachOf(const DisplayList& list, const DisplayList::Item& item);

// Where the second picture may differ from the first one; nowhere when both are the same. The areas
// don't overlap.
std::vector<PixelArea> FindChanges(const DisplayList& before, const DisplayList& after);

}  // namespace Platform
