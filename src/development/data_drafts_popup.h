#pragma once

#include <optional>
#include <set>
#include <string>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
class Toggle;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
template <class RowClass>
class ListOf;
}  // namespace Brannick::Ui

namespace Brannick::Development {

class DataDraftSlot : public SceneObject {
 public:
  struct Draft {
    std::string Name;
    bool IsSubscribed = false;
    bool IsOnServer = false;
  };

  void Setup(const Draft& draft);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Toggle> _subscribed;
  Platform::Handle<Ui::MultiSwitch> _isOnServer;
};
using DataDraftSlots = Ui::ListOf<DataDraftSlot>;

// Lets developers subscribe to drafts, which are test versions of the game's data. Its window is
// hidden until `Show`.
class DataDraftsPopup : public SceneObject {
 public:
  // Null while there are no screens.
  static DataDraftsPopup* Current() { return _current.Get(); }

  void Show();
  // Restarts the game if the subscriptions have changed.
  void Hide();
  void Refresh();
  void Choose(const std::string& name, bool isSubscribed);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  static inline Platform::Handle<DataDraftsPopup> _current;

  Platform::Handle<Platform::GameObject> _window;
  Platform::Handle<DataDraftSlots> _slots;
  bool _allowOnlyOne = true;

  // Set at run time, not by layouts.
  std::set<std::string> _initialSubscribedDrafts;
};

}  // namespace Brannick::Development
