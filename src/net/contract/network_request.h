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

// The body of a POST request: a text with a content type, or a form with named parts.
struct PostBody {
  struct Part {
    std::string Name;
    std::string Value;
    // Only set for files.
    std::string FileName;
    std::string ContentType;
  };

  std::string Text = {};
  std::string ContentType = {};  // of the text; empty for a form
  std::vector<Part> Form = {};

  static PostBody Json(std::string text) { return {std::move(text), "application/json", {}}; }
};

// Notes on how one request was handled, for the error report if the request fails for good. They
// may be added on any thread.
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

// One request to a server. It is built on the main thread and not changed afterwards. A retry sends
// the same object again.
class INetworkRequest : public Base::Living {
 public:
  using Replacements = std::vector<std::pair<std::string, std::string>>;

  virtual ~INetworkRequest() = default;

  // The path that is added to the communicator's address.
  virtual std::string Endpoint() const = 0;
  // Only GET requests send their parameters.
  virtual const NameValueCollection& Parameters() const = 0;
  virtual const NameValueCollection& Headers() const = 0;
  // Whether the player's input is blocked until the request is finished.
  virtual bool IsBlocking() const { return false; }
  // The name of the table that the answer should contain; empty if no particular one is expected.
  virtual std::string_view AnswerTable() const { return {}; }
  // Placeholders in the communicator's address, with their values. If there are any, Endpoint()
  // isn't added to the address.
  virtual Replacements UrlPartReplacements() const { return {}; }
  // Null for a GET.
  virtual const PostBody* PostData() const { return nullptr; }

  Net::DebugLines& DebugData() const { return _debugData; }

 private:
  mutable Net::DebugLines _debugData;
};

// Requests are shared by the layers and jobs that handle them.
using RequestPointer = std::shared_ptr<const INetworkRequest>;

}  // namespace Brannick::Net
