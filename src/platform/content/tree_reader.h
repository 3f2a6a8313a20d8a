#pragma once

#include <string_view>
#include <vector>

#include "platform/content/content_syntax.h"
#include "platform/content/open_parts.h"
#include "platform/content/tree_paths.h"

namespace Platform {

class ClassInfo;
class Component;
class Description;
class GameObject;
class Scene;
struct EventBinding;
struct FieldType;

// Builds the objects of a layout in an inactive scene: first all objects and components, then their
// fields, so that references find everything.
class TreeReader {
 public:
  // For a part, `asking` is the reader of the layout that uses it.
  TreeReader(std::string_view file, Scene& scene, const TreeReader* asking = nullptr)
      : _file(file), _scene(scene), _asking(asking) {}

  // Whether this reader, or a reader that is waiting for it, is reading the file.
  bool IsReading(std::string_view file) const;

  // Throws ContentError. The objects that were created until then can't be used.
  OpenParts Read(const std::vector<ContentObject>& objects);
  // Like Read, but for a layout with a single object, which is read into the existing object
  // `place`. That object may keep its own transform.
  OpenParts ReadInto(GameObject& place, const std::vector<ContentObject>& objects,
                     bool keepsTransform);
  // Fills a record that belongs to no component.
  void ReadRecord(const std::vector<ContentField>& fields, const Description& description,
                  void* record);

 private:
  struct Unfilled {
    GameObject* Object;
    // Null stands for the object's transform, which may be replaced before its fields are set.
    Component* Target;
    const ContentComponent* Source;
  };

  void MakeObject(const ContentObject& source, GameObject* parent);
  void Furnish(GameObject& object, const ContentObject& source, bool isDrawn = false);
  void FurnishComponents(GameObject& object, const ContentObject& source, bool isDrawn);
  void FurnishChildren(GameObject& object, const ContentObject& source, bool isDrawn);
  void DrawLike(GameObject& object, const ContentValue& part);
  OpenParts SetAllFields(std::vector<GameObject*> roots);
  bool DrawIfPlain(GameObject& object, const ContentObject& source,
                   const ContentComponent& component, const ClassInfo* type);
  void SetProperty(GameObject& object, const ContentField& property);
  void MakeComponent(GameObject& object, const ContentComponent& source, const ClassInfo* type);

  void SetFields(const Description& description, void* owner,
                 const std::vector<ContentField>& fields, std::string_view ownerName);
  void RefuseSecond(const std::vector<ContentField>& fields, const ContentField& field);
  void SetValue(const FieldType& type, void* to, const ContentValue& value);
  void SetReference(const FieldType& type, void* to, const ContentValue& value);
  Component* MakeWhereBare(const FieldType& type, const std::string& path);
  void SetList(const FieldType& type, void* to, const ContentValue& value);
  void SetEvent(const FieldType& type, void* to, const ContentValue& value);
  void SetBinding(const FieldType* passed, EventBinding& binding, const ContentValue& value);
  EngineObject& FindTarget(const ContentValue& value, const TreePaths::Fits& fits,
                           std::string_view wanted);
  void CountPart(int line);

  std::string_view _file;
  Scene& _scene;
  const TreeReader* _asking;
  TreePaths* _paths = nullptr;
  GameObject* _current = nullptr;              // the object whose components' fields are being set
  const GameObject* _withTransform = nullptr;  // the file's transform is ignored for this object
  std::vector<Unfilled> _components;
  size_t _partCount = 0;
  OpenParts _open;
};

}  // namespace Platform
