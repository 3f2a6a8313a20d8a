// Callbacks must not be called after the object that they work for is gone.
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <regex>
#include <set>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// Searches the client's source files that contain `word`, and calls `call` for each match of
// `pattern`. `file` is a path below src/. The server's files are left out, since other rules hold
// there.
void ForEachMatch(std::string_view word, const std::regex& pattern,
                  const std::function<void(const std::string& file, const std::smatch&)>& call) {
  for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / "src")) {
    const std::string file = fs::relative(entry.path(), ProjectFolder() / "src").generic_string();
    const std::string extension = entry.path().extension().string();
    if (file.starts_with("server/") || (extension != ".h" && extension != ".cpp")) continue;
    const std::string text = ReadText(entry.path());
    if (text.find(word) == text.npos) continue;
    for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
      call(file, *found);
  }
}

// A `Reply` only calls its handlers while the object that sent the request exists. If a function
// returned a Reply, its caller's handlers would depend on that object, too. So functions return
// `Sent`, for which the caller names its own object.
TEST(Callbacks, OnlyTheSenderUsesAReply) {
  const std::regex handedOn(R"(\bReply(&| (?!(\w+::)?Send\()[\w:]+\()[^\n]*)");
  ForEachMatch("Reply", handedOn, [](const std::string& file, const std::smatch& found) {
    if (file.starts_with("app/contract/send.")) return;
    ADD_FAILURE() << file << ": " << found.str() << ": use Sent";
  });
}

// A function that only computes something from its arguments may be a `std::function`. A function
// that returns nothing or takes no arguments works for an object. It must be a `Base::Callback`,
// which does nothing once that object is gone.
TEST(Callbacks, EndWithTheirOwners) {
  const std::set<std::string> others = {
      // The functions in these files run on other threads, where an owner could be destroyed during
      // the call. So they own what they use.
      "base/concurrent_event.h", "framework/core/threading/thread_pool.h",
      "framework/core/threading/thread_pool_thread.h", "framework/services/assets/asset_request.h",
      "platform/device/log.h", "platform/network/http_client.h",
      // The functions in these files use only their arguments and what they own.
      "platform/effects/texture.h", "platform/scene/game_object.h", "scripting/host_class.h"};
  const std::regex function(
      R"((const )?std::function<(void\([^;{}]*?\)|[\w:<>]+\(\))>([&*]?)[^\n]*)");
  ForEachMatch("std::function", function, [&](const std::string& file, const std::smatch& found) {
    const bool isForThisCall = found[3] == "*" || (found[1].matched && found[3] == "&");
    if (isForThisCall || others.contains(file)) return;
    ADD_FAILURE() << file << ": " << found.str() << ": use Base::Callback";
  });
}

}  // namespace
