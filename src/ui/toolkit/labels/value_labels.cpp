/*
 * Fills labels with values that the components find themselves: the position of a spawned copy,
 * the version of the app and the type of the server. Each value is written once per spawn, awake
 * or enabling, and isn't watched afterwards.
 */
#include "ui/toolkit/labels/value_labels.h"

#include "app/contract/app_info.h"
#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SetTextAsSpawnedItemIndex, VersionNumberBehaviour, ServerTypeBehaviour,
                           GenericWarningInfoBox>
    registered;

}  // namespace

void SetTextAsSpawnedItemIndex::OnItemSpawned(const OnSpawnedMessageParams& parameters) {
  if (_useRowAndColumnIndex) {
    // The offset is added to both numbers. With an offset of 1, the copy at row 0 and column 2
    // passes 1 and 3, for "{0}" and "{1}".
    _textToSet->SetText({parameters.Row + _offset, parameters.Column + _offset});
  } else {
    _textToSet->SetText(std::to_string(parameters.ItemIndex + _offset));
  }
}

void SetTextAsSpawnedItemIndex::Describe(Platform::Fields& fields) {
  TemplateSpawnerConfigurableItem::Describe(fields);
  fields.SameObject(FIELDS(_textToSet));
  fields(FIELDS(_useRowAndColumnIndex, _offset));
}

void VersionNumberBehaviour::OnAwake() {
  _versionLabel->SetText(AppInfo::AppVersion());
}

void VersionNumberBehaviour::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields.SameObject(FIELDS(_versionLabel));
}

void ServerTypeBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // Read at each enabling, so a type chosen while the object was disabled appears when it is
  // enabled again.
  _label->SetText(Base::EnumText(Services().LocalData()->ServerType().Get()));
}

void ServerTypeBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_label));
}

void GenericWarningInfoBox::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_message));
}

}  // namespace Brannick::Ui
