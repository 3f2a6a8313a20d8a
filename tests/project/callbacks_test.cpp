// What is called later must not outlive the object that it works for.
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// A `Reply` calls its handlers for one listener. Handed on, it would call those of somebody else,
// who may have gone: that is what `Sent` is for.
TEST(Callbacks, RepliesStayWithWhoeverHasSentTheRequest) {
  const std::regex handedOn(R"(\bReply(&| (?!(\w+::)?Send\()[\w:]+\().*)");
  for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / "src")) {
    const std::string file = fs::relative(entry.path(), ProjectFolder() / "src").generic_string();
    if (!entry.is_regular_file() || file.starts_with("server/")) continue;  // has its own `Reply`
    if (file.starts_with("app/contract/send.")) continue;
    const std::string text = ReadText(entry.path());
    std::smatch found;
    if (std::regex_search(text, found, handedOn)) {
      ADD_FAILURE() << file << ": " << found.str() << ": use Sent";
    }
  }
}

}  // namespace
