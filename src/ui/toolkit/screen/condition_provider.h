#pragma once

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// A condition on which badges and hints are shown.
class ConditionProvider : public SceneObject {
 public:
  virtual bool Condition() const { return false; }
};

// A condition that the layout sets.
class SerializableConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override { return _condition; }
  void Describe(Platform::Fields& fields) override;

 private:
  bool _condition = false;
};

}  // namespace Brannick::Ui
