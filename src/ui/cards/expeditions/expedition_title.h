#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
struct ExpeditionCardSlot;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

// Shows the name and the picture of an expedition behind the portal.
class ExpeditionTitle : public SceneObject {
 public:
  void Setup(const Model::ExpeditionCardSlot& expedition) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
};

}  // namespace Brannick::Ui
