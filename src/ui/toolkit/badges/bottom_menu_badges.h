#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class CollectBadge;

// The badges of the main screen's menu.
class BottomMenuBadges : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  static bool IsExploreLocked();
  static bool IsExploreDone();
  static bool IsExploreNew();

  Platform::Handle<CollectBadge> _shopBadge;
  Platform::Handle<CollectBadge> _summonBadge;
  Platform::Handle<CollectBadge> _exploreBadge;
};

}  // namespace Brannick::Ui
