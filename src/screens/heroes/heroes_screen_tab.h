#pragma once

#include "app/contract/scene_object.h"

namespace Brannick::Ui {

// One of the pages that the screen of the heroes has.
class HeroesScreenTab : public SceneObject {
 public:
  virtual void Open() {}
  virtual void Close() {}
  virtual void OnSortButtonPressed() = 0;
};

}  // namespace Brannick::Ui
