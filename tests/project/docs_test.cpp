// A code block in docs/ that quotes a file names that file, and must match it word for word:
//
//   ```cpp tests/platform/content/shop_test.cpp
#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

TEST(Docs, QuotedCodeMatchesItsFile) {
  // The first group is the path and the second the quoted code. A block that itself contains a
  // backtick doesn't match, so it isn't compared.
  static const std::regex block("\n```cpp (\\S+)\n([^`]*)```");
  int count = 0;
  for (const auto& entry : fs::directory_iterator(ProjectFolder() / "docs")) {
    const std::string text = ReadText(entry.path());
    for (std::sregex_iterator each(text.begin(), text.end(), block), end; each != end; ++each) {
      ++count;
      const std::string code = ReadText(ProjectFolder() / (*each)[1].str());
      // The quote may stand anywhere in the file, but must be one unbroken piece with the same
      // indentation and line ends. Code shortened in the middle fails.
      EXPECT_NE(code.find((*each)[2]), std::string::npos)
          << entry.path().filename() << " and " << (*each)[1] << " differ";
    }
  }
  // Without this, the test would pass if the pattern no longer matched a single block.
  EXPECT_GT(count, 0);
}

std::vector<fs::path> Docs() {
  std::vector<fs::path> files{ProjectFolder() / "README.md"};
  for (const auto& entry : fs::directory_iterator(ProjectFolder() / "docs")) {
    if (entry.path().extension() == ".md") files.push_back(entry.path());
  }
  return files;
}

// Returns the texts between backticks, except in code blocks.
std::vector<std::string> QuotedIn(const std::string& text) {
  static const std::regex block("```[^`]*```");
  static const std::regex quoted("`([^`\n]+)`");
  // Blocks go first, because their backticks could otherwise pair up with those of the prose and
  // quote the wrong text.
  const std::string prose = std::regex_replace(text, block, "");
  std::vector<std::string> names;
  for (std::sregex_iterator each(prose.begin(), prose.end(), quoted), end; each != end; ++each)
    names.push_back((*each)[1]);
  return names;
}

// Files are split into words without being parsed, so a name that only occurs in a comment or a
// string counts as existing. The text "_battle.Moves()" gives "_battle" and "Moves".
std::set<std::string> WordsOfCode() {
  static const std::set<fs::path> kinds{".h", ".cpp", ".fbs", ".tree", ".py", ".json", ".cmake"};
  std::set<std::string> words;
  for (const char* const folder : {"src", "tests", "content", "cmake"}) {
    for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / folder)) {
      if (!kinds.contains(entry.path().extension())) continue;
      std::string word;
      // The added space ends a word that stands at the very end of a file, which would be lost
      // otherwise.
      for (const char letter : ReadText(entry.path()) + " ") {
        // The cast is needed because std::isalnum is undefined for negative values, which bytes
        // outside ASCII can have as char.
        if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_') {
          word += letter;
        } else if (!word.empty()) {
          words.insert(std::exchange(word, {}));
        }
      }
    }
  }
  return words;
}

// Returns the paths of all files and folders that docs can name. Docs may leave out the first
// folders: "combat/heroes" is in src/battle.
std::vector<std::string> PathsOfProject() {
  // These two are written so that "./run" and "./test" pass the same comparison as other paths,
  // which looks for a slash followed by the quoted text.
  std::vector<std::string> paths{"/./run", "/./test"};
  const auto add = [&](const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      paths.push_back(entry.path().string());
  };
  for (const char* const folder : {"src", "tests", "content", "cmake", "tools", "docs", "bench"})
    add(ProjectFolder() / folder);
  add(BuildFolder() / "generated");
  add(BuildFolder() / "content/packed");
  return paths;
}

TEST(Docs, NameOnlyWhatExists) {
  // Words in capitals, such as NAME, are placeholders.
  static const std::regex path(
      "(\\./)?[a-z][a-z_0-9]*(/[A-Za-z_0-9.]+)*(/[A-Za-z_0-9.]+|\\.[a-z]+)");
  static const std::regex placeholder("(^|[^A-Za-z])[A-Z]{3,}($|[^A-Za-z])");
  // A name needs two capitals with a small letter somewhere between them. "CommandId" is checked,
  // but "Command" isn't, as it could be an ordinary word.
  static const std::regex name("\\bk?[A-Z]\\w*[a-z]\\w*[A-Z]\\w*");
  const std::set<std::string> words = WordsOfCode();
  const std::vector<std::string> paths = PathsOfProject();
  for (const fs::path& file : Docs()) {
    for (const std::string& quoted : QuotedIn(ReadText(file))) {
      if (std::regex_search(quoted, placeholder)) continue;
      // Only the first word can be a path, so the arguments of a quoted command are ignored.
      // Without a space, find returns npos and substr takes the whole text.
      const std::string first = quoted.substr(0, quoted.find(' '));
      if (std::regex_match(first, path) && !first.starts_with("build/")) {
        // The slash makes the match begin at a whole folder or file name: "combat/heroes" fits
        // "src/battle/combat/heroes", but not "src/noncombat/heroes".
        const auto isIt = [&](const std::string& each) { return each.ends_with("/" + first); };
        EXPECT_TRUE(std::ranges::any_of(paths, isIt)) << file.filename() << " names " << quoted;
      }
      for (std::sregex_iterator each(quoted.begin(), quoted.end(), name), end; each != end;
           ++each) {
        // Docs may write the field _mergeSwitch as "MergeSwitch".
        std::string field = "_" + each->str();
        field[1] = static_cast<char>(std::tolower(field[1]));
        EXPECT_TRUE(words.contains(each->str()) || words.contains(field))
            << file.filename() << " names " << quoted;
      }
    }
  }
}

}  // namespace
