#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/effects/asset.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene.h"

namespace Platform {

// Scenes, templates and downloaded layouts are texts that describe trees of objects: see
// ParseContent for their form. Whatever a text leaves out is made to fit. A text that is wrong in
// any way throws a ContentError that says where and why, and leaves nothing behind.

// Adds the objects to the scene.
void ReadScene(std::string_view text, std::string_view file, Scene& scene);
// The same from the packed file "scenes/NAME.tree".
bool HasPackedScene(std::string_view name);
void ReadPackedScene(Scene& scene);

// Adds the only object of a text, below the parent or as a root of the active scene.
GameObject& ReadObject(std::string_view text, std::string_view file, GameObject* parent = nullptr);
// The same for the object of a packed template, of which only this one is needed: it is no copy.
GameObject& ReadTemplate(std::string_view path, GameObject* parent = nullptr);

// Fills a record from a text that has its fields in braces, as they stand in a component.
void ReadRecord(std::string_view text, std::string_view file, const Description& description,
                void* record);
template <RecordField T>
void ReadRecord(std::string_view text, std::string_view file, T& record) {
  ReadRecord(text, file, RecordDescription<T>(), &record);
}

// An object that is there to be copied, and sleeps itself. Named by a path, "UI/Alert", it comes
// from the packed file "templates/UI/Alert.tree"; if nobody has written that yet, it is one
// component of the class Alert with all that this needs.
class Template final : public Asset {
 public:
  Template() = default;
  // For a downloaded text.
  static std::shared_ptr<Template> Read(std::string_view text, std::string name);
  // Throws when there is none of that path, or a bad one.
  static std::shared_ptr<Template> Load(std::string_view path);

  // Read when it is first asked for.
  GameObject& Object();
  // A copy, awake if the place where it goes is.
  GameObject& Instantiate(GameObject* parent = nullptr) { return Copy(Object(), parent); }

 private:
  Scene _scene{"Template"};
};

}  // namespace Platform
