#pragma once

#include <cstdint>
#include <string>

#include "ui/toolkit/lists/template_spawner.h"

namespace Platform {
class Label;
}

// Labels that choose their text themselves.
namespace Brannick::Ui {

class TextSetter;

// Shows the position of a spawned copy: its index, or its row and column.
class SetTextAsSpawnedItemIndex : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TextSetter> _textToSet;
  bool _useRowAndColumnIndex = false;
  int32_t _offset = 0;
};

class VersionNumberBehaviour : public Platform::Component {
 public:
  void OnAwake() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _versionLabel;
};

// Shows which game server a developer has chosen.
class ServerTypeBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Handle<Platform::Label> _label;
};

// Stores the text of a warning, but doesn't show it.
class GenericWarningInfoBox : public ExtendedBehaviour {
 public:
  void Setup(std::string message) { _message = std::move(message); }
  const std::string& Message() const { return _message; }
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _message;
};

}  // namespace Brannick::Ui
