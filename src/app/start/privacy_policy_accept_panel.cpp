/*
 * Records the player's consent in the local data and lets him open the policy first. Reading
 * neither accepts the policy nor closes the panel; only OnClickAccept does both.
 */
#include "app/start/privacy_policy_accept_panel.h"

#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "model/texts/localization.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<PrivacyPolicyAcceptPanel> registered;

}  // namespace

// Doesn't look at the stored consent, so the caller decides whether the panel is needed.
void PrivacyPolicyAcceptPanel::ChangeActive(bool isShown) {
  _visibleSwitch->SetState(isShown);
}

void PrivacyPolicyAcceptPanel::OnClickAccept() {
  ServiceLocator()->LocalData()->PrivacyPolicyAccepted().Set(true);
  ChangeActive(false);
}

void PrivacyPolicyAcceptPanel::OnClickRead() {
  // A translation can supply a policy address for each language. If the key has none, the panel's
  // own _policyLink is used.
  const std::string link =
      ServiceLocator()->Localization()->TryTranslate("URL_PRIVACY_POLICY").value_or(_policyLink);
  // Also shows the address, so that the player can type it if no program opens the link.
  _address->SetText(Platform::Host::Current().OpenLink(link));
}

void PrivacyPolicyAcceptPanel::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_visibleSwitch, _policyLink, _address));
  fields.Press("OnClickAccept", &PrivacyPolicyAcceptPanel::OnClickAccept);
  fields.Press("OnClickRead", &PrivacyPolicyAcceptPanel::OnClickRead);
}

}  // namespace Brannick::App
