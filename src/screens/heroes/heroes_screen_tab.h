#pragma once

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// A page of the heroes tab.
class HeroesScreenTab : public SceneObject {
 public:
  virtual void Open() {}
  virtual void Close() {}
  virtual void OnSortButtonPressed() = 0;
};

}  // namespace Brannick::Ui
