/*
 * Fills named places of a screen with parts registered elsewhere. Add keeps one sorted list for
 * the whole program, and each ScreenPlace, on awaking, creates the parts whose Place equals its
 * name. Parts added later don't appear in places that are already awake.
 */
#include "app/contract/screen_place.h"

#include <algorithm>

#include "platform/content/content.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Brannick {
namespace {

const Platform::Registered<ScreenPlace> registered;

void Fill(Platform::RectTransform& part) {
  // With the anchors in opposite corners, a size delta of zero means exactly the parent's size.
  part.SetAnchors({0, 0}, {1, 1});
  part.SetAnchoredPosition({});
  part.SetSizeDelta({});
}

}  // namespace

std::vector<ScreenPlace::Part>& ScreenPlace::AllParts() {
  // Created on first use, so Add also works during static initialization.
  static std::vector<Part> parts;
  return parts;
}

// Parts with the same order are sorted by name, since source files register their parts in an
// undefined order.
void ScreenPlace::Add(Part part) {
  const auto rank = [](const Part& any) { return std::pair(any.Order, any.Class->Name()); };
  auto& parts = AllParts();
  parts.insert(std::ranges::upper_bound(parts, rank(part), {}, rank), part);
}

void ScreenPlace::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  for (const Part& part : AllParts()) {
    if (part.Place != _name) continue;
    const std::string path = "Parts/" + std::string(part.Class->ShortName());
    auto& object = Platform::ReadTemplate(path, &Object());
    if (_isFilled) Fill(*object.Transform().AsRectangle());
    if (_standIn) _standIn->SetActive(false);
  }
}

void ScreenPlace::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_name, _isFilled));
  fields.Optional(FIELDS(_standIn));
}

}  // namespace Brannick
