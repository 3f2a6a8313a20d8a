#include "ui/toolkit/badges/collect_badge.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CollectBadge> registered;

}  // namespace

void CollectBadge::Setup(std::optional<Config> config) {
  if (_config && _config->Events) _config->Events->UnsubscribeFromEvents();
  _config = std::move(config);
  if (_config && _config->Events) {
    _config->Events->SubscribeToEvents({this, &CollectBadge::RefreshLater});
  }
  Refresh();
}

void CollectBadge::ResetState() {
  _done->SetState(false);
  _exclamation->SetState(false);
  _counter->SetState(false);
}

void CollectBadge::Refresh() {
  _isStale = false;
  ResetState();
  if (!_config) return _content->SetState(false);
  if (_config->DoneDelegate()) return Show(_done);
  if (_config->ExclamationDelegate()) return Show(_exclamation);
  const int32_t count = _config->CounterDelegate();
  if (count <= 0) return _content->SetState(false);
  _counterLabel->SetText(std::to_string(count));
  Show(_counter);
}

void CollectBadge::Show(const Mark& mark) const {
  _content->SetState(true);
  mark->SetState(true);
}

void CollectBadge::OnLateUpdate() {
  if (_isStale) Refresh();
}

void CollectBadge::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void CollectBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_content, _done, _exclamation, _counter, _counterLabel));
}

}  // namespace Brannick::Ui
