// Code in docs/ that comes from a file names it, and stands there word for word:
//
//   ```cpp tests/platform/content/shop_test.cpp
#include <filesystem>
#include <regex>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

TEST(Docs, CodeStandsInTheFileThatItNames) {
  static const std::regex block("\n```cpp (\\S+)\n([^`]*)```");
  int count = 0;
  for (const auto& entry : fs::directory_iterator(ProjectFolder() / "docs")) {
    const std::string text = ReadText(entry.path());
    for (std::sregex_iterator each(text.begin(), text.end(), block), end; each != end; ++each) {
      ++count;
      const std::string code = ReadText(ProjectFolder() / (*each)[1].str());
      EXPECT_NE(code.find((*each)[2]), std::string::npos)
          << entry.path().filename() << " and " << (*each)[1] << " differ";
    }
  }
  EXPECT_GT(count, 0);
}

}  // namespace
