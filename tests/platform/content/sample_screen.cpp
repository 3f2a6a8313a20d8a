#include "sample_screen.h"

#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"

namespace Platform::SampleScreen {
namespace {

const Registered<Caption, Gauge, BarGauge, Spawner, Switch, LevelSlot, Scroller, LevelScreen>
    registered;
const DefaultClass<Gauge, BarGauge> defaultGauge;

}  // namespace

void Caption::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_text, _color));
  fields.Call("SetText", &Caption::SetText);
}

void BarGauge::Describe(Fields& fields) {
  Gauge::Describe(fields);
  fields(FIELDS(_value, _fill));
}

void SpawnerConfig::Describe(Fields& fields) {
  fields.Template(FIELDS(Template));
  fields.Rows(FIELDS(Rows));
  fields(FIELDS(PoolName, Parameter));
}

void Spawner::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_config, _onSpawned));
}

void Switch::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_state));
  fields.PerState(FIELDS(_states));
}

void Prize::Describe(Fields& fields) {
  fields(FIELDS(Name, Count));
}

void LevelSlot::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_level, _screen));
  fields.Optional(FIELDS(_hint));
}

void Scroller::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_window, _content, _onScrolled));
}

void Scroller::Arrange(UnplacedObjects& open) {
  if (!open.erase(&_content->Object())) return;
  _content->Object().SetParent(&_window->Object(), false);
  _content->SetSize({300, 2000});
}

void LevelScreen::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_hero, _speed, _indentation, _offset, _format, _tags, _clips, _title, _progress,
                _scroller, _icons, _prizes, _startButton, _onClosed, _speedSwitch));
  fields.SpawnerOf<LevelSlot>(FIELDS(_slots));
  fields.SameObject(FIELDS(_group));
  fields.Optional(FIELDS(_customHint));
  fields.Call("OnScrolled", &LevelScreen::OnScrolled, _scroller, "_onScrolled");
  fields.Call("OnSpawned", &LevelScreen::OnSpawned, _slots, "_onSpawned");
  fields.Call("OpenTab", &LevelScreen::OpenTab);
  fields.Press("Close", &LevelScreen::Close);
  fields.Press("OnClickStart", &LevelScreen::OnClickStart, _startButton);
  fields.Call("SetSpeed", &LevelScreen::SetSpeed);
}

}  // namespace Platform::SampleScreen
