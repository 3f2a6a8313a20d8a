#pragma once

#include <zip.h>

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace Ostrel::Vantic::Assets {

struct BundleFile {
  BundleFile(std::string name, const std::string& text)
      : Name(std::move(name)), Content(text.begin(), text.end()) {}
  BundleFile(std::string name, std::vector<uint8_t> content)
      : Name(std::move(name)), Content(std::move(content)) {}

  std::string Name;
  std::vector<uint8_t> Content;
};

// Returns the bytes of a bundle with these files, in this order.
inline std::vector<uint8_t> WriteBundle(const std::vector<BundleFile>& files) {
  zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  zip_source_keep(target);
  zip_t* const zip = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
  for (const BundleFile& file : files) {
    zip_source_t* const source =
        zip_source_buffer(zip, file.Content.data(), file.Content.size(), 0);
    zip_file_add(zip, file.Name.c_str(), source, 0);
  }
  if (zip_close(zip) != 0 || zip_source_open(target) != 0) {
    throw std::runtime_error("the bundle can't be written");
  }
  zip_stat_t stat;
  zip_source_stat(target, &stat);
  std::vector<uint8_t> bytes(stat.size);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  zip_source_free(target);
  return bytes;
}

}  // namespace Ostrel::Vantic::Assets
