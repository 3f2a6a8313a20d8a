/*
 * Bends the letters of a label onto a circle, and does so again only after a change. Each late
 * update compares the curve's parameters and the label's version with those of the last bend. If
 * they differ, `Bend` restores the flat text and moves each visible letter by the transform that
 * the subclass computes.
 */
#include "ui/toolkit/labels/curved_text.h"

#include <cmath>
#include <numbers>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CurvedTextOnACircle> registered;

constexpr float kRadiansPerDegree = std::numbers::pi_v<float> / 180;

}  // namespace

void CurvedTextOnACurve::OnLateUpdate() {
  if (!_textComponent) return;
  // Called even if an update is forced, because it also stores the parameters. Otherwise the next
  // frame would report the same change again.
  const bool hasChanged = ParametersHaveChanged();
  if (!_forceUpdate && !hasChanged && _textComponent->Version() == _bentVersion) return;
  _forceUpdate = false;
  Bend();
  // Read after bending, so that a version change made by the bending itself doesn't cause another
  // bend.
  _bentVersion = _textComponent->Version();
}

void CurvedTextOnACurve::Bend() const {
  Platform::Label& text = *_textComponent;
  // Without this, letters that are already bent would be bent again.
  text.PutCharactersBack();
  const Platform::Rect bounds = text.TextBounds();
  for (size_t i = 0; i < text.CharacterCount(); ++i) {
    const Platform::TextCharacter& character = text.Characters()[i];
    if (!character.IsVisible()) continue;
    auto corners = character.Corners;
    // The pivot lies on the baseline, so letters of different heights stand on the same curve.
    const Platform::Vector2 middle{(corners[0].X + corners[2].X) / 2, character.Baseline};
    // A text without width goes to the middle of the arc, which also avoids a division by zero.
    const float part = bounds.Width > 0 ? (middle.X - bounds.X) / bounds.Width : 0.5F;
    const Platform::Affine place = ComputeTransformationMatrix(part, text, character);
    for (Platform::Vector2& corner : corners)
      corner = place(corner - middle);
    text.MoveCharacter(i, corners);
  }
}

void CurvedTextOnACurve::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_textComponent));
}

bool CurvedTextOnACircle::ParametersHaveChanged() {
  const bool hasChanged = _radius != _previousRadius || _arcDegrees != _previousArcDegrees ||
                          _angularOffset != _previousAngularOffset;
  _previousRadius = _radius;
  _previousArcDegrees = _arcDegrees;
  _previousAngularOffset = _angularOffset;
  return hasChanged;
}

Platform::Affine CurvedTextOnACircle::ComputeTransformationMatrix(
    float zeroToOnePos, const Platform::Label& text,
    const Platform::TextCharacter& character) const {
  // With the default fields, positions 0, 0.5 and 1 give -135, -90 and -45 degrees.
  const float angle = ((zeroToOnePos - 0.5F) * _arcDegrees + _angularOffset) * kRadiansPerDegree;
  const float radius =
      _radius - text.Lines().front().Extent.Top() * static_cast<float>(character.Line);
  // At -90 degrees the turn is 0, so the letter stands upright at (0, radius). At -45 degrees it
  // is -45, which tilts the letter along the right side.
  const float turn = -angle - 90 * kRadiansPerDegree;
  return {.X = {std::cos(turn), std::sin(turn)},
          .Y = {-std::sin(turn), std::cos(turn)},
          .Origin = {std::cos(angle) * radius, -std::sin(angle) * radius}};
}

void CurvedTextOnACircle::Describe(Platform::Fields& fields) {
  CurvedTextOnACurve::Describe(fields);
  fields(FIELDS(_radius, _arcDegrees, _angularOffset));
  fields.Animated("_radius", _radius);
  fields.Animated("_arcDegrees", _arcDegrees);
  fields.Animated("_angularOffset", _angularOffset);
}

}  // namespace Brannick::Ui
