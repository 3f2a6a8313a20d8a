// What is called later must not outlive the object that it works for.
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <regex>
#include <set>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// Each match in the client's sources that hold the word, by the file as includes name it. The
// server has its own ways.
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

// A `Reply` calls its handlers for one listener. Handed on, it would call those of somebody else,
// who may have gone: that is what `Sent` is for.
TEST(Callbacks, RepliesStayWithWhoeverHasSentTheRequest) {
  const std::regex handedOn(R"(\bReply(&| (?!(\w+::)?Send\()[\w:]+\()[^\n]*)");
  ForEachMatch("Reply", handedOn, [](const std::string& file, const std::smatch& found) {
    if (file.starts_with("app/contract/send.")) return;
    ADD_FAILURE() << file << ": " << found.str() << ": use Sent";
  });
}

// What only reckons with its arguments may be a `std::function`. What does something, or asks
// somebody, works for an object, and `Base::Callback` ends with that.
TEST(Callbacks, EndWithTheirOwners) {
  const std::set<std::string> others = {
      // On other threads an owner may go during the call. What runs there owns what it uses.
      "base/concurrent_event.h", "framework/core/threading/thread_pool.h",
      "framework/core/threading/thread_pool_thread.h", "framework/services/assets/asset_request.h",
      "platform/device/log.h", "platform/network/http_client.h",
      // These find all they need in the call, or bring it along.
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
