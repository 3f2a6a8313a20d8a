#pragma once

#include <string>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::App {

// Shows a downloadable picture that the layout names.
class OstrelImageBundleLoader : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  std::string _bundleName;
};

}  // namespace Brannick::App
