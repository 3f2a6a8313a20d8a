/*
 * Registers the component type with the platform and describes its three limits as fields, after
 * the fields of the base component.
 */
#include "framework/services/assets/assets_config.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Ostrel::Vantic::Assets {
namespace {

const Platform::Registered<AssetsConfig> registered;

}  // namespace

void AssetsConfig::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_maxConcurrentAssetsLoading, _maxConcurrentAssetsDownloading,
                _waitFramesBeforeAssetUnloadAndUpdate));
}

}  // namespace Ostrel::Vantic::Assets
