// Finds faults in layouts before a player opens the screen.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <set>

#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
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

// Finds parts that cover others. Parts without a position share the whole area of their parent, so
// they may cover parts that have one.
std::string FindCovered(const GameObject& object) {
  std::string found;
  std::vector<const RectTransform*> unplaced;
  std::vector<const RectTransform*> placed;
  for (const auto& child : object.Children()) {
    found += FindCovered(*child);
    const AutoPart* const part = child->Get<AutoPart>();
    ListThings(*child, part && part->IsInRow() ? unplaced : placed);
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

// Adds the objects that a value refers to, also within lists and records.
void AddUsed(const FieldType& type, const void* value, std::set<const GameObject*>& used) {
  if (type.Kind == FieldKind::Reference) {
    const EngineObject* const target = static_cast<const HandleBase*>(value)->Target();
    const auto* const component = dynamic_cast<const Component*>(target);
    used.insert(component ? &component->Object() : dynamic_cast<const GameObject*>(target));
  } else if (type.Kind == FieldKind::List) {
    for (size_t i = 0; i < type.List->Count(value); ++i)
      AddUsed(*type.Element, type.List->At(const_cast<void*>(value), i), used);
  } else if (type.Kind == FieldKind::Record) {
    for (const Field& field : type.Record().Fields)
      AddUsed(*field.Type, field.In(value), used);
  }
}

// Finds empty objects that no component refers to, and texts that nobody has placed. Their names
// are probably misspelt, so that the automatic layout has made or placed something else instead.
std::string FindMisspelt(const GameObject& root) {
  std::set<const GameObject*> used;
  for (const auto* const component : root.GetAllInChildren<Component>(true)) {
    for (const Field& field : component->Description().Fields)
      AddUsed(*field.Type, field.In(component), used);
  }
  std::string found;
  for (const auto* const transform : root.GetAllInChildren<Transform>(true)) {
    const GameObject& object = transform->Object();
    const bool isEmpty = object.Components().size() == 1 && object.ChildCount() == 0;
    if (isEmpty && !used.contains(&object)) found += object.Path() + " is empty and unused\n";
    const AutoPart* const part = object.Get<AutoPart>();
    if (part && part->IsInRow() && part->Kind() == AutoKind::Text) {
      found += object.Path() + " is a text without a place\n";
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
    ReadScene(files.ReadText(file), file, scene);
    for (const auto& root : scene.Roots())
      flaws += FindCovered(*root) + FindMissingPictures(*root);
    // Parts may have empty objects, which the layouts that use them fill.
    if (file.starts_with("templates/UI/")) flaws += FindMisspelt(*scene.Roots().front());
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
