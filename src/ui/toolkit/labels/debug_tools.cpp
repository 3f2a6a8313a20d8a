/*
 * Passes a developer's text through or drops it. The local setting is read only if development
 * tools are enabled, so otherwise the services aren't touched.
 */
#include "ui/toolkit/labels/debug_tools.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "framework/core/kernel/code_statics.h"

namespace Brannick::Ui {

std::string DebugTools::ProcessDebugLabelString(std::string text) {
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools()) return {};
  const bool isAsked = SceneObject::Services().LocalData()->IsDebugInfoOnLabelsEnabled().Get();
  return isAsked ? std::move(text) : std::string();
}

}  // namespace Brannick::Ui
