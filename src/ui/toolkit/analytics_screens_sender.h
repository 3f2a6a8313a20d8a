#pragma once

#include <string>

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// Reports to analytics that the player visits a place in the game. Layouts bind `Send` to a button
// or an animation. Subclasses are for places whose name depends on their content.
class AnalyticsScreensSender : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

  const std::string& Event() const { return _event; }
  virtual void Send() { SendVisit(_event); }
  // Sends nothing if the name is empty.
  static void SendVisit(const std::string& place);

 private:
  std::string _event;
};

}  // namespace Brannick::Ui
