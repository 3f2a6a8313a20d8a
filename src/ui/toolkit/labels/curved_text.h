#pragma once

#include <cstdint>

#include "app/contract/extended_behaviour.h"
#include "platform/math/affine.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
struct TextCharacter;
}  // namespace Platform

namespace Brannick::Ui {

// Bends a text: each letter moves to its position on a curve, and turns with the curve.
class CurvedTextOnACurve : public ExtendedBehaviour {
 public:
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override { _forceUpdate = true; }
  // Returns true if the parameters have changed since the last call.
  virtual bool ParametersHaveChanged() = 0;
  // Returns the transform of a letter. `zeroToOnePos` is its position within the width of the text.
  virtual Platform::Affine ComputeTransformationMatrix(
      float zeroToOnePos, const Platform::Label& text,
      const Platform::TextCharacter& character) const = 0;

 private:
  void Bend() const;

  Platform::Handle<Platform::Label> _textComponent;

  // Set at run time, not by layouts.
  bool _forceUpdate = false;
  uint32_t _bentVersion = 0;
};

class CurvedTextOnACircle : public CurvedTextOnACurve {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  bool ParametersHaveChanged() override;
  Platform::Affine ComputeTransformationMatrix(
      float zeroToOnePos, const Platform::Label& text,
      const Platform::TextCharacter& character) const override;

 private:
  float _radius = 10;          // radius of the first line; the next lines are inside the circle
  float _arcDegrees = 90;      // angle that the text spans
  float _angularOffset = -90;  // angle of the middle of the text; -90 is the top

  // Set at run time, not by layouts.
  float _previousRadius = 0;
  float _previousArcDegrees = 0;
  float _previousAngularOffset = 0;
};

}  // namespace Brannick::Ui
