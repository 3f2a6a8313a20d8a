// Writes the views through which the client reads the tables of one schema.
//
//   table_views SOURCE_FOLDER OUTPUT_FOLDER data/tables/static/heroes.fbs
//
// writes data/tables/static/heroes.h and heroes.cpp. They contain an enum class for each
// enumeration, and for each table a class with a getter for each field. The code that reads the
// data is in data/tables/row.h. heroes.d tells the build which schemas were read.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "flatbuffers/idl.h"

namespace {

using flatbuffers::BaseType;
using flatbuffers::EnumDef;
using flatbuffers::FieldDef;
using flatbuffers::StructDef;

std::string NumberType(BaseType type) {
  switch (type) {
    case flatbuffers::BASE_TYPE_BOOL:
      return "bool";
    case flatbuffers::BASE_TYPE_CHAR:
      return "std::int8_t";
    case flatbuffers::BASE_TYPE_UCHAR:
      return "std::uint8_t";
    case flatbuffers::BASE_TYPE_SHORT:
      return "std::int16_t";
    case flatbuffers::BASE_TYPE_USHORT:
      return "std::uint16_t";
    case flatbuffers::BASE_TYPE_INT:
      return "std::int32_t";
    case flatbuffers::BASE_TYPE_UINT:
      return "std::uint32_t";
    case flatbuffers::BASE_TYPE_LONG:
      return "std::int64_t";
    case flatbuffers::BASE_TYPE_ULONG:
      return "std::uint64_t";
    case flatbuffers::BASE_TYPE_FLOAT:
      return "float";
    case flatbuffers::BASE_TYPE_DOUBLE:
      return "double";
    default:
      throw std::runtime_error("Table views don't support unions, structs or arrays.");
  }
}

// Returns a type with its namespace, since a field may have the same name as its type.
std::string ElementType(const flatbuffers::Type& type) {
  if (type.base_type == flatbuffers::BASE_TYPE_STRING) return "std::string";
  if (type.base_type == flatbuffers::BASE_TYPE_STRUCT) return "Tables::" + type.struct_def->name;
  if (type.enum_def != nullptr) return "Tables::" + type.enum_def->name;
  return NumberType(type.base_type);
}

std::string Enumerator(const std::string& name) {
  return name == "NULL" ? "None" : name;
}

std::string Default(const FieldDef& field) {
  const auto& type = field.value.type;
  if (type.enum_def != nullptr) {
    // Enum fields must have the default NULL. Otherwise a missing value would be read as the first
    // value of the enum. An offer without a price, for example, would be free.
    if (type.enum_def->FindByValue(field.value.constant)->name != "NULL") {
      throw std::runtime_error("The enum field " + field.name + " needs the default NULL.");
    }
    return ElementType(type) + "::None";
  }
  const double number = std::stod(field.value.constant);
  if (number == 0) return "";
  return ElementType(type) + "{" + field.value.constant + "}";
}

void WriteReader(std::ostream& out, const FieldDef& field) {
  const auto& type = field.value.type;
  const auto slot = std::to_string(field.value.offset);
  std::string result;
  std::string read;
  if (type.base_type == flatbuffers::BASE_TYPE_VECTOR) {
    const auto element = ElementType(type.VectorType());
    result = "Vector<" + element + ">";
    read = "ReadVector<" + element + ">(" + slot + ")";
  } else if (type.base_type == flatbuffers::BASE_TYPE_STRING) {
    result = "std::optional<std::string>";
    read = "ReadText(" + slot + ")";
  } else if (type.base_type == flatbuffers::BASE_TYPE_STRUCT) {
    result = "std::optional<" + ElementType(type) + ">";
    read = "ReadRow<" + ElementType(type) + ">(" + slot + ")";
  } else {
    const auto absent = Default(field);
    result = ElementType(type);
    read = "ReadNumber<" + result + ">(" + slot + (absent.empty() ? "" : ", " + absent) + ")";
  }
  out << "  " << result << " " << field.name << "() const { return " << read << "; }\n";
}

bool HoldsTexts(const StructDef& table);

bool HoldsTexts(const FieldDef& field) {
  auto type = field.value.type;
  if (type.base_type == flatbuffers::BASE_TYPE_VECTOR) type = type.VectorType();
  return !field.deprecated &&
         (type.base_type == flatbuffers::BASE_TYPE_STRING ||
          (type.base_type == flatbuffers::BASE_TYPE_STRUCT && HoldsTexts(*type.struct_def)));
}

// Returns whether the table, or a table inside it, has text fields.
bool HoldsTexts(const StructDef& table) {
  return std::ranges::any_of(table.fields.vec, [](auto* field) { return HoldsTexts(*field); });
}

void WriteTable(std::ostream& out, const StructDef& table) {
  out << "\nclass " << table.name << " : public Row {\n public:\n"
      << "  static constexpr std::string_view TypeName = \"" << table.name << "\";\n"
      << "  static bool IsValid(std::span<const std::uint8_t> bytes);\n";
  if (HoldsTexts(table)) {
    out << "  static std::size_t TextSize(const Schema::" << table.name << "& table);\n";
  }
  out << "\n  using Row::Row;\n\n";
  std::ostringstream visits;
  for (const auto* field : table.fields.vec) {
    if (field->deprecated) continue;
    WriteReader(out, *field);
    visits << "    visit(\"" << field->name << "\", " << field->name << "());\n";
  }
  out << "\n  template <class Visitor>\n  void VisitFields(Visitor&& visit) const {\n"
      << visits.str() << "  }\n};\n";
}

void WriteEnumeration(std::ostream& out, const EnumDef& enumeration) {
  out << "\nenum class " << enumeration.name << " : "
      << NumberType(enumeration.underlying_type.base_type) << " {\n";
  std::ostringstream names;
  for (const auto* value : enumeration.Vals()) {
    const auto name = Enumerator(value->name);
    out << "  " << name << " = " << enumeration.ToString(*value) << ",\n";
    names << "      {" << enumeration.name << "::" << name << ", \"" << value->name << "\"},\n";
  }
  out << "};\n\nconstexpr auto EnumNames(" << enumeration.name << ") {\n"
      << "  return std::to_array<Base::EnumEntry>({\n"
      << names.str() << "  });\n}\n";
}

// Adds a table after the tables that it contains.
void AddInOrder(const StructDef& table, std::vector<const StructDef*>& ordered,
                std::set<const StructDef*>& seen) {
  if (table.generated || !seen.insert(&table).second) return;
  for (const auto* field : table.fields.vec) {
    if (field->value.type.struct_def != nullptr) {
      AddInOrder(*field->value.type.struct_def, ordered, seen);
    }
  }
  ordered.push_back(&table);
}

std::string Stem(const std::string& schema) {
  return schema.substr(0, schema.rfind('.'));
}

std::string Header(const flatbuffers::Parser& parser, const std::vector<const StructDef*>& tables) {
  std::ostringstream out;
  out << "#pragma once\n\n#include \"base/enum_names.h\"\n#include \"data/tables/row.h\"\n";
  for (const auto& included : parser.GetIncludedFiles()) {
    out << "#include \"" << Stem(included.schema_name) << ".h\"\n";
  }
  out << "\nnamespace Brannick::Tables::Schema {\n";
  for (const auto* table : tables)
    out << "struct " << table->name << ";\n";
  out << "}  // namespace Brannick::Tables::Schema\n\nnamespace Brannick::Tables {\n";
  for (const auto* enumeration : parser.enums_.vec) {
    if (!enumeration->generated) WriteEnumeration(out, *enumeration);
  }
  for (const auto* table : tables)
    WriteTable(out, *table);
  out << "\n}  // namespace Brannick::Tables\n";
  return out.str();
}

void WriteTextSize(std::ostream& out, const StructDef& table) {
  out << "std::size_t " << table.name << "::TextSize(const Schema::" << table.name
      << "& table) {\n  std::size_t size = 0;\n";
  for (const auto* field : table.fields.vec) {
    if (!HoldsTexts(*field)) continue;
    const auto* row = field->value.type.struct_def;
    out << "  size += Tables::" << (row ? "TextSizeIn<Tables::" + row->name + ">" : "TextSize")
        << "(table." << field->name << "());\n";
  }
  out << "  return size;\n}\n";
}

std::string Source(const std::string& stem, const std::vector<const StructDef*>& tables) {
  std::ostringstream out;
  out << "#include \"" << stem << ".h\"\n\n#include \"data/tables/verification.h\"\n#include \""
      << stem << "_generated.h\"\n\nnamespace Brannick::Tables {\n\n";
  for (const auto* table : tables) {
    out << "bool " << table->name
        << "::IsValid(std::span<const std::uint8_t> bytes) {\n  return Verify<Schema::"
        << table->name << ">(bytes)";
    if (HoldsTexts(*table)) {
      out << " && TextsFit<" << table->name << ", Schema::" << table->name << ">(bytes)";
    }
    out << ";\n}\n";
    if (HoldsTexts(*table)) WriteTextSize(out, *table);
  }
  out << "\n}  // namespace Brannick::Tables\n";
  return out.str();
}

std::string Read(const std::filesystem::path& path) {
  std::ostringstream text;
  text << std::ifstream(path, std::ios::binary).rdbuf();
  return text.str();
}

// Doesn't write a file that stays the same, so that nothing is built again because of it.
void Write(const std::filesystem::path& path, const std::string& text) {
  if (std::filesystem::exists(path) && Read(path) == text) return;
  std::filesystem::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << text;
}

// Escapes a path as the build expects it in lists of dependencies.
std::string Escape(const std::string& path) {
  std::string escaped;
  for (const char each : path) {
    if (each == ' ' || each == '#') escaped += '\\';
    escaped += each;
    if (each == '$') escaped += '$';
  }
  return escaped;
}

void WriteViews(const std::string& sources, const std::string& output, const std::string& schema) {
  const auto path = sources + "/" + schema;
  const char* includes[] = {sources.c_str(), nullptr};
  flatbuffers::IDLOptions options;
  options.no_warnings = true;
  flatbuffers::Parser parser(options);
  if (!parser.Parse(Read(path).c_str(), includes, path.c_str())) {
    throw std::runtime_error(parser.error_);
  }
  std::vector<const StructDef*> tables;
  std::set<const StructDef*> seen;
  for (const auto* table : parser.structs_.vec)
    AddInOrder(*table, tables, seen);
  const auto stem = Stem(schema);
  const auto views = output + "/" + stem;
  Write(views + ".h", Header(parser, tables));
  Write(views + ".cpp", Source(stem, tables));
  std::string dependencies = Escape(views + ".h") + ":";
  for (const auto& file : parser.GetIncludedFilesRecursive(path))
    dependencies += " " + Escape(file);
  Write(views + ".d", dependencies + "\n");
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "table_views SOURCE_FOLDER OUTPUT_FOLDER SCHEMA\n";
    return 2;
  }
  try {
    WriteViews(arguments[1], arguments[2], arguments[3]);
  } catch (const std::exception& error) {
    std::cerr << arguments[3] << ": " << error.what() << "\n";
    return 1;
  }
}
