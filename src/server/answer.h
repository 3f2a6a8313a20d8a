#pragma once

#include <flatbuffers/flatbuffers.h>

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Brannick::Server {

// The data tables in the answer to one request. Each table has the name of its type.
struct Answer {
  template <class Table>
  requires requires { typename Table::TableType; }
  void Add(const Table& table) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Table::TableType::Pack(builder, &table));
    std::string_view name = Table::TableType::GetFullyQualifiedName();
    Add(name.substr(name.rfind('.') + 1), {builder.GetBufferPointer(), builder.GetSize()});
  }
  // Adds a table that was read from a file, without packing it again.
  template <class View>
  requires requires { View::TypeName; }
  void Add(const View& table) { Add(View::TypeName, table.ByteBuffer()); }
  void Add(std::string_view name, std::span<const std::uint8_t> bytes);

  // Returns all tables in the format in which they are sent.
  std::string Frame() const;

  std::string Index;    // the names of the tables, and where each begins
  std::string Payload;  // their bytes
};

}  // namespace Brannick::Server
