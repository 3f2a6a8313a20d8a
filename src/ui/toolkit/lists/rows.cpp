#include "ui/toolkit/lists/rows.h"

#include "platform/fields/class_info.h"
#include "platform/ui/label.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<Row> registered;
const Platform::Registered<Rows> registeredRows("Rows");

void Say(const Platform::Handle<Platform::Label>& label, std::string text) {
  if (!label) return;
  label->Object().SetActive(!text.empty());
  label->SetText(std::move(text));
}

}  // namespace

void Row::CustomAwake() {
  SceneObject::CustomAwake();
  if (_self) _self->OnClick().Add({this, &Row::Tap});
}

void Row::Clear() {
  Title("").Text("").Value("").OnTap({}).Choose(false);
}

Row& Row::Title(std::string text) {
  Say(_title, std::move(text));
  return *this;
}

Row& Row::Text(std::string text) {
  Say(_text, std::move(text));
  return *this;
}

Row& Row::Value(std::string text) {
  Say(_value, std::move(text));
  return *this;
}

Row& Row::OnTap(Action action) {
  _onTap = std::move(action);
  if (_self) _self->SetEnabled(_onTap != nullptr);
  return *this;
}

Row& Row::Choose(bool isChosen) {
  _isChosen = isChosen;
  if (_tick) _tick->SetActive(isChosen);
  return *this;
}

// Calls a copy of the action, because the action may fill the row again.
void Row::Tap() {
  if (const Action action = _onTap) action();
}

void Row::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_title, _text, _value));
  fields.Optional(FIELDS(_tick));
  fields.SameObject(FIELDS(_self));
}

}  // namespace Brannick::Ui
