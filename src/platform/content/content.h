#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/effects/asset.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene.h"

namespace Platform {

// Scenes, templates and downloaded layouts are texts that describe trees of objects. All of them
// are called layouts here: see ParseContent for their syntax. Everything that a layout leaves out
// is created automatically. If a layout has any mistake, a ContentError says where and why, and
// nothing is created.

// Adds the objects of a layout to the scene.
void ReadScene(std::string_view text, std::string_view file, Scene& scene);
// Packed scenes are in the files "scenes/NAME.tree".
bool HasPackedScene(std::string_view name);
void ReadPackedScene(Scene& scene);

// Adds the only object of a layout, below the parent or as a root of the active scene.
GameObject& ReadObject(std::string_view text, std::string_view file, GameObject* parent = nullptr);
// Like ReadObject, but for a packed template. Unlike Template::Instantiate, this makes no copy.
GameObject& ReadTemplate(std::string_view path, GameObject* parent = nullptr);

// Fills a record from a text that has its fields in braces, written as in a component.
void ReadRecord(std::string_view text, std::string_view file, const Description& description,
                void* record);
template <RecordField T>
void ReadRecord(std::string_view text, std::string_view file, T& record) {
  ReadRecord(text, file, RecordDescription<T>(), &record);
}

// An inactive object that is there to be copied. The path "UI/Alert" stands for the packed file
// "templates/UI/Alert.tree". If there is no such file yet, the template is a component of the class
// Alert with everything that it needs.
class Template final : public Asset {
 public:
  Template() = default;
  // Reads a downloaded layout.
  static std::shared_ptr<Template> Read(std::string_view text, std::string name);
  // Throws if there is no template with that path, or if it has a mistake.
  static std::shared_ptr<Template> Load(std::string_view path);

  // Reads the object when it is first requested.
  GameObject& Object();
  // Returns a copy, which is active if its parent is.
  GameObject& Instantiate(GameObject* parent = nullptr) { return Copy(Object(), parent); }

 private:
  Scene _scene{"Template"};
};

}  // namespace Platform
