#pragma once

#include <string>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class Renderer;
}

namespace Brannick::Ui {

// Gives several renderers their own colour, while they continue to share a material.
class SharedMaterialSetterColor : public ExtendedBehaviour {
 public:
  void SetPropertyValue(const Platform::Color& value) const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  std::vector<Platform::Handle<Platform::Renderer>> _renderers;
  std::string _propertyName = "_Color";
  bool _setOnAwakeDefaultValue = true;
  Platform::Color _propertyDefaultValue;
};

}  // namespace Brannick::Ui
