#pragma once

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// Answers a question of badges and hints with yes or no.
class ConditionProvider : public SceneObject {
 public:
  virtual bool Condition() const { return false; }
};

// The layout has the answer.
class SerializableConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override { return _condition; }
  void Describe(Platform::Fields& fields) override;

 private:
  bool _condition = false;
};

}  // namespace Brannick::Ui
