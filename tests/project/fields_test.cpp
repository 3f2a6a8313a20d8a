// Scenes and copies leave out a component's references that its Describe doesn't list. That is
// right for references that are only found at run time. A comment above such members says so:
//
//   // Set at run time, not by layouts.
//   Platform::Handle<Popup> _popup;
#include <filesystem>
#include <regex>
#include <sstream>

#include "tests/project/source_text.h"
#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// Returns the code between the brace at `open` and its closing brace.
std::string_view Body(std::string_view code, size_t open) {
  int depth = 0;
  for (size_t i = open; i < code.size(); ++i) {
    if (code[i] == '{') ++depth;
    if (code[i] == '}' && --depth == 0) return code.substr(open + 1, i - open - 1);
  }
  return {};
}

// Returns the code without the bodies of functions and nested classes.
std::string WithoutBodies(std::string_view code) {
  std::string outer;
  int depth = 0;
  for (const char c : code) {
    if (c == '{') ++depth;
    if (depth == 0) outer += c;
    if (c == '}') --depth;
  }
  return outer;
}

// Returns the names in all lists of fields.
std::string ListedNames(const std::string& code) {
  static const std::regex list(R"(FIELDS\(([^)]*)\))");
  std::string names;
  for (std::sregex_iterator each(code.begin(), code.end(), list), end; each != end; ++each)
    names += (*each)[1].str() + ",";
  return names;
}

// Returns the names of all members that are references, except those under a comment about run
// time.
std::vector<std::string> SceneReferences(const std::string& members) {
  static const std::regex member(R"(^ +(?:std::\w+<.*)?(?:Platform::)?Handle<.*>+ (\w[^(;]*);.*)");
  static const std::regex name(R"(\w+)");
  std::vector<std::string> names;
  std::istringstream lines(members);
  bool isAtRunTime = false;
  std::smatch match;
  for (std::string line; std::getline(lines, line);) {
    if (line.find_first_not_of(' ') == std::string::npos) isAtRunTime = false;
    const size_t comment = line.find("// ");
    if (comment != std::string::npos && line.find("run time", comment) != std::string::npos) {
      // A comment behind code is only about its own line.
      isAtRunTime |= comment == line.find_first_not_of(' ');
    } else if (!isAtRunTime && std::regex_match(line, match, member)) {
      const std::string declared = std::regex_replace(match[1].str(), std::regex(" = [^,]*"), "");
      for (std::sregex_iterator each(declared.begin(), declared.end(), name), end; each != end;
           ++each)
        names.push_back(each->str());
    }
  }
  return names;
}

// Returns the members that are references, but aren't listed by the `Describe` function of their
// class. This function may be in `code` or in `source`, the .cpp file of the same name.
std::vector<std::string> FindUnlisted(const std::string& code, const std::string& source) {
  static const std::regex start(R"((?:^|\n) *(?:class|struct) (\w+)[^;{}()]*\{)");
  std::vector<std::string> unlisted;
  for (std::sregex_iterator each(code.begin(), code.end(), start), end; each != end; ++each) {
    const std::string type = (*each)[1];
    const std::string body(Body(code, each->position() + each->length() - 1));
    if (WithoutBodies(body).find("Describe(") == std::string::npos) continue;
    std::string listed = ListedNames(body);
    const std::regex describe("\\b" + type + R"((<[^>]*>)?::Describe\()");
    for (const std::string& place : {code, source}) {
      std::smatch function;
      if (!std::regex_search(place, function, describe)) continue;
      listed += ListedNames(std::string(Body(place, place.find('{', function.position()))));
    }
    for (const std::string& name : SceneReferences(WithoutBodies(body))) {
      if (!std::regex_search(listed, std::regex("\\b" + name + "\\b"))) {
        unlisted.push_back(type + "." + name);
      }
    }
  }
  return unlisted;
}

TEST(Fields, ReferencesOfComponentsAreListed) {
  EXPECT_EQ(FindUnlisted("class Card : public Component {\n"
                         "  void Describe(Fields& fields) override;\n"
                         "  Handle<Label> _title;\n"
                         "  std::vector<Platform::Handle<Label>> _lines;\n"
                         "  Handle<Card> _next = nullptr, _forgotten;\n"
                         "  // Set at run time, not by layouts.\n"
                         "  Handle<Card> _neighbour;\n"
                         "};\n"
                         "struct Prize {\n"
                         "  void Describe(Fields& fields) { fields(FIELDS(Count)); }\n"
                         "  int Count = 0;\n"
                         "  Handle<Label> Name;\n"
                         "};\n",
                         "void Card::Describe(Fields& fields) {\n"
                         "  fields(FIELDS(_title,\n _lines, _next));\n"
                         "}\n"
                         "void Other::Describe(Fields& fields) { fields(FIELDS(_forgotten)); }"),
            (std::vector<std::string>{"Card._forgotten", "Prize.Name"}));

  for (const auto& entry : fs::recursive_directory_iterator(ProjectFolder() / "src")) {
    const fs::path& file = entry.path();
    if (file.extension() != ".h" && file.extension() != ".cpp") continue;
    const fs::path source = fs::path(file).replace_extension(".cpp");
    for (const std::string& name : FindUnlisted(ReadText(file), ReadText(source))) {
      ADD_FAILURE() << fs::relative(file, ProjectFolder()).string() << ": " << name
                    << " isn't listed in Describe, so scenes and copies leave it out. If that is "
                       "right, write \"// Set at run time, not by layouts.\" above it";
    }
  }
}

}  // namespace
