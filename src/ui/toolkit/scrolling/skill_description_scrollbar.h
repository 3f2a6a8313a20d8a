#pragma once

#include "app/contract/extended_behaviour.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class ScrollView;
}

namespace Brannick::Ui {

class MultiSwitch;

// Shows by two arrows where a scrolled text goes on.
class SkillDescriptionScrollbar : public ExtendedBehaviour {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void OnPositionChanged(Platform::Vector2 position);

  Platform::Handle<Platform::ScrollView> _scroll;
  Platform::Handle<MultiSwitch> _upArrow;
  Platform::Handle<MultiSwitch> _downArrow;
  bool _upIsZero = false;  // the text begins at position 0, not at 1
};

}  // namespace Brannick::Ui
