#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class Material;
}  // namespace Platform

namespace Brannick::Ui {

// Turns pictures and texts grey, to show that something is locked.
class GreyOutOnEnableBehaviour : public ExtendedBehaviour {
 public:
  void ApplyGreyscale();
  void RevertGreyscale();
  const std::shared_ptr<Platform::Material>& GrayScaleMaterial() const {
    return _grayScaleMaterial;
  }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  std::vector<Platform::Handle<Ostrel::Vantic::OstrelImage>> _imagesToGreyOutOnLocked;
  std::vector<Platform::Handle<Platform::Label>> _textsToGreyOutOnLocked;
  std::string _grayscaleMaterialPropertyName = "_GrayscaleEffectAmount";
  std::shared_ptr<Platform::Material> _grayScaleMaterial;
  float _lockedQuestGreyScaleAmount = 1;
  bool _applyOnEnable = true;
  bool _revertOnDisable = false;

  // Set at run time, not by layouts.
  std::shared_ptr<Platform::Material> _replacementMaterial;
  std::vector<Platform::Color> _originalTextColors;
  bool _greyscaleApplied = false;
};

}  // namespace Brannick::Ui
