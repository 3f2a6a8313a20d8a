/*
 * Draws a rounded bar just below the lower edge of this object's rectangle for each span that the
 * linked enemies object reports. The spans are read again at every draw, so no copy of them can go
 * stale here.
 */
#include "battle/scene/enemies/covered_columns.h"

#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/items/item_picture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<CoveredColumns> registered;

constexpr float kHeight = 11;
constexpr float kGap = 3;  // to the neighbour's bar, at each side

}  // namespace

void CoveredColumns::Draw(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  for (const VanticEnemiesHeroes::Covered& covered : _enemies->CoveredColumns()) {
    const Platform::Color& color = ColorOf(covered.Color);
    // Left and Right are used without conversion, so they must already be in this object's
    // coordinates. A span from 0 to 150 gives a bar from 3 to 147, 144 wide. Spans must be wider
    // than 6.
    drawing.Add(Platform::Drawing::Box{.Area = {covered.Left + kGap, area.Y - kHeight,
                                                covered.Right - covered.Left - 2 * kGap, kHeight},
                                       .Top = Platform::Lerp(color, {1, 1, 1, 1}, 0.4F),
                                       .Bottom = color,
                                       .Radius = kHeight / 2,
                                       .RimWidth = 2.5F,
                                       .Rim = {0.106F, 0.086F, 0.188F, 1},
                                       .Alpha = drawing.Alpha()});
  }
}

void CoveredColumns::Describe(Platform::Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_enemies));
}

}  // namespace Brannick::BattleScene
