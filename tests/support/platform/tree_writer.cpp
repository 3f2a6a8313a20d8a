/*
 * Turns a tree of objects into content text, leaving out fields that equal those of a new
 * component of the same class. A Writer first collects the operations that events call, and then
 * writes object by object. Value turns a field into text, where an empty string means that the
 * field is left out, and Join chooses between one line and several. The steps share the text, the
 * depth and the current object, so whatever raises the depth has to lower it again. Take moves the
 * text out and therefore comes last.
 */
#include "tests/support/platform/tree_writer.h"

#include <map>
#include <set>

#include "base/text.h"
#include "platform/content/content_syntax.h"
#include "platform/content/tree_paths.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/scene/scene_event.h"

namespace Platform {
namespace {

std::string Quote(std::string_view text) {
  return QuoteContent(Base::ReplaceInvalidUtf8(text));
}

class Writer {
 public:
  explicit Writer(const std::vector<GameObject*>& roots) : _paths(roots) {
    // Goes through all roots before anything is written, since a component can come earlier in the
    // tree than the event that calls it.
    for (const GameObject* const root : roots)
      NoteBindings(*root);
  }

  void Write(const GameObject& object) {
    if (object.IsDestroyed()) return;
    Line("object " + Quote(object.Name()) + " {");
    ++_depth;
    if (!object.IsActive()) Line("active: false");
    if (object.Layer() != 0) Line("layer: " + std::to_string(object.Layer()));
    for (const auto& component : object.Components())
      Write(*component);
    for (const auto& child : object.Children())
      Write(*child);
    --_depth;
    Line("}");
  }

  std::string Take() { return std::move(_text); }

 private:
  using Parts = std::vector<std::string>;

  void Line(std::string_view text) {
    _text.append(_depth * 2, ' ');
    _text.append(text) += '\n';
  }

  void Write(const Component& component) {
    if (component.IsDestroyed()) return;
    // Reference and Call pass this object to PathOf, so it has to be set before the fields are
    // written.
    _current = &component.Object();
    const std::string_view name = component.Class().UniqueName();
    const std::string start = IsContentWord(name) ? std::string(name) : Quote(name);
    Parts fields = Fields(component.Description(), &component, &FreshOne(component.Class()));
    // An operation that is meant to be called, but that no event in these trees calls, is written
    // as "Name: none", so the lack of a caller shows in the text.
    for (const Operation& operation : component.Description().Operations) {
      if (operation.By == Operation::Caller::Nobody) continue;
      const bool isBound = _bound.contains({&component, operation.Name});
      if (!isBound) fields.push_back(std::string(operation.Name) + ": none");
    }
    Line(start + ' ' + Join('{', fields, '}', start.size()));
  }

  void NoteBindings(const GameObject& object) {
    // Needed here too, since Call looks up paths from the current object while bindings are
    // collected.
    _current = &object;
    for (const auto& component : object.Components())
      NoteBindings(component->Description(), component.get());
    for (const auto& child : object.Children())
      NoteBindings(*child);
  }

  void NoteBindings(const Description& description, const void* owner) {
    for (const Field& field : description.Fields)
      NoteBindings(*field.Type, field.In(owner));
  }

  // Events can be inside of records and lists, so this goes down through both, in the same way as
  // Value does when it writes them.
  void NoteBindings(const FieldType& type, const void* value) {
    if (type.Kind == FieldKind::Record) {
      NoteBindings(type.Record(), value);
    } else if (type.Kind == FieldKind::List) {
      for (size_t i = 0; i < type.List->Count(value); ++i)
        NoteBindings(*type.Element, type.List->At(const_cast<void*>(value), i));
    } else if (type.Kind == FieldKind::Event) {
      for (const EventBinding& binding : static_cast<const SceneEventBase*>(value)->Bindings) {
        // A binding that Call can't write doesn't count, so its operation still gets "none".
        if (!Call(binding).empty()) _bound.emplace(binding.Target.Get(), binding.Operation);
      }
    }
  }

