// A layer may only include the headers of layers that src/layers.txt allows.
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "tests/support/paths.h"

namespace {

namespace fs = std::filesystem;

// MayInclude holds the layer's own name too, so includes within a layer need no special case.
struct Layer {
  std::string Name;
  std::set<std::string> MayInclude;
};

// Returns the layers by folder, such as "base" or "data/tables".
std::map<std::string, Layer> ReadLayers(const fs::path& file) {
  std::map<std::string, Layer> layers;
  std::map<std::string, std::set<std::string>> mayInclude;
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream columns(line);
    std::string folder, name;
    columns >> folder >> name;
    Layer layer{name, {name}};
    for (std::string below; columns >> below;) {
      // A plus sign also allows all that the named layer may include. If "data" may include
      // "base", then "data+" allows both, while "data" allows only itself. The named layer must
      // stand on an earlier line, or its set is still empty here.
      if (below.ends_with('+')) {
        below.pop_back();
        // The copy matters: merge moves elements out of its argument, which would take them from
        // the stored set of the lower layer.
        layer.MayInclude.merge(std::set(mayInclude[below]));
      }
      layer.MayInclude.insert(below);
    }
    mayInclude[name] = layer.MayInclude;
    layers[folder] = std::move(layer);
  }
  return layers;
}

// Returns the innermost layer that contains a path, or null. The path is relative to src/.
const Layer* LayerOf(const std::map<std::string, Layer>& layers, const std::string& path) {
  // The last part of the path is cut off before each lookup, so "data/tables/row.h" tries
  // "data/tables" and then "data". A file directly in src/ has no folder left and gives null. The
  // result points into `layers` and is valid only as long as that map.
  for (std::string folder = path; !folder.empty();) {
    size_t slash = folder.rfind('/');
    folder.resize(slash == std::string::npos ? 0 : slash);
    auto found = layers.find(folder);
    if (found != layers.end()) return &found->second;
  }
  return nullptr;
}

std::vector<std::string> QuotedIncludes(const fs::path& file) {
  std::vector<std::string> includes;
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);) {
    if (!line.starts_with("#include \"")) continue;
    // The text before the path, up to and including the first quote, is 10 characters long.
    includes.push_back(line.substr(10, line.rfind('"') - 10));
  }
  return includes;
}

TEST(Includes, StayWithinTheLayerTable) {
  const fs::path source = ProjectFolder() / "src";
  const auto layers = ReadLayers(source / "layers.txt");
  // A file that can't be opened reads as an empty table, so it is reported here.
  ASSERT_FALSE(layers.empty());
  int filesRead = 0;
  for (const auto& entry : fs::recursive_directory_iterator(source)) {
    const std::string extension = entry.path().extension().string();
    if (extension != ".h" && extension != ".cpp") continue;
    ++filesRead;
    const std::string file = fs::relative(entry.path(), source).generic_string();
    const Layer* from = LayerOf(layers, file);
    ASSERT_TRUE(from) << file << " belongs to no layer in src/layers.txt";
    for (const std::string& include : QuotedIncludes(entry.path())) {
      const Layer* to = LayerOf(layers, include);
      EXPECT_TRUE(to) << file << " includes " << include
                      << ", whose path doesn't start in src/ or belongs to no layer";
      // EXPECT_TRUE doesn't end the test, so null must be skipped before it is used below.
      if (!to) continue;
      EXPECT_TRUE(from->MayInclude.contains(to->Name))
          << file << " includes " << include << ", but " << from->Name << " may not use "
          << to->Name;
    }
  }
  EXPECT_GT(filesRead, 0);
}

}  // namespace
