#include "ui/toolkit/screen/condition_provider.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ConditionProvider, SerializableConditionProvider> registered;

}  // namespace

void SerializableConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields(FIELDS(_condition));
}

}  // namespace Brannick::Ui
