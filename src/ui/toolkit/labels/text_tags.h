#pragma once

#include <string_view>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/pointer_event.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

// Follows the links of texts: "panel:Missions;tab:2" opens the second tab of the missions.
class TextTags {
 public:
  explicit TextTags(const ServiceLocator& serviceLocator) : _serviceLocator(serviceLocator) {}

  // Does nothing if there is no such panel.
  void GoToTag(std::string_view tag) const;

 private:
  const ServiceLocator& _serviceLocator;
};

// Lets the player tap the links of a text.
class TextWithLinkTagsHandler : public SceneObject, public Platform::IPointerClickHandler {
 public:
  void OnPointerClick(Platform::PointerEvent& event) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::Label> _textWithTags;
};

}  // namespace Brannick::Ui
