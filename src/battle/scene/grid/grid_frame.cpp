/*
 * Draws the board's plate from back to front: an outer box with a rim, a darker box inside it,
 * then a field for each slot. `Setup` gives the number of slots and their size, and `Draw` derives
 * the rest from these and the component's rectangle. Until `Setup` has given positive sizes,
 * `Draw` adds nothing.
 */
#include "battle/scene/grid/grid_frame.h"

#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {

namespace {

using Platform::Drawing;
using Platform::Rect;

const Platform::Registered<GridFrame> registered;

constexpr float kMargin = 13;

}  // namespace

void GridFrame::Setup(Battle::Point2Int size, float slotSize) {
  _size = size;
  _slotSize = slotSize;
}

void GridFrame::Draw(Drawing& drawing) const {
  const float width = _slotSize * static_cast<float>(_size.X);
  const float height = _slotSize * static_cast<float>(_size.Y);
  if (width <= 0 || height <= 0) return;
  const Rect area = Rectangle().Rect();
  // Centred across the rectangle, with its lower edge on the rectangle's lower edge. The margins
  // of the boxes extend beyond that edge.
  const Rect board{area.Center().X - width / 2, area.Y, width, height};
  const auto around = [&](float margin) {
    return Rect{board.X - margin, board.Y - margin, board.Width + 2 * margin,
                board.Height + 2 * margin};
  };
  drawing.Add(Drawing::Box{.Area = around(kMargin),
                           .Top = {0.29F, 0.33F, 0.56F, 1},
                           .Bottom = {0.2F, 0.23F, 0.43F, 1},
                           .Radius = 24,
                           .RimWidth = 3.5F,
                           .Rim = {0.106F, 0.086F, 0.188F, 1},
                           .Drop = 5,
                           .Alpha = drawing.Alpha()});
  // This box is 7 units smaller on each side, so a band of the outer box stays visible around it.
  drawing.Add(Drawing::Box{.Area = around(kMargin - 7),
                           .Top = {0.075F, 0.075F, 0.16F, 1},
                           .Bottom = {0.1F, 0.1F, 0.21F, 1},
                           .Radius = 18,
                           .Alpha = drawing.Alpha()});
  // With slots of 100 units the gap is 3.5, so the fields are 93 wide and 7 apart.
  const float gap = _slotSize * 0.035F;
  for (int32_t y = 0; y < _size.Y; ++y) {
    for (int32_t x = 0; x < _size.X; ++x) {
      drawing.Add(Drawing::Box{.Area = {board.X + _slotSize * static_cast<float>(x) + gap,
                                        board.Y + _slotSize * static_cast<float>(y) + gap,
                                        _slotSize - 2 * gap, _slotSize - 2 * gap},
                               .Top = {0.13F, 0.14F, 0.28F, 1},
                               .Bottom = {0.15F, 0.165F, 0.32F, 1},
                               .Radius = _slotSize * 0.17F,
                               .Alpha = drawing.Alpha()});
    }
  }
}

}  // namespace Brannick::BattleScene
