#include "platform/content/drawn_parts.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "platform/content/content_error.h"
#include "platform/content/content_syntax.h"
#include "platform/content/parsed_files.h"
#include "platform/content/tree_reader.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

// Parses each part once a run, since many trees use the same parts.
class ParsedParts : public RuntimeSystem {
 public:
  struct Part {
    std::string File;
    std::shared_ptr<const std::vector<ContentObject>> Objects;  // null if there is no such file
  };

  const Part& Get(std::string_view name) {
    const PackedFiles& files = Host::Current().Packed();
    if (_folder != files.Folder().native()) {
      _parts.clear();
      _folder = files.Folder().native();
    }
    const auto known = _parts.find(name);
    if (known != _parts.end()) return known->second;
    std::string file = DrawnParts::FileOf(name);
    auto objects = ParsePackedFile(file);
    return _parts.emplace(name, Part{std::move(file), std::move(objects)}).first->second;
  }

 private:
  std::string _folder;  // the folder that the parts come from
  std::map<std::string, Part, std::less<>> _parts;
};

// Whether the object's size is the same in every parent.
bool HasOwnSize(const GameObject& object) {
  const RectTransform* const rectangle = object.Transform().AsRectangle();
  return rectangle && rectangle->AnchorMin() == rectangle->AnchorMax();
}

}  // namespace

std::string DrawnParts::FileOf(std::string_view part) {
  return "templates/Parts/" + std::string(part) + ".tree";
}

std::string DrawnParts::FileOf(const ClassInfo& type) {
  return FileOf(type.ShortName());
}

bool DrawnParts::AddTo(GameObject& object, std::string_view name, OpenParts& open,
                       const TreeReader* asking) {
  const ParsedParts::Part& part = Runtime::Current().System<ParsedParts>().Get(name);
  if (!part.Objects || part.Objects->empty()) return false;
  if (asking && asking->IsReading(part.File)) return false;
  // If the layout places the object, the transform of the part doesn't count.
  const bool keepsPlace = !open.Unplaced.contains(&object);
  OpenParts added =
      TreeReader(part.File, object.Scene(), asking).ReadInto(object, *part.Objects, keepsPlace);
  if (added.Unplaced.erase(&object) == 0) open.Unplaced.erase(&object);
  open.Add(std::move(added));
  return true;
}

Component* DrawnParts::AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                             const TreeReader* asking) {
  const bool isUnplaced = open.Unplaced.contains(&object);
  if (!AddTo(object, type.ShortName(), open, asking)) return nullptr;
  // Only the size of the part's transform counts, since each screen has its own position for the
  // part.
  if (isUnplaced && open.Unplaced.insert(&object).second && HasOwnSize(object)) {
    open.Sized.insert(&object);
  }
  for (const auto& component : object.Components()) {
    if (type.IsInstance(*component)) return component.get();
  }
  const ParsedParts::Part& part = Runtime::Current().System<ParsedParts>().Get(type.ShortName());
  throw ContentError(part.File, part.Objects->front().Line,
                     "the object has no component " + std::string(type.ShortName()));
}

}  // namespace Platform
