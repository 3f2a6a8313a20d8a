#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Base {

// The list behind every event: whoever listens, in the order of arrival. Each delivery walks the
// list as it was when it began, so meanwhile listeners may come and go, and the event itself may
// end: that counts from the next delivery on.
template <class Listener>
class Listeners {
 public:
  using List = std::vector<Listener>;

  // Null as long as nobody ever listened. It never changes.
  std::shared_ptr<const List> Snapshot() const { return _list; }
  bool IsEmpty() const { return !_list || _list->empty(); }

  template <class Call>
  void ForEach(const Call& call) const {
    const std::shared_ptr<const List> all = _list;
    if (!all) return;
    for (const Listener& each : *all)
      call(each);
  }

  // Edits a copy, which then takes the list's place.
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
