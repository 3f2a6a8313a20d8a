#pragma once

#include <string>

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// Tells the analytics services that the player visits a place. Layouts bind it to a button or an
// animation; a place whose name depends on what is shown there has a class of its own.
class AnalyticsScreensSender : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

  const std::string& Event() const { return _event; }
  virtual void Send() { SendVisit(_event); }
  // Nothing is sent for an empty name.
  static void SendVisit(const std::string& place);

 private:
  std::string _event;
};

}  // namespace Brannick::Ui
