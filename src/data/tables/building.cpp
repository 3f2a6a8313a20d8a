#include "data/tables/building.h"

#include <algorithm>

#include "base/digest.h"
#include "data/tables/binding.h"
#include "data/tables/static/records_generated.h"
#include "data/tables/static/versions_generated.h"

namespace Brannick::Tables {
namespace {

template <class Table, class SchemaTable>
Table Finish(flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<SchemaTable> root) {
  builder.Finish(root);
  return Bind<Table>({builder.GetBufferPointer(), builder.GetSize()});
}

}  // namespace

ItemPair BuildItemPair(std::uint16_t itemId, std::uint32_t amount) {
  flatbuffers::FlatBufferBuilder builder(32);
  return Finish<ItemPair>(builder, Schema::CreateItemPair(builder, itemId, amount));
}

std::string GlobalCrc(std::vector<std::string> fileDigests) {
  std::ranges::sort(fileDigests);
  std::string all;
  for (const auto& digest : fileDigests)
    all += digest;
  return Base::Sha1(all);
}

StaticDataCrc BuildStaticDataCrc(std::span<const TableFile> files) {
  std::vector<std::string> versions;
  std::vector<std::uint32_t> sizes;
  for (const auto& file : files) {
    versions.push_back(std::string(file.Name) + "/" + Base::Sha1(file.Bytes));
    sizes.push_back(static_cast<std::uint32_t>(file.Bytes.size()));
  }
  flatbuffers::FlatBufferBuilder builder;
  const auto data = builder.CreateVectorOfStrings(versions);
  const auto lengths = builder.CreateVector(sizes);
  return Finish<StaticDataCrc>(builder, Schema::CreateStaticDataCrc(builder, data, lengths));
}

StaticDataGlobalCrc BuildStaticDataGlobalCrc(std::span<const TableFile> files) {
  std::vector<std::string> digests;
  for (const auto& file : files)
    digests.push_back(Base::Sha1(file.Bytes));
  flatbuffers::FlatBufferBuilder builder;
  const auto crc = builder.CreateString(GlobalCrc(std::move(digests)));
  return Finish<StaticDataGlobalCrc>(builder, Schema::CreateStaticDataGlobalCrc(builder, crc));
}

}  // namespace Brannick::Tables
