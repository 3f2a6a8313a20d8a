#include "ui/toolkit/tutorials/tutorial_tag.h"

#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

constexpr int kRaisedOrder = 7000;

// Ignores a component that `Deactivate` has destroyed in this frame, since it still exists until
// the frame ends.
template <class T>
T* FindLasting(const Platform::GameObject& object) {
  T* const found = object.Get<T>();
  return found && !found->IsDestroyed() ? found : nullptr;
}

const Platform::Registered<TutorialTag> registered;

}  // namespace

TutorialTag::~TutorialTag() = default;

ITutorialManager* TutorialTag::Tutorials() {
  return Services().TutorialManager();
}

void TutorialTag::CustomAwake() {
  SceneObject::CustomAwake();
  if (_currentTag.empty()) _currentTag = _tag;
  _afterSetup = _afterSetup || _registerOnEnable;
  if (ITutorialManager* const tutorials = Tutorials()) {
    tutorials->StepChanged.SubscribeOnceAsWeak({this, &TutorialTag::OnStepChanged});
  }
}

void TutorialTag::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_registerOnEnable) Announce();
}

void TutorialTag::OnStepChanged(const Ostrel::Core::EventArgs&) {
  if (_afterSetup) Announce();
}

void TutorialTag::SetupTag(std::string_view id) {
  _currentTag = _tag + std::string(id);
  _afterSetup = true;
  Announce();
}

void TutorialTag::Announce() {
  if (ITutorialManager* const tutorials = Tutorials()) tutorials->RegisterTag(*this);
}

void TutorialTag::OnClick() {
  if (ITutorialManager* const tutorials = Tutorials()) tutorials->TutorialTagSelected(*this);
}

void TutorialTag::Activate(bool force) {
  const ITutorialManager* const tutorials = Tutorials();
  if (_activated || (!force && (!tutorials || tutorials->HandTag() != _currentTag))) return;
  _activated = true;
  _canvas = FindLasting<Platform::Canvas>(Object());
  _canvasCreated = !_canvas;
  if (_canvasCreated) _canvas = &Object().Add<Platform::Canvas>();
  _rayCaster = FindLasting<Platform::RayCaster>(Object());
  _graphicRaycasterCreated = !_rayCaster;
  if (_graphicRaycasterCreated) _rayCaster = &Object().Add<Platform::RayCaster>();
  _overrideSorting = _canvas->OverridesSorting();
  _sortingOrder = _canvas->SortingOrder();
  _sortingLayerId = _canvas->SortingLayerId();
  _canvas->SetOverridesSorting(true);
  _canvas->SetSortingOrder(kRaisedOrder);
  _canvas->SetSortingLayerName("Tutorial");
}

void TutorialTag::Deactivate() {
  if (!std::exchange(_activated, false)) return;
  if (_graphicRaycasterCreated) Platform::Destroy(_rayCaster.Get());
  if (_canvasCreated || !_canvas) return Platform::Destroy(_canvas.Get());
  _canvas->SetOverridesSorting(_overrideSorting);
  _canvas->SetSortingOrder(_sortingOrder);
  _canvas->SetSortingLayerId(_sortingLayerId);
}

void TutorialTag::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_tag, _registerOnEnable, _updateHandOnUpdate));
  fields.SameObject(FIELDS(_transform));
  fields.Call("OnClick", &TutorialTag::OnClick);
}

}  // namespace Brannick::Ui
