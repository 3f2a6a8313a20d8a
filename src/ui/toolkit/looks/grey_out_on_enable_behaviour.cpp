#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"

#include "framework/core/engine/ostrel_image.h"
#include "platform/effects/material.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/math/hue.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<GreyOutOnEnableBehaviour> registered;

template <class T>
std::vector<Platform::Handle<T>> FindAllInChildren(const Platform::GameObject& object) {
  const auto found = object.GetAllInChildren<T>(true);
  return {found.begin(), found.end()};
}

}  // namespace

// If the layout lists no images or texts, all those below this object turn grey.
void GreyOutOnEnableBehaviour::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (!_imagesToGreyOutOnLocked.empty() || !_textsToGreyOutOnLocked.empty()) return;
  _imagesToGreyOutOnLocked = FindAllInChildren<Ostrel::Vantic::OstrelImage>(Object());
  _textsToGreyOutOnLocked = FindAllInChildren<Platform::Label>(Object());
}

void GreyOutOnEnableBehaviour::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  if (_applyOnEnable) ApplyGreyscale();
}

void GreyOutOnEnableBehaviour::CustomOnDisable() {
  ExtendedBehaviour::CustomOnDisable();
  if (_revertOnDisable) RevertGreyscale();
}

void GreyOutOnEnableBehaviour::ApplyGreyscale() {
  if (std::exchange(_greyscaleApplied, true)) return;
  if (!_replacementMaterial) {
    _replacementMaterial = _grayScaleMaterial
                               ? _grayScaleMaterial->Copy()
                               : std::make_shared<Platform::Material>("UI/Greyscale");
    _replacementMaterial->SetFloat(_grayscaleMaterialPropertyName, _lockedQuestGreyScaleAmount);
  }
  for (const auto& image : _imagesToGreyOutOnLocked) {
    if (image) image->SetMaterial(_replacementMaterial);
  }
  _originalTextColors.assign(_textsToGreyOutOnLocked.size(), {});
  for (size_t i = 0; i < _originalTextColors.size(); ++i) {
    const auto& text = _textsToGreyOutOnLocked[i];
    if (!text) continue;
    _originalTextColors[i] = text->Color();
    Platform::HueColor grey(text->Color());
    grey.Saturation = 1 - _lockedQuestGreyScaleAmount;
    text->SetColor(grey.ToColor());
  }
}

void GreyOutOnEnableBehaviour::RevertGreyscale() {
  if (!std::exchange(_greyscaleApplied, false)) return;
  for (const auto& image : _imagesToGreyOutOnLocked) {
    if (image) image->SetMaterial(nullptr);
  }
  for (size_t i = 0; i < _originalTextColors.size(); ++i) {
    if (_textsToGreyOutOnLocked[i]) _textsToGreyOutOnLocked[i]->SetColor(_originalTextColors[i]);
  }
}

void GreyOutOnEnableBehaviour::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_imagesToGreyOutOnLocked, _textsToGreyOutOnLocked));
  fields(FIELDS(_grayscaleMaterialPropertyName, _grayScaleMaterial, _lockedQuestGreyScaleAmount,
                _applyOnEnable, _revertOnDisable));
}

}  // namespace Brannick::Ui
