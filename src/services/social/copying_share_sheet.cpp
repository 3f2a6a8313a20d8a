/*
 * Hands the text to the copy function and confirms a successful copy with a toast.
 */
#include "services/social/copying_share_sheet.h"

#include "app/contract/panels_manager.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"

namespace Brannick {

void CopyingShareSheet::Open(const Ostrel::Vantic::Ports::SharedText& text) {
  const auto* const services = SceneObject::ServiceLocator();
  // Copying comes first, so it happens even without services.
  if (!_copy(text.Text) || !services || !services->PanelsManager()) return;
  services->PanelsManager()->Toast("T_SHARE_COPIED");
}

}  // namespace Brannick
