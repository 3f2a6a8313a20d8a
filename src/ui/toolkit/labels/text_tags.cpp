/*
 * Turns a tap on a link in a label into the opening of a panel. The click handler looks up the
 * link under the pointer and passes its id to `GoToTag`, which splits it, checks the panel name
 * and asks the panels manager to open that panel. A tag that names no known panel is dropped
 * without a message.
 */
#include "ui/toolkit/labels/text_tags.h"

#include <vector>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TextWithLinkTagsHandler> registered;

// The parts are views into `tag`, so they are valid only as long as its characters. Both
// separators count the same: "panel:Missions;tab:2" gives "panel", "Missions", "tab" and "2".
std::vector<std::string_view> SplitTag(std::string_view tag) {
  std::vector<std::string_view> parts;
  for (size_t end = 0; end != std::string_view::npos; tag.remove_prefix(end + 1)) {
    end = tag.find_first_of(":;");
    parts.push_back(tag.substr(0, end));
    if (end == std::string_view::npos) break;
  }
  return parts;
}

// Returns Unknown if there is no such panel. `ParseEnum` alone accepts any number, and the name may
// come from outside.
PanelType ReadPanel(std::string_view name) {
  const auto type = Base::ParseEnum<PanelType>(name);
  return type && !Base::EnumName(*type).empty() ? *type : PanelType::Unknown;
}

}  // namespace

void TextTags::GoToTag(std::string_view tag) const {
  const auto parts = SplitTag(tag);
  if (parts.size() < 2 || parts[0] != "panel") return;
  const PanelType panel = ReadPanel(parts[1]);
  if (panel == PanelType::Unknown || !_serviceLocator.PanelsManager()) return;
  // Tabs count from 1. A missing or unreadable number becomes 0, which opens the panel without
  // choosing a tab.
  const int32_t tab =
      parts.size() >= 4 && parts[2] == "tab" ? Base::ParseWhole<int32_t>(parts[3]).value_or(0) : 0;
  _serviceLocator.PanelsManager()->Open(
      panel, {.Tab = tab >= 1 ? std::optional(PanelTab(tab)) : std::nullopt});
}

void TextWithLinkTagsHandler::CustomAwake() {
  SceneObject::CustomAwake();
  _textWithTags->SetRayCastTarget(true);
}

void TextWithLinkTagsHandler::OnPointerClick(Platform::PointerEvent& event) {
  const Platform::TextLink* const link = _textWithTags->LinkAt(event.Position);
  if (!link) return;
  const std::string tag = link->Id;  // a copy, since the text may be destroyed with the screen
  Services().TextTags()->GoToTag(tag);
}

void TextWithLinkTagsHandler::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_textWithTags));
}

}  // namespace Brannick::Ui
