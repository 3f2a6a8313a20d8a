// g++ 12 destroys some temporary objects of a co_await expression twice: structs made in braces,
// and the captures of lambdas. The compiler refuses to await such an object itself. If it is only
// an argument of a call inside the expression, this test finds it in the source text. Such objects
// must be made in a variable first.
#include <filesystem>
#include <regex>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// Returns the co_await expressions that contain a brace, up to that brace. Braces that begin the
// body of a condition, as in WaitUntil, are allowed.
std::vector<std::string> FindBraces(const std::string& source) {
  static const std::regex comment("//[^\n]*");
  static const std::regex condition(R"(Wait(Until|While)\(\s*\[[^\]]*\]( ?\(\))?( mutable)?\s*$)");
  const std::string code = std::regex_replace(source, comment, "");
  std::vector<std::string> found;
  for (size_t at = code.find("co_await "); at != code.npos; at = code.find("co_await ", at + 1)) {
    const size_t end = code.find_first_of(";{", at);
    if (end == code.npos || code[end] == ';') continue;
    const std::string expression = code.substr(at, end - at);
    if (!std::regex_search(expression, condition)) found.push_back(expression);
  }
  return found;
}

TEST(Routines, AwaitNothingMadeInBraces) {
  EXPECT_EQ(FindBraces("co_await NextFrame(); if (x) {}  // co_await {}\n"
                       "co_await WaitUntil([this] { return _isOpen; });\n"
                       "co_await WaitSeconds(Length({text, 1}));\n"
                       "co_await WaitFrames(Count([text] { return text; }));\n"),
            (std::vector<std::string>{"co_await WaitSeconds(Length(",
                                      "co_await WaitFrames(Count([text] "}));

  for (const char* folder : {"src", "tests"}) {
    for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / folder)) {
      const fs::path& file = entry.path();
      if (file.filename() == "routines_test.cpp") continue;
      if (file.extension() != ".h" && file.extension() != ".cpp") continue;
      for (const std::string& expression : FindBraces(ReadText(file))) {
        ADD_FAILURE() << fs::relative(file, ProjectFolder()).string() << ": " << expression
                      << "{...: create the object in braces as a variable first";
      }
    }
  }
}

}  // namespace
