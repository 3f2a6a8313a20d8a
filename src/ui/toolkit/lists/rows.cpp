#include "ui/toolkit/lists/rows.h"

#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "ui/toolkit/bars/progress_bar.h"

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
  if (_button) _button->OnClick().Add({this, &Row::Press});
}

void Row::Clear() {
  Picture(nullptr).Title("").Text("").Value("").OnTap({}).Choose(false).Button("", {}, {});
  if (_progress) _progress->Object().SetActive(false);
}

Row& Row::Picture(std::shared_ptr<Platform::Sprite> picture) {
  if (!_picture) return *this;
  _picture->Object().SetActive(picture != nullptr);
  _picture->SetSprite(std::move(picture));
  return *this;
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

Row& Row::Progress(float part) {
  if (!_progress) return *this;
  _progress->Object().SetActive(true);
  _progress->SetValue(part);
  return *this;
}

Row& Row::Button(std::string text, Platform::ButtonLook look, Action action) {
  _onButton = std::move(action);
  if (!_button) return *this;
  _button->Object().SetActive(!text.empty());
  _button->SetLook(look);
  if (_buttonText) _buttonText->SetText(std::move(text));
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

// The action may fill the row anew.
void Row::Tap() {
  if (const Action action = _onTap) action();
}

void Row::Press() {
  if (const Action action = _onButton) action();
}

void Row::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_picture, _title, _text, _value, _progress, _button, _buttonText));
  fields.Optional(FIELDS(_tick));
  fields.SameObject(FIELDS(_self));
}

}  // namespace Brannick::Ui
