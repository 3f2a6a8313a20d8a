// Finds faults in layouts before a player opens the screen.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <set>

#include "platform/content/arrangement.h"
#include "platform/content/auto_fill.h"
#include "platform/content/content_syntax.h"
#include "platform/content/tree_reader.h"
#include "platform/device/host.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/selectable.h"
#include "tests/support/paths.h"
#include "tests/support/platform/content_check.h"

namespace Platform {
namespace {

TEST(Layouts, AllClassesFindTheirDefaultParts) {
  EXPECT_EQ(FindMissingClasses(), "");
}

// Lists the object itself if it is a text, a button or a picture. Otherwise, lists those below it.
void ListThings(const GameObject& object, std::vector<const RectTransform*>& things) {
  const RectTransform* const place = object.Transform().AsRectangle();
  if (!object.IsActive() || !place) return;
  if (object.Get<Label>() || object.Get<Selectable>() || object.Get<Image>()) {
    return things.push_back(place);
  }
  for (const auto& child : object.Children())
    ListThings(*child, things);
}

// Finds parts that cover others. Parts whose position is open share the whole area of their parent,
// so they may cover parts that have a position.
std::string FindCovered(const GameObject& object, const UnplacedObjects& open) {
  std::string found;
  std::vector<const RectTransform*> unplaced;
  std::vector<const RectTransform*> placed;
  for (const auto& child : object.Children()) {
    found += FindCovered(*child, open);
    ListThings(*child, open.contains(child.get()) ? unplaced : placed);
  }
  for (const RectTransform* const part : unplaced) {
    for (const RectTransform* const thing : placed) {
      if (!part->BoundsIn(object.Transform()).Overlaps(thing->BoundsIn(object.Transform())))
        continue;
      found += part->Object().Path() + " has no place and covers " + thing->Object().Path() + '\n';
    }
  }
  return found;
}

// Finds pictures without a file. Players would see a square with the picture's name.
std::string FindMissingPictures(const GameObject& object) {
  const Image* const image = object.Get<Image>();
  const Sprite* const sprite = image ? image->Sprite().get() : nullptr;
  std::string found;
  if (sprite && !sprite->Texture()) {
    found = object.Path() + " shows " + sprite->Name() + ", which is no picture\n";
  }
  for (const auto& child : object.Children())
    found += FindMissingPictures(*child);
  return found;
}

// Adds the objects that a value of `from` refers to, also within lists and records, and the objects
// that contain them. References to the object itself or to an ancestor don't count.
void AddUsed(const GameObject& from, const FieldType& type, const void* value,
             std::set<const GameObject*>& used) {
  if (type.Kind == FieldKind::Reference) {
    const EngineObject* const target = static_cast<const HandleBase*>(value)->Target();
    const auto* const component = dynamic_cast<const Component*>(target);
    const auto* object = component ? &component->Object() : dynamic_cast<const GameObject*>(target);
    for (; object && !from.IsBelow(*object); object = object->Parent())
      used.insert(object);
  } else if (type.Kind == FieldKind::List) {
    for (size_t i = 0; i < type.List->Count(value); ++i)
      AddUsed(from, *type.Element, type.List->At(const_cast<void*>(value), i), used);
  } else if (type.Kind == FieldKind::Record) {
    for (const Field& field : type.Record().Fields)
      AddUsed(from, *field.Type, field.In(value), used);
  }
}

// Whether the names differ by one missing, wrong or additional letter, or by two swapped ones.
// Names with different numbers are no mistake.
bool IsTypo(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty() && a.front() == b.front()) {
    a.remove_prefix(1);
    b.remove_prefix(1);
  }
  while (!a.empty() && !b.empty() && a.back() == b.back()) {
    a.remove_suffix(1);
    b.remove_suffix(1);
  }
  if (a.size() == 2 && b.size() == 2) return a[0] == b[1] && a[1] == b[0];
  const std::string letters = std::string(a) + std::string(b);
  return a.size() <= 1 && b.size() <= 1 && letters.find_first_not_of("0123456789") == 0;
}

bool HaveSameClass(const GameObject& a, const GameObject& b) {
  return std::ranges::any_of(a.Components(), [&](const auto& component) {
    const ClassInfo& type = component->Class();
    return !type.IsTransform() && std::ranges::any_of(b.Components(), [&](const auto& other) {
      return &other->Class() == &type;
    });
  });
}

std::vector<const GameObject*> ObjectsIn(const Scene& scene) {
  std::vector<const GameObject*> objects;
  for (const auto& root : scene.Roots()) {
    for (const auto* const transform : root->GetAllInChildren<Transform>(true))
      objects.push_back(&transform->Object());
  }
  return objects;
}

// Finds objects that have the wrong name for the member that they are meant for, so that nothing
// refers to them. Either the name is misspelt, or the member was renamed and an object with its new
// name was created automatically.
std::string FindMisnamed(const Scene& scene, const std::vector<const GameObject*>& drawn) {
  std::set<const GameObject*> used;
  for (const GameObject* const object : ObjectsIn(scene)) {
    for (const auto& component : object->Components()) {
      for (const Field& field : component->Description().Fields)
        AddUsed(*object, *field.Type, field.In(component.get()), used);
    }
    Button* const button = object->Get<Button>();
    if (button && !button->OnClick().Bindings.empty()) used.insert(object);
  }
  std::string found;
  for (const GameObject* const object : drawn) {
    if (!object->Parent() || used.contains(object)) continue;
    if (object->Components().size() == 1 && object->ChildCount() == 0) {
      found += object->Path() + " is empty and unused\n";
    }
    for (const auto& other : object->Parent()->Children()) {
      const bool isCreated = std::ranges::find(drawn, other.get()) == drawn.end();
      if (!IsTypo(object->Name(), other->Name()) && !(isCreated && HaveSameClass(*object, *other)))
        continue;
      found += object->Path() + " is unused. Is it meant to be " + other->Name() + "?\n";
    }
  }
  return found;
}

// Reads a layout and ends the process, with 0 if the layout has no flaws.
[[noreturn]] void ReadAndExit(const PackedFiles& files, const std::string& file) {
  const Runtime runtime;
  Host::Current().UsePackedFiles(files.Folder());
  std::string flaws;
  try {
    Scene scene(file);
    OpenParts open = TreeReader(file, scene).Read(ParseContent(files.ReadText(file), file));
    const std::vector<const GameObject*> drawn = ObjectsIn(scene);
    AutoFill(open, nullptr).Fill(scene);
    // Parts without a class of their own are completed by the layouts that use them.
    if (ClassInfo::Find(scene.Roots().front()->Name())) flaws += FindMisnamed(scene, drawn);
    Arrange(scene, open);
    for (const auto& root : scene.Roots())
      flaws += FindCovered(*root, open.Unplaced) + FindMissingPictures(*root);
  } catch (const std::exception& error) {
    flaws = error.what();
  }
  if (!flaws.empty()) std::fprintf(stderr, "%s: %s\n", file.c_str(), flaws.c_str());
  std::_Exit(flaws.empty() ? 0 : 1);
}

// Reads each layout in a new process, because what one layout registers could hide a fault in
// another.
void ReadEachAndExit(const PackedFiles& files) {
  int count = 0;
  int flawed = 0;
  for (const char* const folder : {"scenes", "templates"}) {
    for (const std::string& file : files.List(folder)) {
      const pid_t reader = fork();
      if (reader == 0) ReadAndExit(files, file);
      int status = 1;
      const bool isOver = reader > 0 && waitpid(reader, &status, 0) == reader;
      if (!isOver || status != 0) ++flawed;
      ++count;
    }
  }
  std::_Exit(count > 0 && flawed == 0 ? 0 : 1);
}

// The readers are forked from a new process, because this one has already run other tests.
TEST(Layouts, PackedLayoutsHaveNoFlaws) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const PackedFiles files(BuildFolder() / "packed");
  EXPECT_EXIT(ReadEachAndExit(files), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace Platform
