#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "screens/home/campaign.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

// The button that starts the next battle of the campaign.
class ButtonCampaign : public SceneObject {
 public:
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();

  Platform::Handle<TextSetter> _currentLevelText;
};

const Platform::Registered<ButtonCampaign> registered;

constexpr auto kCampaign = Tables::LevelType::Campaign;

}  // namespace

void ButtonCampaign::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Setup(); }}, true);
}

void ButtonCampaign::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Setup();
}

void ButtonCampaign::Setup() {
  _currentLevelText->SetText({CampaignNo()});
}

void ButtonCampaign::OnClick() {
  const auto& services = Services();
  const uint16_t next = CampaignNo();
  if (!services.DataRoot()->Levels().TryGetLevel(kCampaign, next)) {
    return Toast("T_NO_LVL_AVAILABLE");
  }
  services.BattleDataFactory()->GoToBattlePanel(kCampaign, next);
}

void ButtonCampaign::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_currentLevelText));
  fields.Press("OnClick", &ButtonCampaign::OnClick);
}

}  // namespace Brannick::Ui
