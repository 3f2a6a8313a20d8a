/*
 * Turns the bytes of a named table into log text. PrintTable looks up the type by name, checks and
 * binds the bytes, and has them written as JSON in the style of kStyle.
 */
#include "data/tables/printing.h"

#include <concepts>

#include "base/format.h"
#include "base/json.h"
#include "data/tables/binding.h"
#include "data/tables/catalogue.h"

namespace Brannick::Tables {

template <std::derived_from<Row> Table>
void WriteJson(Base::JsonWriter& writer, const Table& table) {
  writer.BeginObject();
  table.VisitFields([&](std::string_view name, const auto& value) {
    // The token is recognised by this exact field name, so renaming the field without changing
    // this line would put it in the log.
    if (name != "Token") writer.Member(name, value);
  });
  writer.EndObject();
}

constexpr Base::JsonFormat kStyle = {.Indented = true, .EnumNames = true};

std::string PrintTable(std::string_view name, std::span<const std::uint8_t> bytes) {
  // This text remains if the name is unknown or the bytes are invalid.
  std::string text = Base::Format("cannot serialize server data: {0}", name);
  const auto printTable = [&]<class Table>() {
    if (!Table::IsValid(bytes)) return;
    const Table table = Bind<Table>(bytes);
    constexpr bool hasCollection = requires {
      table.Collection();
    };
    constexpr bool hasData = requires {
      table.Data();
    };
    text = Base::Format(
        hasCollection || hasData ? "updating dict: {0}\n{1}" : "updating type: {0}\ndata:\n{1}",
        name, Base::ToJson(table, kStyle));
  };
  const auto printRecord = [&]<class Record>() {
    if (!Record::IsValid(bytes)) return;
    const Record record = Bind<Record>(bytes);
    text = Base::Format("updating dict: {0}\nkey:{1}\ndata:\n{2}", name, record.Id(),
                        Base::ToJson(record, kStyle));
  };
  // Records are only tried if no root table has the name, not if its bytes are invalid.
  if (!WithTable<RootTables>(name, printTable)) WithTable<RecordTables>(name, printRecord);
  return text;
}

}  // namespace Brannick::Tables
