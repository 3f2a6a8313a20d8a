#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

// Makes a used copy from a pool look like a new one: it keeps how all of it was at the beginning.
class PrefabValuesTracker : public ExtendedBehaviour {
 public:
  // Implemented by components that have more to put back.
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
  // Takes down a value of each component of the class, for all below the root.
  template <class T, class Remember>
  void Track(const Remember& remember);

  Platform::Handle<Platform::GameObject> _root;  // its own object unless it is set

  // At run time.
  std::vector<Platform::Handle<IScriptReset>> _scriptsToReset;
  std::vector<Base::Callback<void()>> _valuesToReset;
};

}  // namespace Brannick::Ui
