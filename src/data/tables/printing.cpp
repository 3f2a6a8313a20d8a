#include "data/tables/printing.h"

#include <concepts>

#include "base/json.h"
#include "data/tables/binding.h"
#include "data/tables/catalogue.h"

namespace Brannick::Tables {

template <std::derived_from<Row> Table>
void WriteJson(Base::JsonWriter& writer, const Table& table) {
  writer.BeginObject();
  table.VisitFields([&](std::string_view name, const auto& value) {
    if (name != "Token") writer.Member(name, value);
  });
  writer.EndObject();
}

std::string PrintTable(std::string_view name, std::span<const std::uint8_t> bytes) {
  std::string text;
  const auto print = [&]<class Table>() {
    if (!Table::IsSound(bytes)) return;
    text = Base::ToJson(Bind<Table>(bytes), {.Indented = true, .EnumNames = true});
  };
  if (!WithTable<RootTables>(name, print)) WithTable<RecordTables>(name, print);
  return text;
}

}  // namespace Brannick::Tables
