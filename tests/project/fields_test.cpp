// A reference that a component doesn't list in its Describe is left out by scenes and copies. That
// is right for what it finds at run time, and a comment above such members says so:
//
//   // At run time.
//   Platform::Handle<Popup> _popup;
#include <filesystem>
#include <regex>
#include <sstream>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// The names in all lists of fields.
std::string ListedNames(const std::string& code) {
  static const std::regex list(R"(FIELDS\(([^)]*)\))");
  std::string names;
  for (std::sregex_iterator each(code.begin(), code.end(), list), end; each != end; ++each)
    names += (*each)[1].str() + ",";
  return names;
}

// References that are members and stand under no comment about run time.
std::vector<std::string> SceneReferences(const std::string& header) {
  static const std::regex member(
      R"(^ +(?:std::vector<)?(?:Platform::)?Handle<.*> (_\w+)(?:;| =|\{).*)");
  std::vector<std::string> names;
  std::istringstream lines(header);
  bool isAtRunTime = false;
  std::smatch match;
  for (std::string line; std::getline(lines, line);) {
    if (line.find_first_not_of(' ') == std::string::npos) isAtRunTime = false;
    if (line.find("// ") != std::string::npos && line.find("run time") != std::string::npos) {
      isAtRunTime = true;
    } else if (!isAtRunTime && std::regex_match(line, match, member)) {
      names.push_back(match[1]);
    }
  }
  return names;
}

std::vector<std::string> FindUnlisted(const std::string& header, const std::string& source) {
  if (header.find("Describe(") == std::string::npos) return {};
  const std::string listed = ListedNames(header) + ListedNames(source);
  std::vector<std::string> unlisted;
  for (const std::string& name : SceneReferences(header)) {
    if (!std::regex_search(listed, std::regex("\\b" + name + "\\b"))) unlisted.push_back(name);
  }
  return unlisted;
}

TEST(Fields, ReferencesOfComponentsAreListed) {
  EXPECT_EQ(FindUnlisted("void Describe(Fields& fields) override;\n"
                         "  Handle<Label> _title;\n"
                         "  std::vector<Platform::Handle<Label>> _lines;\n"
                         "  Handle<Card> _forgotten = nullptr;\n"
                         "  // Found at run time.\n"
                         "  Handle<Card> _neighbour;\n",
                         "fields(FIELDS(_title,\n _lines));"),
            std::vector<std::string>{"_forgotten"});

  for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / "src")) {
    if (entry.path().extension() != ".h") continue;
    const fs::path source = fs::path(entry.path()).replace_extension(".cpp");
    for (const std::string& name : FindUnlisted(ReadText(entry.path()), ReadText(source))) {
      ADD_FAILURE() << fs::relative(entry.path(), ProjectFolder()).string() << ": " << name
                    << " isn't listed in Describe, so scenes and copies leave it out";
    }
  }
}

}  // namespace
