#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

using Platform::Vector2;

// Draws over the corners of a picture, so that the picture looks as round as the plate around it.
class RoundCorners : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override {
    const Platform::Rect area = Rectangle().Rect();
    const float radius = std::min({_radius, area.Width / 2, area.Height / 2});
    for (const float right : {0.0F, 1.0F}) {
      for (const float top : {0.0F, 1.0F}) {
        const Vector2 corner{area.X + right * area.Width, area.Y + top * area.Height};
        const Vector2 inwards{1 - 2 * right, 1 - 2 * top};
        std::vector<Vector2> corners{corner};
        for (int i = 0; i <= kSteps; ++i) {
          const float turn = std::numbers::pi_v<float> / 2 * static_cast<float>(i) / kSteps;
          corners.push_back({corner.X + inwards.X * radius * (1 - std::sin(turn)),
                             corner.Y + inwards.Y * radius * (1 - std::cos(turn))});
        }
        drawing.Add(Platform::Drawing::Shape{.Corners = corners, .Fill = DrawnColor()});
      }
    }
  }
  bool StaysInside() const override { return true; }
  void Describe(Platform::Fields& fields) override {
    Graphic::Describe(fields);
    fields(FIELDS(_radius));
  }

 private:
  static constexpr int kSteps = 8;

  float _radius = 17;
};

const Platform::Registered<RoundCorners> registered;

}  // namespace
}  // namespace Brannick::Ui
