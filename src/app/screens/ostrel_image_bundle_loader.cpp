/*
 * Turns a bundle name from the layout into a picture on screen. Each time the object is enabled,
 * the graphic files cache converts the name to a file, and the image is told to load that file's
 * ID through the assets loader.
 */
#include <string>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"

namespace Brannick::App {
namespace {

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

const Platform::Registered<OstrelImageBundleLoader> registered;

}  // namespace

void OstrelImageBundleLoader::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // Without an image there is nothing to fill, so the name is not even looked up.
  if (!_image) return;
  const auto& services = Services();
  const auto file = services.DataRoot()->GraphicFilesCache().Convert(_bundleName);
  // The load is asynchronous, so code that runs right after this must not count on the picture
  // being there.
  _image->LoadAssetAsync(*services.AssetsLoader(), file.ID);
}

void OstrelImageBundleLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
  fields(FIELDS(_bundleName));
}

}  // namespace Brannick::App
