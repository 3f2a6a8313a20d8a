#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/liveness.h"
#include "net/contract/name_value_collection.h"

namespace Brannick::Net {

// What a POST carries: one text of some type, or a form of named parts.
struct PostBody {
  struct Part {
    std::string Name;
    std::string Value;
    // Of files; a text part has neither.
    std::string FileName;
    std::string ContentType;
  };

  std::string Text = {};
  std::string ContentType = {};  // of the text; empty for a form
  std::vector<Part> Form = {};

  static PostBody Json(std::string text) { return {std::move(text), "application/json", {}}; }
};

// Lines that the layers append while they handle a request, from any thread. They are printed when
// it fails for good.
class DebugLines {
 public:
  void Add(std::string line) {
    const std::lock_guard lock(_lock);
    _lines.push_back(std::move(line));
  }
  std::vector<std::string> Lines() const {
    const std::lock_guard lock(_lock);
    return _lines;
  }

 private:
  mutable std::mutex _lock;
  std::vector<std::string> _lines;
};

// One call to a server. It is built once, on the main thread, and not changed afterwards; when it
// fails the same object is sent again.
class INetworkRequest : public Base::Living {
 public:
  using Replacements = std::vector<std::pair<std::string, std::string>>;

  virtual ~INetworkRequest() = default;

  // The path below the address of the communicator.
  virtual std::string Endpoint() const = 0;
  // Sent only by a GET.
  virtual const NameValueCollection& Parameters() const = 0;
  virtual const NameValueCollection& Headers() const = 0;
  // Whether the player has to wait for it.
  virtual bool IsBlocking() const { return false; }
  // The table that the answer is for; empty when there is none in particular.
  virtual std::string_view AnswerTable() const { return {}; }
  // When there are any, the whole address is the communicator's with these texts replaced.
  virtual Replacements UrlPartReplacements() const { return {}; }
  // Null for a GET.
  virtual const PostBody* PostData() const { return nullptr; }

  Net::DebugLines& DebugData() const { return _debugData; }

 private:
  mutable Net::DebugLines _debugData;
};

// Every call comes with its request; they are shared by the layers and jobs that handle them.
using RequestPointer = std::shared_ptr<const INetworkRequest>;

}  // namespace Brannick::Net
