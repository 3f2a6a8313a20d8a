#include "app/screens/ostrel_image_bundle_loader.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::App {
namespace {

const Platform::Registered<OstrelImageBundleLoader> registered;

}  // namespace

void OstrelImageBundleLoader::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  const auto* const services = ServiceLocator();
  if (!services || !services->AssetsLoader() || !_image) return;
  const auto file = services->DataRoot()->GraphicFilesCache().Convert(_bundleName);
  _image->LoadAssetAsync(*services->AssetsLoader(), file.ID);
}

void OstrelImageBundleLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
  fields(FIELDS(_bundleName));
}

}  // namespace Brannick::App