  // Returns a new component of this class, to compare fields with.
  const Component& FreshOne(const ClassInfo& type) {
    // One object per class is enough for all comparisons. The reference stays valid when further
    // classes are added, since a std::map doesn't move its elements.
    std::unique_ptr<Component>& fresh = _fresh[&type];
    if (!fresh) fresh = type.Create();
    return *fresh;
  }

  // Returns the fields of `owner` that differ from those of `fresh`, a new object of the same type.
  Parts Fields(const Description& description, const void* owner, const void* fresh) {
    Parts fields;
    // Nested values are laid out one level deeper than the braces around them. The caller joins
    // the fields after the depth is back, so the closing brace lines up with the start.
    ++_depth;
    for (const Field& field : description.Fields) {
      const std::string value = Value(*field.Type, field.In(owner), field.In(fresh), field.Unset);
      if (!value.empty()) fields.push_back(std::string(field.Name) + ": " + value);
    }
    --_depth;
    return fields;
  }

  // Joins the parts on one line if there is room, otherwise with a line for each.
  std::string Join(char open, const Parts& parts, char close, size_t used = 0) const {
    constexpr size_t lineLength = 100;
    constexpr size_t longestName = 24;
    if (parts.empty()) return {open, close};
    const std::string line = Base::Join(parts, ", ");
    // Reserves 24 characters for a name, as callers that pass no `used` don't know how long theirs
    // is. At depth 2, parts of 71 characters give 4 + 24 + 71 = 99 and stay on one line, while 72
    // give 100 and are split.
    const size_t length = _depth * 2 + std::max(used, longestName) + line.size();
    if (length < lineLength && line.find('\n') == std::string::npos) {
      return open == '{' ? "{ " + line + " }" : open + line + close;
    }
    const std::string indent = '\n' + std::string(_depth * 2, ' ');
    // The line breaks separate the parts here, so there are no commas.
    return open + (indent + "  ") + Base::Join(parts, indent + "  ") + indent + close;
  }

  // Returns an empty string if the value equals `fresh`. If `fresh` is null, the value is always
  // written.
  std::string Value(const FieldType& type, const void* value, const void* fresh, Unset unset) {
    switch (type.Kind) {
      case FieldKind::Reference:
        // An empty reference is left out only if there is a fresh value and the field is marked
        // Unset::None. In other cases "none" is written.
        return Reference(type, value, fresh && unset == Unset::None);
      case FieldKind::List:
        return List(type, value, fresh, unset);
      case FieldKind::Event:
        return Event(static_cast<const SceneEventBase*>(value)->Bindings, !fresh);
      case FieldKind::Record: {
        const Parts fields = Fields(type.Record(), value, fresh);
        return fields.empty() ? "" : Join('{', fields, '}');
      }
      default:
        return Scalar(type, value, fresh);
    }
  }

  static std::string Scalar(const FieldType& type, const void* value, const void* fresh) {
    const std::string text = PrintValue(type, value);
    // Compares the printed texts, so values that print alike count as equal.
    if (fresh && text == PrintValue(type, fresh)) return {};
    // Relies on the order of FieldKind: each kind between Vector2 and Rect gets parentheses, also
    // one that is added there later.
    if (type.Kind >= FieldKind::Vector2 && type.Kind <= FieldKind::Rect) return '(' + text + ')';
    const bool isText = type.Kind == FieldKind::Text || type.Kind == FieldKind::Custom;
    return isText || !IsContentWord(text) ? Quote(text) : text;
  }

  std::string Reference(const FieldType& type, const void* value, bool mayBeEmpty) {
    EngineObject* const target = static_cast<const HandleBase*>(value)->Target();
    const auto path = target ? _paths.PathOf(*target, *_current,
                                             [&](EngineObject& each) { return type.Accepts(each); })
                             : std::nullopt;
    // A target for which no path is found is treated like an empty reference.
    if (path) return Quote(*path);
    return mayBeEmpty ? "" : "none";
  }

