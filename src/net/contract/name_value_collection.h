#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Brannick::Net {

// Strings by name, in the order in which the names were first added. The case of names doesn't
// matter. Several values of one name become one string with commas between them.
class NameValueCollection {
 public:
  struct Entry {
    std::string Name;
    std::string Value;

    bool operator==(const Entry&) const = default;
  };

  void Add(std::string_view name, std::string_view value);
  template <class Values>
  void AddArray(std::string_view name, const Values& values) {
    for (const auto& value : values)
      Add(name, std::to_string(value));
  }

  // Null if there is none.
  const std::string* Find(std::string_view name) const;
  const std::vector<Entry>& Entries() const { return _entries; }
  bool IsEmpty() const { return _entries.empty(); }

 private:
  std::vector<Entry> _entries;
};

}  // namespace Brannick::Net
