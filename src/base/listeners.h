#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Base {

// The listeners of an event, in the order in which they were added. A loop over them uses the list
// as it was when the loop began. So a listener that is called may add and remove listeners, which
// takes effect in the next loop. It may even destroy the event.
template <class Listener>
class Listeners {
 public:
  using List = std::vector<Listener>;

  // Null if there has never been a listener. A snapshot never changes.
  std::shared_ptr<const List> Snapshot() const { return _list; }
  bool IsEmpty() const { return !_list || _list->empty(); }

  template <class Call>
  void ForEach(const Call& call) const {
    const std::shared_ptr<const List> all = _list;
    if (!all) return;
    for (const Listener& each : *all)
      call(each);
  }

  // Replaces the list by a copy that `edit` has changed.
  template <class Edit>
  void Change(const Edit& edit) {
    auto changed = _list ? std::make_shared<List>(*_list) : std::make_shared<List>();
    edit(*changed);
    _list = std::move(changed);
  }

 private:
  std::shared_ptr<const List> _list;
};

}  // namespace Base