  std::string List(const FieldType& type, const void* value, const void* fresh, Unset unset) {
    const ListAccess& list = *type.List;
    const size_t count = list.Count(value);
    if (count == 0) {
      // An empty list has to be written if leaving it out would mean something else: if a new
      // object has elements here, or if the field is filled when it is left out.
      const bool isSaid = !fresh || list.Count(fresh) > 0 || IsFilledWhenLeftOut(type, unset);
      return isSaid ? "[]" : "";
    }
    Parts elements;
    ++_depth;
    for (size_t i = 0; i < count; ++i) {
      void* const element = list.At(const_cast<void*>(value), i);
      const bool isRecord = type.Element->Kind == FieldKind::Record;
      // Records are compared with a fresh element, so they list only what differs, and an
      // unchanged one becomes {}. It can't be dropped, since the elements after it would move up.
      // Other elements are compared with nothing and so are written in full.
      elements.push_back(
          isRecord ? Join('{', Fields(type.Element->Record(), element, list.FreshElement()), '}')
                   : Value(*type.Element, element, nullptr, unset));
    }
    --_depth;
    std::string text = Join('[', elements, ']');
    // Writes the fresh list in the same way and compares the texts. This has to happen after the
    // depth is lowered, or the indentation would differ. Passing null ends the recursion after one
    // call.
    const bool isSame = fresh && list.Count(fresh) > 0 && text == List(type, fresh, nullptr, unset);
    return isSame ? "" : text;
  }

  std::string Event(const std::vector<EventBinding>& bindings, bool isAlwaysWritten) {
    Parts calls;
    for (const EventBinding& binding : bindings) {
      std::string call = Call(binding);
      if (!call.empty()) calls.push_back(std::move(call));
    }
    return calls.empty() && !isAlwaysWritten ? "" : Join('[', calls, ']');
  }

  // Returns an empty string if the binding can't be called.
  std::string Call(const EventBinding& binding) {
    if (!binding.Target) return {};
    const Operation* const operation =
        binding.Target->Description().FindOperation(binding.Operation);
    const auto path = _paths.PathOf(*binding.Target, *_current, [&](EngineObject& each) {
      auto* const component = dynamic_cast<Component*>(&each);
      return component && component->Description().FindOperation(binding.Operation);
    });
    if (!operation || !path) return {};
    const FieldType* const parameter = operation->Parameter;
    const bool passesNothing = binding.Passes == EventBinding::Passing::None;
    // A call without a value suits an operation without a parameter or with a text, for which
    // Argument writes an empty text. For other kinds there is nothing to write, so the binding is
    // left out.
    if (passesNothing && parameter && parameter->Kind != FieldKind::Text) return {};
    return Quote(*path) + '.' + binding.Operation + '(' + Argument(binding, *operation) + ')';
  }

  std::string Argument(const EventBinding& binding, const Operation& operation) {
    if (!operation.Parameter) return {};
    if (binding.Passes == EventBinding::Passing::None) return Quote("");
    if (binding.Passes == EventBinding::Passing::Value) return "value";
    if (operation.Parameter->Kind != FieldKind::Reference) return Quote(binding.FixedValue);
    return Reference(*operation.Parameter, &binding.FixedObject, false);
  }

  TreePaths _paths;
  const GameObject* _current = nullptr;  // whose components are being written
  // The views don't own the names, so the bindings that they come from have to outlive the Writer.
  std::set<std::pair<const Component*, std::string_view>> _bound;  // operations that events call
  std::map<const ClassInfo*, std::unique_ptr<Component>> _fresh;
  std::string _text;
  size_t _depth = 0;
};

}  // namespace

std::string WriteTree(const GameObject& root) {
  Writer writer({const_cast<GameObject*>(&root)});
  writer.Write(root);
  return writer.Take();
}

std::string WriteTree(const Scene& scene) {
  std::vector<GameObject*> roots;
  for (const auto& root : scene.Roots())
    roots.push_back(root.get());
  // One Writer for all roots, so that an event below one root can count as the caller of an
  // operation below another.
  Writer writer(roots);
  for (const auto& root : scene.Roots())
    writer.Write(*root);
  return writer.Take();
}

}  // namespace Platform
