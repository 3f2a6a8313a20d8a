#include "app/panels/unwritten_panel.h"

#include "base/format.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::App {
namespace {

const Platform::Registered<UnwrittenPanel> registered;

}  // namespace

std::shared_ptr<Platform::Template> UnwrittenPanel::MakeTemplate(Brannick::PanelType type) {
  return Platform::Template::Read(Base::Format(R"(
object "{0}" {{
  UnwrittenPanel {{ _type: {0} }}
  object "Name" {{ Label {{ _text: "{0}" }} }}
}})",
                                               type),
                                  std::string(Base::EnumText(type)));
}

void UnwrittenPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_type));
}

}  // namespace Brannick::App
