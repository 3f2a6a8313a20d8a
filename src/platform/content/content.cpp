#include "platform/content/content.h"

#include "platform/content/arrangement.h"
#include "platform/content/auto_fill.h"
#include "platform/content/content_error.h"
#include "platform/content/content_syntax.h"
#include "platform/content/drawn_parts.h"
#include "platform/content/parsed_files.h"
#include "platform/content/tree_reader.h"
#include "platform/device/host.h"

namespace Platform {
namespace {

// Builds everything in a separate, inactive scene, so that nothing is left of it if the text turns
// out to be wrong.
void Build(const std::vector<ContentObject>& objects, std::string_view file, Scene& aside,
           const GameObject* outer) {
  OpenParts open = TreeReader(file, aside).Read(objects);
  AutoFill(open, outer).Fill(aside);
  Arrange(aside, open);
}

void Build(std::string_view text, std::string_view file, Scene& aside, const GameObject* outer) {
  Build(ParseContent(text, file), file, aside, outer);
}

GameObject& OnlyRoot(const Scene& scene, std::string_view file) {
  if (scene.Roots().size() == 1) return *scene.Roots().front();
  throw ContentError(file, 1, "expected exactly one object");
}

std::string SceneFile(std::string_view name) {
  return "scenes/" + std::string(name) + ".tree";
}

std::string ClassAtEndOf(std::string_view path) {
  return std::string(path.substr(path.rfind('/') + 1));
}

GameObject& BuildTemplate(std::string_view path, Scene& aside, const GameObject* outer) {
  const ClassInfo* const type = ClassInfo::Find(ClassAtEndOf(path));
  std::string file = "templates/" + std::string(path) + ".tree";
  auto objects = ParsePackedFile(file);
  if (!objects && type) {
    file = DrawnParts::FileOf(*type);
    objects = ParsePackedFile(file);
  }
  if (objects) {
    Build(*objects, file, aside, outer);
  } else if (type) {
    const std::string name = QuoteContent(ClassAtEndOf(path));
    Build("object " + name + " { " + name + " {} }", file, aside, outer);
  } else {
    throw ContentError(file, 1,
                       "neither this file nor the class " + ClassAtEndOf(path) + " exists");
  }
  return OnlyRoot(aside, file);
}

// Moves the object below the parent, or to the roots of the active scene.
GameObject& Put(GameObject& object, GameObject* parent) {
  if (parent) {
    object.SetParent(parent, false);
  } else {
    object.MakeRoot(Runtime::Current().ActiveScene(), false);
  }
  return object;
}

}  // namespace

void ReadScene(std::string_view text, std::string_view file, Scene& scene) {
  Scene aside(scene.Name());
  Build(text, file, aside, nullptr);
  while (!aside.Roots().empty())
    aside.Roots().front()->MakeRoot(scene, false);
}

bool HasPackedScene(std::string_view name) {
  return Host::Current().Packed().Has(SceneFile(name));
}

void ReadPackedScene(Scene& scene) {
  const std::string file = SceneFile(scene.Name());
  ReadScene(Host::Current().Packed().ReadText(file), file, scene);
}

GameObject& ReadObject(std::string_view text, std::string_view file, GameObject* parent) {
  Scene aside{std::string(file)};
  Build(text, file, aside, parent);
  return Put(OnlyRoot(aside, file), parent);
}

GameObject& ReadTemplate(std::string_view path, GameObject* parent) {
  Scene aside{std::string(path)};
  return Put(BuildTemplate(path, aside, parent), parent);
}

void ReadRecord(std::string_view text, std::string_view file, const Description& description,
                void* record) {
  Scene aside{std::string(file)};
  TreeReader(file, aside).ReadRecord(ParseContentRecord(text, file), description, record);
}

std::shared_ptr<Template> Template::Read(std::string_view text, std::string name) {
  auto made = std::make_shared<Template>();
  Build(text, name, made->_scene, nullptr);
  OnlyRoot(made->_scene, name);
  made->SetName(std::move(name));
  return made;
}

std::shared_ptr<Template> Template::Load(std::string_view path) {
  auto found = NamedAssets::Get<Template>(path);
  found->Object();
  return found;
}

GameObject& Template::Object() {
  if (_scene.Roots().empty()) {
    Scene aside(Name());
    BuildTemplate(Name(), aside, nullptr).MakeRoot(_scene, false);
  }
  return *_scene.Roots().front();
}

}  // namespace Platform
