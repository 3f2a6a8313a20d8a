/*
 * Switches two arrows according to the vertical position of a scroll view. `CustomAwake`
 * subscribes to position changes, and `CustomStart` runs the same handler once with the current
 * position. The handler keeps no state: it derives both arrows from the position it is given, and
 * missing references are skipped.
 */
#include "app/contract/extended_behaviour.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/ui/scroll_view.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Shows with two arrows whether a scrolled text continues above or below.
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
  bool _upIsZero = true;  // whether the text begins at scroll position 0 instead of 1
};

const Platform::Registered<SkillDescriptionScrollbar> registered;

}  // namespace

void SkillDescriptionScrollbar::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_scroll)
    _scroll->OnPositionChanged().Add({this, &SkillDescriptionScrollbar::OnPositionChanged});
}

void SkillDescriptionScrollbar::CustomStart() {
  ExtendedBehaviour::CustomStart();
  // Sets the arrows for the initial position, so they don't have to wait for the first scrolling.
  if (_scroll) OnPositionChanged(_scroll->NormalizedPosition());
}

void SkillDescriptionScrollbar::OnPositionChanged(Platform::Vector2 position) {
  // These names hold for a text that begins at 1 and ends at 0. Between the two, both are true; a
  // position beyond an end counts as that end.
  const bool goesOnBelow = position.Y > 0;
  const bool goesOnAbove = position.Y < 1;
  // A text that begins at 0 swaps the two: at position 0 the up arrow gets false, which is state
  // 0, and the down arrow gets true, which is state 1.
  if (_upArrow) _upArrow->SetState(_upIsZero ? goesOnBelow : goesOnAbove);
  if (_downArrow) _downArrow->SetState(_upIsZero ? goesOnAbove : goesOnBelow);
}

void SkillDescriptionScrollbar::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_scroll));
  fields(FIELDS(_upArrow, _downArrow, _upIsZero));
}

}  // namespace Brannick::Ui
