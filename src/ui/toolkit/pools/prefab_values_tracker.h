#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

// Resets a used copy from a pool to the state in which it was created.
class PrefabValuesTracker : public ExtendedBehaviour {
 public:
  // Implemented by components that have more to reset.
  class IScriptReset {
   public:
    virtual ~IScriptReset() = default;
    virtual void ResetScript() = 0;
  };

  void ResetPrefab();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  // Calls `remember` for each component of type T below the root.
  template <class T, class Remember>
  void Track(const Remember& remember);

  Platform::Handle<Platform::GameObject> _root;  // if unset, this component's object

  // Set at run time, not by layouts.
  std::vector<Platform::Handle<IScriptReset>> _scriptsToReset;
  std::vector<Base::Callback<void()>> _valuesToReset;
};

}  // namespace Brannick::Ui
