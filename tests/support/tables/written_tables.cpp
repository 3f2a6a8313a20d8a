/*
 * Turns JSON text into FlatBuffers bytes with the project's own .fbs schemas, which are read from
 * the source folder on the first request and then kept. WrittenBytes gets the parser for a table
 * from SchemaOf and lets it parse the text. Later calls share these parsers, so each one changes
 * the root type and the buffer that an earlier call left.
 */
#include "tests/support/tables/written_tables.h"

#include <flatbuffers/idl.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "tests/support/paths.h"

namespace {

using Schema = std::unique_ptr<flatbuffers::Parser>;

Schema ReadSchema(const std::filesystem::path& file, const std::filesystem::path& sources) {
  std::stringstream text;
  text << std::ifstream(file).rdbuf();
  flatbuffers::IDLOptions options;
  options.no_warnings = true;
  auto schema = std::make_unique<flatbuffers::Parser>(options);
  // Parse expects a list that ends with null.
  const char* includes[] = {sources.c_str(), nullptr};
  if (!schema->Parse(text.str().c_str(), includes)) throw std::runtime_error(schema->error_);
  return schema;
}

std::vector<Schema> ReadSchemas() {
  const auto sources = ProjectFolder() / "src";
  std::vector<Schema> schemas;
  for (const auto& file : std::filesystem::recursive_directory_iterator(sources / "data/tables")) {
    if (file.path().extension() == ".fbs") schemas.push_back(ReadSchema(file.path(), sources));
  }
  return schemas;
}

}  // namespace

flatbuffers::Parser& SchemaOf(std::string_view typeName) {
  static const auto schemas = ReadSchemas();
  const auto type = "Brannick.Tables.Schema." + std::string(typeName);
  for (const auto& schema : schemas) {
    // SetRootType fails for a type that this schema doesn't know, so the search goes on.
    if (schema->SetRootType(type.c_str())) return *schema;
  }
  throw std::invalid_argument("there is no table " + type);
}

std::vector<std::uint8_t> WrittenBytes(std::string_view typeName, const std::string& text) {
  auto& schema = SchemaOf(typeName);
  if (!schema.ParseJson(text.c_str())) throw std::invalid_argument(schema.error_);
  const auto* bytes = schema.builder_.GetBufferPointer();
  // Copies the bytes, because the parser reuses its builder for the next text.
  return {bytes, bytes + schema.builder_.GetSize()};
}
